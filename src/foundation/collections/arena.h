// Owns objects that all end together. They lie side by side in large blocks, never move, and are
// destroyed in the reverse order of their making.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <new>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

namespace vorn {

class Arena {
 public:
  Arena() = default;
  Arena(const Arena&) = delete;
  Arena& operator=(const Arena&) = delete;
  ~Arena();

  template <class T, class... Args>
  T& New(Args&&... args) {
    static_assert(alignof(T) <= kAlignment);
    T* object = new (Allocate(sizeof(T))) T(std::forward<Args>(args)...);
    if constexpr (!std::is_trivially_destructible_v<T>) {
      last_ = new (Allocate(sizeof(Ending)))
          Ending{[](void* ended) { static_cast<T*>(ended)->~T(); }, object, last_};
    }
    return *object;
  }

  // Plain values, not yet set.
  template <class T>
  std::span<T> NewArray(size_t count) {
    static_assert(alignof(T) <= kAlignment && std::is_trivial_v<T>);
    return {new (Allocate(count * sizeof(T))) T[count], count};
  }

  size_t BytesReserved() const { return bytesReserved_; }
  // New throws std::length_error rather than reserve more than this.
  void SetLimit(size_t bytes) { limit_ = bytes; }

 private:
  static constexpr size_t kAlignment = alignof(void*);
  static constexpr size_t kBlockSize = 64 * 1024;

  struct Ending {
    void (*destroy)(void*);
    void* object;
    Ending* previous;
  };

  void* Allocate(size_t size) {
    size = (size + kAlignment - 1) / kAlignment * kAlignment;
    if (size > left_) AddBlock(size);
    left_ -= size;
    return std::exchange(next_, next_ + size);
  }
  void AddBlock(size_t atLeast);

  std::vector<std::unique_ptr<std::byte[]>> blocks_;
  std::byte* next_ = nullptr;
  size_t left_ = 0;
  size_t bytesReserved_ = 0;
  size_t limit_ = SIZE_MAX;
  Ending* last_ = nullptr;
};

}  // namespace vorn
