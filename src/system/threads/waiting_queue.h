// Hands values from any thread to whichever thread waits for one.
#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <utility>

namespace vorn {

template <class T>
class WaitingQueue {
 public:
  void Push(T value) {
    {
      const std::lock_guard lock(mutex_);
      values_.push_back(std::move(value));
    }
    pushed_.notify_one();
  }

  // The oldest value, after waiting for one. None once the queue is closed, whatever it still
  // holds.
  std::optional<T> Pop() {
    std::unique_lock lock(mutex_);
    pushed_.wait(lock, [&] { return isClosed_ || !values_.empty(); });
    return Take();
  }

  // The same, but gives up after `time`.
  std::optional<T> PopWithin(std::chrono::nanoseconds time) {
    std::unique_lock lock(mutex_);
    pushed_.wait_for(lock, time, [&] { return isClosed_ || !values_.empty(); });
    return Take();
  }

  // For good. Wakes whoever waits.
  void Close() {
    {
      const std::lock_guard lock(mutex_);
      isClosed_ = true;
    }
    pushed_.notify_all();
    closed_.notify_all();
  }

  // A pause that ends early, with true, when the queue is closed.
  bool ClosedWithin(std::chrono::nanoseconds time) {
    std::unique_lock lock(mutex_);
    return closed_.wait_for(lock, time, [&] { return isClosed_; });
  }

 private:
  std::optional<T> Take() {
    if (isClosed_ || values_.empty()) return std::nullopt;
    std::optional<T> value(std::move(values_.front()));
    values_.pop_front();
    return value;
  }

  std::mutex mutex_;  // guards what follows
  std::condition_variable pushed_;
  std::condition_variable closed_;
  std::deque<T> values_;
  bool isClosed_ = false;
};

}  // namespace vorn
