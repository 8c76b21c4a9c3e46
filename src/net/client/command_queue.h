// The commands that the server hasn't confirmed yet, oldest first.
#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "net/client/service_command.h"

namespace vorn {

class CommandQueue {
 public:
  using Command = std::shared_ptr<VornServiceCommand>;
  using Batch = std::vector<Command>;
  static std::vector<VornServiceReq> RequestsIn(const Batch& batch);

  void Enqueue(Command command) { queue_.push_back(std::move(command)); }
  void Remove(const Command& command) { std::erase(queue_, command); }

  const std::deque<Command>& Commands() const { return queue_; }
  size_t Count() const { return queue_.size(); }
  bool ContainsRPC() const;
  std::string GetForLog() const;  // their types, one on each line

  // The leading commands of one kind. They stay in the queue.
  Batch CreateBatch(size_t maxBatchSize) const;

  // Takes out the first whose request has this id; null, and logged, when there is none.
  Command Confirmed(int32_t id);

  // Ends the remote calls offline, the newest first. Audit commands wait for the next connection.
  void HandleDisconnect();

  std::deque<Command> TakeAll() { return std::exchange(queue_, {}); }

 private:
  std::deque<Command> queue_;
};

}  // namespace vorn
