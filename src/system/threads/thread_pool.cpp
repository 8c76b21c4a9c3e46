#include "system/threads/thread_pool.h"

#include <algorithm>

#include "system/logging/engine_log.h"

namespace vorn {

ThreadPool::ThreadPool(unsigned threads) {
  for (unsigned i = 0; i < std::max(threads, 1u); ++i) threads_.emplace_back([this] { Run(); });
}

ThreadPool::~ThreadPool() {
  tasks_.Close();
  for (std::thread& thread : threads_) thread.join();
}

void ThreadPool::Run() {
  while (const auto task = tasks_.Pop()) {
    try {
      (*task)();
    } catch (const std::exception& failure) {
      WriteEngineLog(EngineLogType::Exception, failure.what());
    }
  }
}

}  // namespace vorn
