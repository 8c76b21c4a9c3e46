// How the carrier of a squad flies: from state to state, each with a curve that it follows in a
// fixed time. A new one waits, and costs nothing, until somebody gives it a state.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "sim/movement/entity_navigation.h"

namespace vorn {

class ShuttleNavigation : public EntityNavigation {
 public:
  enum class State : uint8_t {
    // In a battle. It is removed at the end of its launch.
    EnteringToLand,
    Landed,
    LaunchingToLeave,
    EnteringToHoldingPosition,
    HoldingPosition,
    HoldingPositionToLand,
    // At home.
    LeavingForBattle,
    LandedAtHome,
    ReturningFromBattle,
  };

  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  void OnRemoved() override;

  // ---- The state ----
  State CurrentState() const { return state_; }
  void SetState(State newState);  // nothing for the state that it is in
  // The change is made when the present state ends, instead of the one that would follow.
  void EnqueueStateChange(State state);
  Event<State> stateChanged;

  bool isFromBattle = false;  // until it has landed at home; it also comes back from a mere outing

  float StateTime() const { return stateTime_; }          // [s] spent in it
  float StateDuration() const { return stateDuration_; }  // [s]; 0: until it is changed

  // ---- Landing ----
  void SetLandingPosition(Vector3 centerPosition) { landingPosition_ = centerPosition; }
  Vector3 GetLandingSpot() const { return landingPosition_.value_or(Vector3{}); }
  // Where it lands or, until that is settled, where it would for a troop that is deployed there.
  Vector3 GetLandingZone(float deployX, float deployY) const;
  // Settles that, and comes down from the holding position as soon as it is there.
  void SetupForTroopDeploy(float x, float y);
  void Exit();

 protected:
  Vector3 GetProjectedViewPosInternal(float deltaTime) const override;
  Quaternion GetProjectedViewOrientationInternal(float deltaTime) const override;

 private:
  // A state without a flight has no points and lasts 0 s.
  struct Flight {
    std::vector<Vector3> path;
    float duration = 0;
  };

  Flight Enter(State state);
  Flight EnterToLand() const;
  Flight Launch();
  Flight Approach();
  Flight Descend() const;
  Flight LeaveHome() const;
  Flight ReturnHome();
  bool CheckLandingPosition() const;
  void HandleEndOfState();

  Vector3 HoldingPosition() const;
  float RatioAfter(float seconds) const;
  float ViewRatio() const;
  void StartBattleSound();
  void StopBattleSound();

  State state_ = State::EnteringToLand;
  float stateTime_ = 0;
  float stateDuration_ = 0;
  float stateStartAppTime_ = 0;  // for views
  std::vector<Vector3> currentPath_;
  std::vector<State> stateChangeQueue_;

  std::optional<Vector3> landingPosition_;
  const config::LandingPadTemplate* landingPad_ = nullptr;
  bool battleSoundPlaying_ = false;
  Subscription onRetreat_;
};

}  // namespace vorn
