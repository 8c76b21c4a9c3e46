// Runs tasks beside the main thread, several at once.
#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <mutex>
#include <thread>
#include <vector>

#include "system/threads/waiting_queue.h"

namespace vorn {

class ThreadPool {
 public:
  explicit ThreadPool(unsigned threads = std::thread::hardware_concurrency());
  // Waits for the tasks that run; those not begun yet are dropped.
  ~ThreadPool();

  // Any thread may post. An exception that leaves the task is logged.
  void Post(std::function<void()> task);

  // How long Post waits for the task to end. Under a driven clock, work that is waited for takes
  // the same frames on any machine.
  std::chrono::milliseconds patience{0};
  bool IsLate();  // one that it has waited for in vain hasn't ended yet

 private:
  void Run();

  WaitingQueue<std::function<void()>> tasks_;
  std::mutex lateMutex_;
  std::vector<std::future<void>> late_;
  std::vector<std::thread> threads_;
};

}  // namespace vorn
