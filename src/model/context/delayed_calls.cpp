/*
 * Keeps only weak references to the calls, so each one lives exactly as long as its ticket.
 */
#include "model/context/delayed_calls.h"

#include <utility>

namespace vorn {

DelayedCalls::Ticket DelayedCalls::After(double seconds, std::function<void()> call) {
  Ticket ticket;
  ticket.call_ = std::make_shared<Ticket::Call>();
  ticket.call_->function = std::move(call);
  ticket.call_->dueSeconds = now_ + seconds;
  calls_.push_back(ticket.call_);
  return ticket;
}

void DelayedCalls::Advance(double seconds) {
  now_ += seconds;
  // The list is taken out first, so calls that add new ones do not disturb this loop.
  for (const auto& waiting : std::exchange(calls_, {})) {
    const std::shared_ptr<Ticket::Call> call = waiting.lock();
    if (!call) continue;
    if (call->dueSeconds > now_) {
      calls_.push_back(call);
    } else {
      // Set before the call, so IsWaiting() is already false inside it.
      call->done = true;
      call->function();
    }
  }
}

}  // namespace vorn
