// A nested record that may be absent. It owns the record and copies it deeply; for a family of
// kinds (rewards, requirements, actions) the copy is of the same kind.
#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

#include "records/record_type.h"

namespace veskel {

template <class T>
class Box {
 public:
  Box() = default;
  Box(std::nullptr_t) {}
  template <class Kind>
  requires std::is_base_of_v<T, std::decay_t<Kind>> Box(Kind&& record)
      : record_(new std::decay_t<Kind>(std::forward<Kind>(record))) {}

  Box(const Box& other)
      : record_(other.record_ ? static_cast<T*>(CopyRecord(TypeOf(*other.record_), other.record_))
                              : nullptr) {}
  Box(Box&& other) noexcept : record_(std::exchange(other.record_, nullptr)) {}
  Box& operator=(Box other) noexcept {
    std::swap(record_, other.record_);
    return *this;
  }
  // By way of the type, so that not every file with a box compiles what the record consists of.
  ~Box() {
    if (record_) DestroyRecord(T::kType, record_);
  }

  explicit operator bool() const { return record_ != nullptr; }
  T* get() { return record_; }
  const T* get() const { return record_; }
  T* operator->() { return record_; }
  const T* operator->() const { return record_; }
  T& operator*() { return *record_; }
  const T& operator*() const { return *record_; }

  // The record, made with its defaults if there is none yet.
  T& Ensure() {
    if (!record_) record_ = static_cast<T*>(CreateRecord(T::kType));
    return *record_;
  }

 private:
  friend struct BoxAccess;
  T* record_ = nullptr;
};

// For the routines that know a record only by its type: they make it and hand it over.
struct BoxAccess {
  template <class T>
  static void Reset(Box<T>& box, void* record) {
    box = Box<T>();
    box.record_ = static_cast<T*>(record);
  }
};

}  // namespace veskel
