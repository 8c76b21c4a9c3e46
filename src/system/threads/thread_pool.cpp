/*
 * Runs posted tasks on threads that take them from one shared queue. With a patience set, Post
 * also waits for its task, and keeps the future of one that takes longer so that IsLate can ask
 * about it.
 */
#include "system/threads/thread_pool.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "system/logging/engine_log.h"

namespace vorn {

ThreadPool::ThreadPool(unsigned threads) {
  // At least one thread, since hardware_concurrency may give 0 and tasks would then never run.
  for (unsigned i = 0; i < std::max(threads, 1u); ++i) threads_.emplace_back([this] { Run(); });
}

ThreadPool::~ThreadPool() {
  // Closed before the joins, as a thread leaves Run only when Pop gives it nothing.
  tasks_.Close();
  for (std::thread& thread : threads_) thread.join();
}

void ThreadPool::Post(std::function<void()> task) {
  if (patience == patience.zero()) return tasks_.Push(std::move(task));
  // The promise ends with the task, however that ends.
  auto promise = std::make_shared<std::promise<void>>();
  // It is only waited for: nothing sets a value, so get() would throw.
  std::future<void> ended = promise->get_future();
  tasks_.Push([task = std::move(task), promise = std::move(promise)] { task(); });
  if (ended.wait_for(patience) == std::future_status::ready) return;
  const std::lock_guard lock(lateMutex_);
  late_.push_back(std::move(ended));
}

bool ThreadPool::IsLate() {
  const std::lock_guard lock(lateMutex_);
  std::erase_if(late_, [](const std::future<void>& task) {
    return task.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  });
  return !late_.empty();
}

void ThreadPool::Run() {
  while (const auto task = tasks_.Pop()) {
    try {
      (*task)();
    } catch (const std::exception& failure) {
      // Caught inside the loop, so the thread goes on to the next task; an exception that left Run
      // would terminate the program.
      WriteEngineLog(EngineLogType::Exception, failure.what());
    }
  }
}

}  // namespace vorn
