// A list of plain values (pointers, numbers, points) whose first N live inside it, so that the many
// short lists of a world allocate nothing. It grows beyond N like any vector.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <memory>
#include <span>
#include <type_traits>

namespace vorn {

template <class T, size_t N>
class SmallVector {
  static_assert(std::is_trivially_copyable_v<T> && N > 0);

 public:
  using value_type = T;

  SmallVector() {}  // not defaulted: the bytes inside stay unset
  explicit SmallVector(std::span<const T> values) { append(values); }
  SmallVector(const SmallVector& other) { append(other); }
  SmallVector& operator=(const SmallVector& other) {
    if (this != &other) {
      clear();
      append(other);
    }
    return *this;
  }
  ~SmallVector() { Release(); }

  size_t size() const { return size_; }
  bool empty() const { return size_ == 0; }
  T* data() { return items_; }
  const T* data() const { return items_; }
  T* begin() { return items_; }
  const T* begin() const { return items_; }
  T* end() { return items_ + size_; }
  const T* end() const { return items_ + size_; }
  T& operator[](size_t index) { return items_[index]; }
  const T& operator[](size_t index) const { return items_[index]; }
  const T& front() const { return items_[0]; }
  const T& back() const { return items_[size_ - 1]; }

  void clear() { size_ = 0; }
  void pop_back() { --size_; }
  void push_back(T value) {
    Reserve(size_ + 1);
    std::construct_at(items_ + size_++, value);
  }
  // `values` must not lie in this list.
  void append(std::span<const T> values) {
    Reserve(size_ + values.size());
    std::uninitialized_copy(values.begin(), values.end(), end());
    size_ += static_cast<uint32_t>(values.size());
  }

  // The others keep their order.
  void insert(const T* before, T value) {
    const ptrdiff_t index = before - items_;
    push_back(value);
    std::copy_backward(begin() + index, end() - 1, end());
    items_[index] = value;
  }
  void erase(T* place) {
    std::copy(place + 1, end(), place);
    --size_;
  }

 private:
  void Reserve(size_t count) {
    if (count > capacity_) [[unlikely]]
      Grow(std::max(count, size_t{capacity_} * 2));
  }
  [[gnu::noinline]] void Grow(size_t capacity) {
    T* items = std::allocator<T>().allocate(capacity);
    std::memcpy(items, items_, size_ * sizeof(T));
    Release();
    items_ = items;
    capacity_ = static_cast<uint32_t>(capacity);
  }
  void Release() {
    if (capacity_ > N) std::allocator<T>().deallocate(items_, capacity_);
  }

  T* items_ = reinterpret_cast<T*>(inside_);
  uint32_t size_ = 0;
  uint32_t capacity_ = N;
  alignas(T) std::byte inside_[N * sizeof(T)];
};

}  // namespace vorn
