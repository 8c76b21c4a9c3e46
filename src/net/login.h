// The way from an online state without a profile to the player whom the server knows. Start-up runs
// its steps among its other loading tasks; a headless client runs them all with Run.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/collections/event.h"
#include "records/net/base_ops.h"
#include "system/routines/frame_routine.h"

namespace vorn {

class OnlineState;

// It must outlive its routines, which belong on OnlineState::routines.
class Login {
 public:
  explicit Login(OnlineState& online, int32_t overrideTutorialGroup = 0)
      : online_(online), overrideTutorialGroup_(overrideTutorialGroup) {}

  // Gives the session an empty profile and starts to connect.
  void Connect();
  // Ends when the login is answered or the connection has failed; the client's status tells which.
  FrameRoutine Authenticate();
  // Fetches the player, brings the config up to date, fills the profile and delivers the news.
  FrameRoutine Sync();

  // All three. When they succeed the state is online and ready; polling is left to the caller.
  FrameRoutine Run();

  enum class Step : uint8_t { Connect, Auth, Sync, Config, PostSync };
  Event<Step> stepBegan;

  enum class Outcome : uint8_t {
    None,
    Loaded,
    Offline,  // the sync got no reply
    Failed,   // an incident says why
  };
  Outcome Result() const { return outcome_; }

  // Of the newer bundle list that the sync has named; empty for none.
  const std::string& BundleListVersion() const { return sync_.assetBundlesConfigVersion; }
  // The battle that the last session didn't finish; null for none.
  const commands::PlayerToAttackTO* ActiveAttack() const { return sync_.activeAttack.get(); }

 private:
  void Fail(int32_t errorCode, std::string detail);
  FrameRoutine UpdateConfigs();
  void FillProfile();

  OnlineState& online_;
  const int32_t overrideTutorialGroup_;
  Outcome outcome_ = Outcome::None;
  commands::RespSync sync_;
};

}  // namespace vorn
