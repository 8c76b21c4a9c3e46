// The scene's service that decodes pictures and sounds on a thread of its own, so that neither a
// frame nor a download stands in the other's way.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <mutex>

#include "system/routines/frame_routine.h"
#include "system/threads/thread_pool.h"

namespace vorn {

class Decoder {
 public:
  // Whether files of assets are decoded here. Otherwise their load does it, and throws for damage:
  // that is what a tool wants.
  bool takesFiles = false;
  // Otherwise only what is drawn or heard is decoded, and then: for a game that hardly ever is.
  bool worksAhead = true;

  // The work may outlive whoever asked for it, so it captures values only. Who gets the result
  // before the work has begun does it himself, and so never waits for that of others.
  template <class Work>
  auto Start(Work work) {
    auto task = std::make_shared<std::packaged_task<decltype(work())()>>(std::move(work));
    auto result = task->get_future();
    const auto run = [task, once = std::make_shared<std::once_flag>()] {
      std::call_once(*once, *task);
    };
    Post(run);
    return std::async(std::launch::deferred, [run, result = std::move(result)]() mutable {
      run();
      return result.get();
    });
  }

  // Ends when all that was started before it is done.
  FrameRoutine Finish();

  ThreadPool& Thread() { return thread_; }

 private:
  void Post(std::function<void()> task);

  int64_t started_ = 0;
  std::atomic<int64_t> done_ = 0;
  ThreadPool thread_{1};
};

}  // namespace vorn
