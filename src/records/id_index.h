// Finds the records of one config table by their id. Built once, when the database is linked; a
// copied database starts without, since the index points into the original's lists.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace veskel {

class IdIndex {
 public:
  IdIndex() = default;
  IdIndex(const IdIndex&) {}
  IdIndex(IdIndex&& other) noexcept { *this = std::move(other); }
  IdIndex& operator=(const IdIndex&) {
    slots_.clear();
    return *this;
  }
  IdIndex& operator=(IdIndex&&) = default;

  // A later record of the same id replaces the earlier one.
  void Reset(size_t count);
  void Add(const std::string& id, const void* record);

  const void* Find(std::string_view id) const;

  bool IsBuilt() const { return !slots_.empty(); }

 private:
  struct Slot {
    const std::string* id = nullptr;
    const void* record = nullptr;
    size_t hash = 0;
  };
  size_t FindSlot(std::string_view id, size_t hash) const;

  std::vector<Slot> slots_;  // open addressing; the size is a power of two
};

}  // namespace veskel
