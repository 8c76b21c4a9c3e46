// News waits for the next frame, as it waits for the player in the game: until then what brought
// it, such as a finished building, is complete.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <utility>

#include "model/context/player_ui.h"
#include "model/notifications/notifications_manager.h"
#include "model/notifications/reward_notification.h"
#include "net/support/test_client.h"
#include "system/routines/frame_routine.h"

namespace vorn {

class NextFrameUi : public PlayerUi {
 public:
  explicit NextFrameUi(RoutineOwner& routines) : routines_(routines) {}
  void QueueNonBattle(std::function<void()> callback, std::string_view, Priority) override {
    routines_.Start(CallLater(std::move(callback)));
  }
  void QueueHomeBase(std::function<void()> callback, std::string_view, Priority) override {
    routines_.Start(CallLater(std::move(callback)));
  }

 private:
  static FrameRoutine CallLater(std::function<void()> callback) {
    co_await NextFrame();
    callback();
  }

  RoutineOwner& routines_;
};

// Restarts the client, with such a UI. The screen on which crystals are opened is there, so it
// takes what they hold.
inline Login::Outcome LogInAnew(TestClient& client) {
  static const auto bridge = std::make_shared<RewardHandler>();
  client.Restart();
  client.Context().Notifications().rewardHandler = bridge;
  client.Context().ports.ui = std::make_unique<NextFrameUi>(client.Online().routines);
  return client.LogIn();
}

}  // namespace vorn
