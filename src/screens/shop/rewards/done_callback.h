// Tells once that the player has seen his rewards, so that the next ones follow; not if the session
// has ended meanwhile.
#pragma once

#include <functional>
#include <utility>

#include "session/session.h"

namespace vorn {

class DoneCallback {
 public:
  DoneCallback() = default;
  explicit DoneCallback(std::function<void()> done)
      : done_(std::move(done)), session_(Session::Find()) {}

  void Tell() {
    const std::function<void()> done = std::exchange(done_, {});
    if (done && session_) done();
  }

 private:
  std::function<void()> done_;
  Handle<Session> session_;
};

}  // namespace vorn
