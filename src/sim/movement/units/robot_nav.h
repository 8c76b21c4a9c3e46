// The navigation of ground troops and combiners in battle. In each tick the robot waits for a cast,
// follows its route, or chooses a target and plans a route to it. An attacker turns on the walls
// and buildings in its way; a defender walks through them and keeps close to its opponent.
#pragma once

#include "sim/movement/entity_navigation.h"
#include "sim/movement/paths/troop_path_finder_controls.h"
#include "sim/movement/units/robot_route.h"

namespace vorn {

class RobotNav : public EntityNavigation {
 public:
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;

  FoundTarget FindTarget(const config::AbilityTemplate* preferAbility) override;
  void FindAndSetTargetNav(const config::AbilityTemplate* preferAbility, bool force) override;
  TileEntity* FindTargetForAbility(const config::AbilityTemplate* ability,
                                   const TargetSearch& search = {}) override;
  // It really takes that target and plans its route: only for a troop that is a probe.
  TileEntity* PredictTargetForUi() override;

  void ResetNavigation() override;
  void NearbyObstacleDestroyed(TileEntity& entity, float distance) override;
  void CelebrateEndOfBattle() override;
  void HandleGravity(float deltaTime) override;

  std::span<const Vector3> Waypoints() const { return route_.Waypoints(); }
  bool IsDefender() const { return isDefender_; }
  void SetDefender(bool defender) { isDefender_ = defender; }  // a hack turns it into an attacker

 protected:
  void OnPreferenceOverrideChanged() override;
  void OnReceivedAttack(AttackData& attack) override;

 private:
  // ---- Travelling ----
  void Travel(float deltaTime);
  void KeepUpDefence();
  void FollowRoute(float deltaTime);
  void HeadForNextWaypoint();
  void Step();
  void Halt();

  // ---- While it casts ----
  void Wait(float deltaTime);
  void ReconsiderHarmlessTarget();
  void StayWithOpponent(float deltaTime);
  void KeepAtReachOf(const TileEntity& opponent, float deltaTime);
  bool MayReposition() const;

  // ---- Planning ----
  void FindTargetAndSetPath();
  void SetRoute();
  PathPoints FindBasicPath(Vector3 goal, bool firstPass);
  bool TryDriveToFarTarget(const TileEntity& target, Vector2 destination);
  void TakeUpPath(std::span<const Vector2> path);
  void HeadStraightFor(const TileEntity& target);
  void FaceFirstWaypoint();

  // ---- Reactions ----
  void OnBotsCollide();
  void HandleAttackedByBuilding(TileEntity& attacker);

  RobotRoute route_;
  TileEntity* targetBehindWall_ = nullptr;        // what it was after when it turned on a wall
  const TileEntity* attackerToStrike_ = nullptr;  // whom a giant has turned on, until he strikes
  TroopPathSearch paths_;
  float timeSinceLastNearByDestroy_ = 0;  // [s]
  float timeUntilAttackerCheck_ = 0;      // [s]
  bool battleOver_ = false;
  bool isDefender_ = false;
  bool hasDoneTechnique_ = false;
  Subscription onBotsCollide_;
  Subscription onStartCast_;
};

}  // namespace vorn
