// Work for a thread of the pool, whose result its owner asks for on a later frame:
//
//   Job<Image> decoding(pool, [bytes] { return Decode(*bytes); });
//   while (!decoding.IsDone()) co_await NextFrame();
//   Image image = decoding.Take();
//
// The work may outlive the job, so it captures values only.
#pragma once

#include <atomic>
#include <chrono>
#include <future>
#include <memory>
#include <type_traits>
#include <utility>

#include "system/threads/thread_pool.h"

namespace vorn {

// Long work takes this as its argument.
struct JobControl {
  std::atomic<bool> cancelled = false;  // nobody wants the result any more
  std::atomic<float> progress = 0;      // 0 to 1
};

template <class T>
class Job {
 public:
  template <class Work>
  Job(ThreadPool& pool, Work work) {
    auto task = std::make_shared<std::packaged_task<T()>>(
        [control = control_, work = std::move(work)]() mutable {
          if constexpr (std::is_invocable_v<Work, JobControl&>) {
            return work(*control);
          } else {
            return work();
          }
        });
    result_ = task->get_future();
    pool.Post([task, control = control_] {
      if (!control->cancelled) (*task)();
    });
  }
  ~Job() { control_->cancelled = true; }  // it doesn't wait
  Job(const Job&) = delete;
  Job& operator=(const Job&) = delete;

  bool IsDone() const {
    return !result_.valid() ||
           result_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  }
  float Progress() const { return control_->progress; }
  // Once, when it is done. Throws what the work has thrown.
  T Take() { return result_.get(); }

 private:
  std::shared_ptr<JobControl> control_ = std::make_shared<JobControl>();
  std::future<T> result_;
};

}  // namespace vorn
