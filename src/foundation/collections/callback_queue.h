// Callbacks that wait for their moment. The queue orders them and hands them out one at a time; its
// owner runs them.
#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <limits>
#include <string>
#include <string_view>
#include <utility>

#include "foundation/logging/logger.h"

namespace vorn {

template <class Callback>
class CallbackQueue {
 public:
  size_t Count() const { return entries_.size(); }

  // Lower priorities come out first, equal ones in the order of their arrival. While a callback
  // with an id waits, another with the same id is dropped.
  void Enqueue(Callback callback, int32_t priority, std::string_view id = {}) {
    const auto same = [id](const Entry& entry) { return entry.id == id; };
    if (!id.empty() && std::any_of(entries_.begin(), entries_.end(), same)) {
      Logger::Warn("Dropping callback", id, "because already queued");
      return;
    }
    const auto place =
        std::upper_bound(entries_.begin(), entries_.end(), priority,
                         [](int32_t added, const Entry& entry) { return added < entry.priority; });
    entries_.insert(place, {priority, std::string(id), std::move(callback)});
  }

  // The next callback, or an empty one if none waits, of no higher priority than `most`. Empty
  // callbacks in the queue are passed over.
  Callback Dequeue(int32_t most = std::numeric_limits<int32_t>::max()) {
    while (!entries_.empty() && entries_.front().priority <= most) {
      Callback callback = std::move(entries_.front().callback);
      entries_.pop_front();
      if (callback) return callback;
    }
    return {};
  }

 private:
  struct Entry {
    int32_t priority;
    std::string id;  // empty for a callback that may wait many times
    Callback callback;
  };

  std::deque<Entry> entries_;
};

}  // namespace vorn
