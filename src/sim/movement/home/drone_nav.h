// A builder drone: it flies from its pad to a building that is being worked on, circles that until
// the job is over, and flies home.
#pragma once

#include <cstdint>
#include <optional>

#include "sim/movement/home/villager_nav.h"

namespace vorn {

class DronePad;

// Each change is an animation event of the same name.
enum class DroneState : uint8_t { InactiveInCradle, ActiveInCradle, TakingOff, Walking, Working };

class DroneNav : public VillagerNav {
 public:
  DroneNav() : VillagerNav(/*editModeWalkSpeedIncrease=*/0.5f) {}
  void SetParent(TileEntity& parent) override;
  void SetTargetEntity(TileEntity* value, bool soft = false, bool highPriority = false) override;
  bool ReachedTargetPosition() const override;

  DroneState State() const { return state_; }

  void SetHome(EntityBuilding& home);
  Vector3 DockingPosition();
  bool AtHome();

  void SetWork(EntityBuilding* work);  // null for none
  bool HasValidWork();                 // work that is over is dropped
  bool CanMove() const;                // not while the player drags its target about
  bool ShouldBeWorking() { return HasValidWork() && CanMove(); }

 protected:
  TickRoutine MainTaskLoop() override;
  TickRoutine EditModeTask() override;

 private:
  TickRoutine BuilderWorkTask();
  TickRoutine BuilderHomeTask();
  TickRoutine TravelHomeTask();
  TickRoutine FlyToOrbitPointTask(const TileEntity* building, bool circling);
  Vector3 CreateRandomBuildingOrbitPosition(const TileEntity& building) const;
  void SetOrbitPathTo(Vector3 targetPos, Vector3 targetCenter);

  DronePad* Pad() const;
  bool IsPadEmpty() const;
  void SetState(DroneState newState);

  DroneState state_ = DroneState::InactiveInCradle;
  EntityBuilding* home_ = nullptr;
  std::optional<Vector3> dockingPosition_;  // none: to be looked up
  Subscription onPadMoved_;

  EntityBuilding* work_ = nullptr;
  bool isAtTarget_ = false;    // it has flown there, and circles from now on
  float buildingRadius_ = 0;   // half the diagonal of its target
  float optimalDistance_ = 0;  // from its target's centre
};

}  // namespace vorn
