// The part of the rules' wishes that the session can serve by itself: work for later. Each layer
// above derives from the one below, and adds what it can show.
#pragma once

#include "model/context/player_ui.h"
#include "session/session.h"

namespace vorn {

class SessionPlayerUi : public PlayerUi {
 public:
  explicit SessionPlayerUi(Session& session) : session_(session) {}

  bool CanShowRewardsNow() override { return !session_.Online().ports.travellingOrTransitioning(); }

  void QueueNonBattle(std::function<void()> callback, std::string_view id,
                      Priority priority) override {
    session_.Queues().QueueNonBattle(std::move(callback), id, priority);
  }
  void QueueHomeBase(std::function<void()> callback, std::string_view id,
                     Priority priority = Priority::Standard) override {
    session_.Queues().QueueCanvas(std::move(callback), id, priority);
  }

 protected:
  Session& session_;
};

}  // namespace vorn
