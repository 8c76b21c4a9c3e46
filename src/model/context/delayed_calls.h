// Calls that are due on a later frame or after some time, in the order in which they were asked
// for.
#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace vorn {

class DelayedCalls {
 public:
  // Holds the call: it is dropped when the ticket goes.
  class [[nodiscard]] Ticket {
   public:
    Ticket() = default;
    void Cancel() { call_.reset(); }
    bool IsWaiting() const { return call_ != nullptr && !call_->done; }

   private:
    friend DelayedCalls;
    struct Call {
      std::function<void()> function;
      double dueSeconds = 0;
      bool done = false;
    };
    std::shared_ptr<Call> call_;
  };

  Ticket After(double seconds, std::function<void()> call);
  Ticket NextFrame(std::function<void()> call) { return After(0, std::move(call)); }

  // One frame: runs what has become due. Calls asked for meanwhile wait for the next one.
  void Advance(double seconds);

 private:
  double now_ = 0;
  std::vector<std::weak_ptr<Ticket::Call>> calls_;
};

}  // namespace vorn
