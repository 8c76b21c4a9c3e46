// A pointer that reads as empty once its target is destroyed. Whoever keeps a scene object, a
// component or an asset beyond the present frame keeps a Handle.
#pragma once

#include <compare>
#include <concepts>
#include <functional>
#include <memory>
#include <stdexcept>

namespace vorn {

// What a handle can point to.
class Tracked {
 public:
  Tracked() = default;
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;
  virtual ~Tracked() { MarkDestroyed(); }

  // A destroyed object or component stays allocated until the frame's end.
  bool IsDestroyed() const { return destroyed_; }

 protected:
  void MarkDestroyed() {
    destroyed_ = true;
    if (alive_) *alive_ = false;
  }

 private:
  template <class>
  friend class Handle;

  std::shared_ptr<const bool> Alive() const {
    if (!alive_) alive_ = std::make_shared<bool>(!destroyed_);
    return alive_;
  }

  mutable std::shared_ptr<bool> alive_;  // made for the first handle
  bool destroyed_ = false;
};

// T is a Tracked, or an interface that one implements.
template <class T>
class Handle {
 public:
  Handle() = default;
  Handle(std::nullptr_t) {}
  Handle(T* target) : target_(target) {
    if (target) alive_ = dynamic_cast<const Tracked&>(*target).Alive();
  }
  template <class Derived>
  requires std::convertible_to<Derived*, T*> Handle(const Handle<Derived>& other)
      : target_(other.Get()), alive_(other.alive_) {}

  T* Get() const { return alive_ && *alive_ ? target_ : nullptr; }
  operator T*() const { return Get(); }

  // An empty handle throws, which ends one callback and not the game.
  T* operator->() const {
    if (T* target = Get()) return target;
    throw std::logic_error("An empty handle was used.");
  }
  T& operator*() const { return *operator->(); }

  // Among themselves handles keep their identity when the target is gone, and so serve as keys.
  bool operator==(const Handle& other) const { return alive_ == other.alive_; }
  std::strong_ordering operator<=>(const Handle& other) const { return alive_ <=> other.alive_; }
  size_t Hash() const { return std::hash<const bool*>()(alive_.get()); }

  template <class Other>
  bool operator==(Other* pointer) const {
    return Get() == pointer;
  }
  bool operator==(std::nullptr_t) const { return Get() == nullptr; }

 private:
  template <class>
  friend class Handle;

  T* target_ = nullptr;
  std::shared_ptr<const bool> alive_;
};

}  // namespace vorn

template <class T>
struct std::hash<vorn::Handle<T>> {
  size_t operator()(const vorn::Handle<T>& handle) const { return handle.Hash(); }
};
