// The life of a stroller, a troop on a base at peace: it strolls about or guards its outpost,
// drives when the way is long or just for fun, cheers, rides the shuttle, and clears the base while
// that is rearranged.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "foundation/math/vector2.h"
#include "sim/movement/entity_navigation.h"

namespace vorn {

class EntityCanvasChangeForm;
class ShuttleNavigation;

class CanvasTroopNav : public EntityNavigation {
 public:
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  void OnRemoved() override;

  // ---- Duty ----
  // It stays near that building; 0 for none. An unknown id changes nothing.
  void SetOutpost(int32_t buildingId);
  TileEntity* AssignedOutpost() const { return assignedOutpost_; }
  // It drives off the base, or back onto it. One that flies also does so of its own accord.
  void SetDispatch(bool dispatch);
  bool CanChangeForm() const;

  // ---- Cheering ----
  // It goes there to cheer. False for one that guards an outpost or is driving.
  bool CelebrateNewBuilding(const EntityBuilding& building);
  void CelebrateLevelUp();
  void TriggerCelebrate() const;

  // ---- The shuttle ----
  // It stands and cheers for as long as that one is leaving.
  void WatchShuttleLaunch(ShuttleNavigation& shuttle);
  // It is out of sight until a shuttle has landed, and gets out of it if that is its own. When its
  // own is removed before that, it is back at once.
  void DisappearForShuttleEntrance(const ShuttleNavigation& shuttle);
  void ReappearForShuttleEntrance(const ShuttleNavigation& shuttle);
  bool IsDisappearedForShuttle() const { return Doing() == Activity::Aboard; }
  bool IsOffBase() const { return Doing() == Activity::Aboard || Doing() == Activity::OnDispatch; }
  bool isBackFromBattle = false;  // for its view

  // ---- Set pieces, in which a script says where it goes ----
  void StartSetPiece(float speed, Vector2 start);  // [tiles/s]; it drives there if it can
  void SetSetPieceTarget(Vector3 target);
  void EndSetPiece() { setPieceSpeed_.reset(); }
  void TriggerCelebrateIfNearSetPieceTarget() const;

 private:
  // What it is doing now. Several may be asked of it at a time: the first of them comes first, and
  // the others wait.
  enum class Activity : uint8_t { Aboard, OnDispatch, ClearingBase, SetPiece, Strolling };
  Activity Doing() const;

  void FollowEditMode();
  void HandleEditModeChange(bool editMode);
  void ClearBase();
  void CountDownToReappear(float deltaTime);
  void ReappearAt(Vector3 place);
  void StopWatchingShuttle();
  void StayAway(float deltaTime);
  void Stroll(float deltaTime);
  void Wait(float deltaTime);
  void Walk(float deltaTime);
  bool AimAtNextWaypoint();
  void Arrive();
  void UpdateSetPiece(float deltaTime);
  void PlanWayToSetPieceTarget();

  void FindAndSetPath();
  void GoOnOuting();
  Vector2 FindDestination();
  Vector2 WithinRange(Vector3 center, float range) const;
  void SetPath(Vector2 destination);
  Vector2 BaseSize() const;
  EntityCanvasChangeForm* Journeys() const;
  void OnJourneyStarted();
  float DistanceSquaredTo(Vector3 point) const { return SqrMagnitude(CenterPosition() - point); }

  std::vector<Vector3> path_;  // it is walking to the first point
  float canvasSpeedMultiplier_ = 1;
  float waitTime_ = 0;            // [s] for which it stands still, or is away of its own accord
  float formChangeCooldown_ = 0;  // [s]
  bool firstFrame_ = false;
  bool baseIsEdited_ = false;
  bool onDispatch_ = false;
  Subscription onEditModeChanged_;

  TileEntity* assignedOutpost_ = nullptr;
  const TileEntity* temporaryTarget_ = nullptr;  // what it cheers: a building, or itself
  bool hasTravelledToTemporaryTarget_ = false;

  const ShuttleNavigation* disappearedForShuttle_ = nullptr;
  float reappearFromShuttleCountdown_ = 0;  // [s]; it counts while above 0
  Subscription onOwnShuttleRemoved_;
  Subscription onWatchedShuttleRemoved_;
  Subscription onWatchedShuttleChanged_;

  std::optional<float> setPieceSpeed_;  // during a set piece
  Vector3 setPieceTarget_;
  bool hasSetPieceTarget_ = false;
};

}  // namespace vorn
