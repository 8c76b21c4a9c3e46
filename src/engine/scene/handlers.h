// Like an Event, but the list keeps its handlers: each lasts until the list is cleared or the
// object that it was added for is destroyed. For controls that are wired anew whenever they are
// filled, and for callers who have no member to keep a subscription in.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/scene/handle.h"

namespace vorn {

template <class... Args>
class Handlers {
 public:
  using Handler = std::function<void(Args...)>;

  // The handler may capture its owner.
  void Add(const Tracked& owner, Handler handler) {
    std::erase_if(entries_, [](const auto& entry) { return !entry->owner; });
    entries_.push_back(std::make_shared<Entry>(Entry{&owner, std::move(handler)}));
  }
  void Clear() { entries_.clear(); }
  // The only one from now on.
  void Reset(const Tracked& owner, Handler handler) {
    Clear();
    Add(owner, std::move(handler));
  }

  // Calls those that it had when it began, whatever they add or clear.
  void Raise(Args... args) const {
    for (const auto& entry : std::vector(entries_)) {
      if (entry->owner && entry->handler) entry->handler(args...);
    }
  }

 private:
  struct Entry {
    Handle<const Tracked> owner;
    Handler handler;
  };

  std::vector<std::shared_ptr<Entry>> entries_;
};

}  // namespace vorn
