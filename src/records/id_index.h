// Finds the records of one config table by their id. Built once, when the database is linked; a
// copied database starts without, since the index points into the original's lists.
#pragma once

#include <cstddef>
#include <span>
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

  // Null when there is no such record.
  const void* Find(std::string_view id) const;
  // The same for each of the ids, into a std::vector of pointers of whatever type.
  void FindAll(std::span<const std::string> ids, void* vector) const;

  // Throws when a table that has records was never indexed.
  void CheckBuilt(size_t tableSize) const;

 private:
  struct Slot {
    std::string_view id;  // the record's own text
    const void* record = nullptr;
    size_t hash = 0;
  };
  size_t FindSlot(std::string_view id, size_t hash) const;

  std::vector<Slot> slots_;  // open addressing; the size is a power of two
};

}  // namespace veskel
