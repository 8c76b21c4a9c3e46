#include "net/client/command_queue.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "foundation/logging/logger.h"

namespace vorn {
namespace {

void LogMismatch(int32_t id, std::string_view but) {
  Logger::ErrorCh(LogChannels::CommsQueue, 15, fmt::format("Confirm {}, but {}", id, but));
}

}  // namespace

std::vector<VornServiceReq> CommandQueue::RequestsIn(const Batch& batch) {
  std::vector<VornServiceReq> requests;
  for (const Command& command : batch) requests.push_back(command->Req());
  return requests;
}

bool CommandQueue::ContainsRPC() const {
  return std::ranges::any_of(queue_, &VornServiceCommand::IsRPC);
}

std::string CommandQueue::GetForLog() const {
  std::string text;
  for (const Command& command : queue_) {
    text.append(text.empty() ? "" : "\n").append(Name(command->Req().type));
  }
  return text;
}

CommandQueue::Batch CommandQueue::CreateBatch(size_t maxBatchSize) const {
  Batch batch;
  for (const Command& command : queue_) {
    if (batch.size() >= maxBatchSize || command->IsRPC() != queue_.front()->IsRPC()) break;
    batch.push_back(command);
  }
  return batch;
}

CommandQueue::Command CommandQueue::Confirmed(int32_t id) {
  const auto found =
      std::ranges::find(queue_, id, [](const Command& command) { return command->Req().id; });
  if (found == queue_.end()) {
    LogMismatch(id, queue_.empty() ? "there's nothing to confirm" : "couldn't find it");
    return nullptr;
  }
  if (found != queue_.begin()) LogMismatch(id, fmt::format("index={}", found - queue_.begin()));
  Command command = std::move(*found);
  queue_.erase(found);
  return command;
}

void CommandQueue::HandleDisconnect() {
  // All are taken out first, since a handler may queue more.
  std::vector<Command> lost;
  for (Command& command : TakeAll()) {
    if (command->IsRPC()) {
      lost.insert(lost.begin(), std::move(command));
    } else {
      Enqueue(std::move(command));
    }
  }
  for (const Command& command : lost) command->HandleOffline();
}

}  // namespace vorn
