/*
 * Lets a troop live on the home base: it strolls, rests, drives, cheers, goes on dispatch and
 * makes way for the editor. Each tick Doing() picks one activity from the state flags, and that
 * activity alone runs. Strolling alternates between `path_`, walked point by point, and
 * `waitTime_`, the rest after it; long ways and trips off the base are handed to
 * EntityCanvasChangeForm. `waitTime_` also times the return from an outing, so changes of activity
 * must reset it with care.
 */
#include "sim/movement/home/canvas_troop_nav.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/entities/assets.h"
#include "config/entities/forms.h"
#include "config/entities/troops.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "sim/home/edit_mode.h"
#include "sim/movement/home/free_position.h"
#include "sim/movement/journeys/entity_canvas_change_form.h"
#include "sim/movement/paths/home_path_finder_controls.h"
#include "sim/movement/paths/path_shaping.h"
#include "sim/movement/shuttles/shuttle_navigation.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

constexpr Vector3 kDispatchPath[] = {{40, 12, 0}, {120, 12, 0}};
constexpr Vector3 kDispatchReturnPath[] = {{120, 14, 0}, {40, 14, 0}};
constexpr Vector3 kOutOfSight{1000, 1000, 0};

// [tiles]
constexpr float kLongestWalk = 10;  // further than that it drives
constexpr float kOutpostRange = 3;
constexpr float kEditModeClearance = 4;

// [s]
constexpr float kLongestRest = 5;
constexpr float kCelebrationTime = 5;
constexpr float kOnFootAfterCelebration = 10;

constexpr float kChanceOfOuting = 0.2f;  // whenever it might drive

// Squared distances.
constexpr float kGivesUpWhenPushed = 10;  // a waypoint that is so near
constexpr float kNearSetPieceTarget = 2.5f;
constexpr float kOnSetPieceTarget = 0.1f;
constexpr float kStandingStep = 0.0001f;

// A place along an edge of that length for each id, the negative ones too.
float PlaceAlongEdge(int32_t id, float length) {
  // Doubling spreads neighbouring ids two tiles apart, and the remainder keeps them on the edge.
  // With a length of 40, id 7 gives 14, id -25 gives 50 and so 10, and id 40 gives 80, whose rest
  // of 0 becomes the far end, 40.
  const float place = 2 * std::abs(static_cast<float>(id));
  if (place <= length) return place;
  const float rest = std::fmod(place, length);
  return rest == 0 ? length : rest;
}

}  // namespace

void CanvasTroopNav::SetParent(TileEntity& parent) {
  EntityNavigation::SetParent(parent);
  Position().ReleaseCollider();
  if (const config::TroopView* view = GetView(&parent.Template())) {
    canvasSpeedMultiplier_ = view->walkMoveMultiplierCanvas;
  }
  firstFrame_ = true;
}

void CanvasTroopNav::OnRemoved() {
  EntityNavigation::OnRemoved();
  onEditModeChanged_.Reset();
  onOwnShuttleRemoved_.Reset();
}

void CanvasTroopNav::Tick(float deltaTime) {
  // The first tick subscribes to the edit mode and takes over its present state, so a troop that
  // appears during an edit leaves at once.
  if (std::exchange(firstFrame_, false)) FollowEditMode();
  switch (Doing()) {
    case Activity::Aboard:
      return CountDownToReappear(deltaTime);
    case Activity::OnDispatch:
      return StayAway(deltaTime);
    case Activity::ClearingBase:
      return;
    case Activity::SetPiece:
      return UpdateSetPiece(deltaTime);
    case Activity::Strolling:
      return Stroll(deltaTime);
  }
}

CanvasTroopNav::Activity CanvasTroopNav::Doing() const {
  // The order is the precedence: a troop aboard a shuttle ignores its dispatch, and both come
  // before the editor and a set piece.
  if (disappearedForShuttle_) return Activity::Aboard;
  if (onDispatch_) return Activity::OnDispatch;
  if (baseIsEdited_) return Activity::ClearingBase;
  return setPieceSpeed_ ? Activity::SetPiece : Activity::Strolling;
}

// ---- Strolling ----

void CanvasTroopNav::Stroll(float deltaTime) {
  // A rest takes up the whole tick, so the cooldown for driving stands still meanwhile.
  if (waitTime_ > 0) return Wait(deltaTime);
  if (formChangeCooldown_ > 0) formChangeCooldown_ -= deltaTime;
  SetTravelling(!Status().Busy());
  // A busy troop keeps its path and goes on along it afterwards.
  if (Status().Busy()) return;
  if (path_.empty()) FindAndSetPath();
  // Asked again because the search may have started a journey or found no way, and Walk needs a
  // first point.
  if (!path_.empty()) Walk(deltaTime);
}

void CanvasTroopNav::Wait(float deltaTime) {
  SetTravelling(false);
  waitTime_ -= deltaTime;
  if (assignedOutpost_) {
    // Turns its back to the outpost, looking outwards.
    Position().FaceVector(CenterPosition() - assignedOutpost_->CenterPosition());
  } else if (temporaryTarget_ && temporaryTarget_ != &Entity()) {
    Position().FacePosition(temporaryTarget_->CenterPosition());
  }
  // A rest that was under way when CelebrateNewBuilding set the target ends without dropping it,
  // as the troop has not set out yet. Only the rest after the visit ends the celebration.
  if (waitTime_ <= 0 && temporaryTarget_ && hasTravelledToTemporaryTarget_) {
    temporaryTarget_ = nullptr;
    hasTravelledToTemporaryTarget_ = false;
    formChangeCooldown_ = kOnFootAfterCelebration;
  }
}

void CanvasTroopNav::Walk(float deltaTime) {
  const bool reached = AimAtNextWaypoint();
  // The last point has just been taken off. `targetPosition` still holds it, so the rest of the
  // step is walked in this tick.
  if (path_.empty()) Arrive();

  velocity = ClampMagnitude(targetPosition - CenterPosition(),
                            WalkSpeed() * deltaTime * canvasSpeedMultiplier_);
  const bool pushed = Position().TranslateWithCollisions(velocity, {});
  // The limit is squared, so it gives up within about 3.2 tiles of the waypoint instead of pushing
  // on against an obstacle.
  if (pushed && DistanceSquaredTo(targetPosition) < kGivesUpWhenPushed) {
    targetPosition = CenterPosition();
    // If the point was reached it is off the path already, and the path may be empty; then there
    // is no front to write to.
    if (!reached) path_.front() = targetPosition;  // so that it is reached in the next tick
  }
  Position().FaceVector(velocity);
}

// True when it is there, which takes that point off the path.
bool CanvasTroopNav::AimAtNextWaypoint() {
  targetPosition = path_.front();
  if (!ReachedTargetPosition()) return false;
  path_.erase(path_.begin());
  return true;
}

void CanvasTroopNav::Arrive() {
  // Rests for up to 5 s, or 5 to 10 s when it came to celebrate.
  waitTime_ = kLongestRest * World().UnSyncedRandom().GetFloat();
  if (!temporaryTarget_) return;
  waitTime_ += kCelebrationTime;
  if (temporaryTarget_->TemplateAsBuilding()) TriggerCelebrate();
}

// ---- Where to next ----

void CanvasTroopNav::FindAndSetPath() {
  const bool mayDrive = formChangeCooldown_ <= 0 && CanChangeForm();
  const bool isAtLeisure = !assignedOutpost_ && !temporaryTarget_;
  // Duty and celebrations rule out an outing; otherwise one comes about in one of five cases.
  if (mayDrive && isAtLeisure && World().UnSyncedRandom().Chance(kChanceOfOuting)) {
    return GoOnOuting();
  }
  const Vector2 destination = FindDestination();
  if (mayDrive) {
    SetTravelling(false);
    // Beyond 10 tiles the journey takes the place of a path, which stays empty.
    if (DistanceSquaredTo(ToVector3(destination)) > kLongestWalk * kLongestWalk) {
      Journeys()->StartJourney(destination.x, destination.y);
      return OnJourneyStarted();
    }
  }
  SetPath(destination);
}

Vector2 CanvasTroopNav::FindDestination() {
  if (assignedOutpost_) return WithinRange(assignedOutpost_->CenterPosition(), kOutpostRange);
  if (temporaryTarget_) {
    hasTravelledToTemporaryTarget_ = true;
    // Keeps 2 tiles clear of the target's radius and never searches closer than 3: a radius of 4
    // gives 6, one of 0.5 gives 3.
    const float range = std::max(GetPhysicalRadius(&temporaryTarget_->Template()) + 2, 3.0f);
    return WithinRange(temporaryTarget_->CenterPosition(), range);
  }
  // Anywhere free in the square from (5, 5) to (35, 35).
  return FreePositionInSquare(World(), {5, 5}, 30);
}

Vector2 CanvasTroopNav::WithinRange(Vector3 center, float range) const {
  // The square is given by its corner and side: a range of 3 around (20, 10) starts at (17, 7) and
  // is 6 wide.
  return FreePositionInSquare(World(), {center.x - range, center.y - range}, range * 2);
}

void CanvasTroopNav::SetPath(Vector2 destination) {
  const Vector2 goal = ClampToMap(destination, Tiles());
  path_.clear();
  if (goal != destination) path_.push_back(ToVector3(goal));  // in case there is no better way

  CanvasTroopPathFinderControls controls(Entity());
  const PathPoints points = Tiles().FindPath(ToVector2(CenterPosition()), goal, controls);
  // Without a way, a goal that had to be moved onto the map is approached directly. For other
  // goals the path stays empty, and strolling searches again in the next tick.
  if (points.size() < 2) return;

  // It makes straight for the point before the last one that nothing hides.
  path_.clear();
  for (const Vector2 point :
       CutShort(points, Entity(), nullptr, {.includeNonCanvasWalkables = true})) {
    path_.push_back(ToVector3(point));
  }
}

Vector2 CanvasTroopNav::BaseSize() const {
  return TilePosition{Tiles().Width(), Tiles().Height()}.ToVector2();
}

// ---- Driving ----

EntityCanvasChangeForm* CanvasTroopNav::Journeys() const {
  return Entity().FindComponent<EntityCanvasChangeForm>();
}

bool CanvasTroopNav::CanChangeForm() const {
  return Journeys() && HasCanvasVehicleFormToChangeTo(Entity().TemplateAsTroop());
}

// Only who flies can leave the island.
void CanvasTroopNav::GoOnOuting() {
  const auto forms =
      GetAvailableCanvasVehicleFormData(GetTroopIdentity(Entity().TemplateAsTroop()));
  // A single form that buildings hold up is enough to keep the outing on the base.
  if (std::ranges::all_of(
          forms, [](auto* form) { return form->canvasVehicleBehaviour()->ignoresBuildings; })) {
    SetDispatch(true);
    // Must follow SetDispatch, which sets the time to 0. StayAway counts it down and then calls
    // the troop back.
    waitTime_ = World().UnSyncedRandom().Range(10.0f, 30.0f);
  } else {
    Journeys()->StartAimlessJourney();
    OnJourneyStarted();
  }
}

void CanvasTroopNav::OnJourneyStarted() {
  SetTravelling(false);
  // Holds back the next drive for 5 to 15 s of strolling.
  formChangeCooldown_ = World().UnSyncedRandom().Range(5.0f, 15.0f);
}

void CanvasTroopNav::SetDispatch(bool dispatch) {
  // A repeated order does nothing. Without journeys the flag changes all the same, but the troop
  // stays where it is.
  if (std::exchange(onDispatch_, dispatch) == dispatch || !Journeys()) return;
  path_.clear();  // or it would walk back to where it was going
  waitTime_ = 0;
  Journeys()->StartDispatchJourney(dispatch ? kDispatchPath : kDispatchReturnPath);
  OnJourneyStarted();
}

// Whoever sent it calls it back. From an outing it returns by itself, but not into the builders.
void CanvasTroopNav::StayAway(float deltaTime) {
  // A time of 0 means that someone else sent it, so it waits to be called. During an edit the
  // countdown pauses.
  if (waitTime_ <= 0 || baseIsEdited_) return;
  waitTime_ -= deltaTime;
  if (waitTime_ <= 0) SetDispatch(false);
}

// ---- Making way for the editor ----

void CanvasTroopNav::FollowEditMode() {
  EditMode* editMode = World().FindComponent<EditMode>();
  if (editMode) {
    onEditModeChanged_ =
        editMode->changed.Subscribe([this](bool active) { HandleEditModeChange(active); });
  }
  HandleEditModeChange(editMode && editMode->Active());
}

void CanvasTroopNav::HandleEditModeChange(bool editMode) {
  // Only a real change counts, so the first call without an edit under way has no effect.
  if (std::exchange(baseIsEdited_, editMode) == editMode) return;
  if (editMode) return ClearBase();
  // `waitTime_` is then what is left of its outing. Setting it to 0 would leave StayAway with
  // nothing to count, and the troop would never return by itself.
  if (onDispatch_) return;  // it is still to come back
  waitTime_ = 0;
  path_.clear();
}

void CanvasTroopNav::ClearBase() {
  // A troop that is aboard or on dispatch is away already. ReappearAt calls this again for one
  // that comes back during an edit.
  if (Doing() != Activity::ClearingBase) return;
  const Vector2 size = BaseSize();
  // Starts from a corner 4 tiles outside the map and then moves along one of its two edges. On a
  // map of 40 by 40, id 7 goes to (14, -4) or (44, 14).
  Vector2 exit{size.x + kEditModeClearance, -kEditModeClearance};
  if (World().UnSyncedRandom().Chance(0.5f)) {
    exit.x = PlaceAlongEdge(Entity().Id(), size.x);
  } else {
    exit.y = PlaceAlongEdge(Entity().Id(), size.y);
  }
  // Without journeys it stays put, since Tick does nothing while the base is cleared.
  if (!Journeys()) return;
  Journeys()->StartJourney(exit.x, exit.y);
  OnJourneyStarted();
}

// ---- Duty and cheering ----

void CanvasTroopNav::SetOutpost(int32_t buildingId) {
  if (buildingId == 0) {
    assignedOutpost_ = nullptr;
    return;
  }
  TileEntity* outpost = World().Entities().FindStandingBuilding(buildingId);
  // An id without a standing building leaves the former duty in force.
  if (!outpost || outpost == assignedOutpost_) return;
  assignedOutpost_ = outpost;
  // Drops the old way, so that the next stroll heads for the outpost.
  path_.clear();
}

bool CanvasTroopNav::CelebrateNewBuilding(const EntityBuilding& building) {
  // Refused on outpost duty, or while another navigation is in place of this one.
  if (assignedOutpost_ || Navigation() != this || !Entity().TemplateAsTroop()) return false;
  path_.clear();
  temporaryTarget_ = &building.Entity();
  return true;
}

void CanvasTroopNav::CelebrateLevelUp() {
  if (!Entity().TemplateAsTroop()) return;
  TriggerCelebrate();
  // Being its own target, it does not turn while it waits. The flag lets Wait end the celebration
  // after these 5 s and keep it on foot for a while.
  temporaryTarget_ = &Entity();
  hasTravelledToTemporaryTarget_ = true;
  waitTime_ = kCelebrationTime;
}

void CanvasTroopNav::TriggerCelebrate() const {
  Entity().onAnimationEvent.Raise("Celebrate");
}

// ---- The shuttle ----

void CanvasTroopNav::WatchShuttleLaunch(ShuttleNavigation& shuttle) {
  if (!Entity().TemplateAsTroop()) return;
  TriggerCelebrate();
  temporaryTarget_ = nullptr;
  StopTravelling();
  // Keeps it standing until StopWatchingShuttle releases the lock, so each way in which the launch
  // can end must lead there.
  Status().AddBusyLocker(*this);

  onWatchedShuttleRemoved_ =
      shuttle.Entity().removed.Subscribe([this](TileEntity&) { StopWatchingShuttle(); });
  onWatchedShuttleChanged_ = shuttle.stateChanged.Subscribe([this](ShuttleNavigation::State state) {
    // Any state but the departure ends the watching, as does the removal of the shuttle above.
    if (state != ShuttleNavigation::State::LeavingForBattle) StopWatchingShuttle();
  });
}

void CanvasTroopNav::StopWatchingShuttle() {
  Status().RemoveBusyLocker(*this);
  onWatchedShuttleRemoved_.Reset();
  onWatchedShuttleChanged_.Reset();
}

void CanvasTroopNav::DisappearForShuttleEntrance(const ShuttleNavigation& shuttle) {
  if (Journeys()) Journeys()->CancelJourney();
  // Ends any dispatch and rest, so that neither goes on when the troop is back.
  onDispatch_ = false;
  waitTime_ = 0;
  // At 0 the countdown is not running: the troop stays aboard until its shuttle calls it.
  reappearFromShuttleCountdown_ = 0;
  disappearedForShuttle_ = &shuttle;
  // If the shuttle is removed first, nobody would call it back, so it then returns to a free place
  // on the base.
  onOwnShuttleRemoved_ = shuttle.Entity().removed.Subscribe(
      [this](TileEntity&) { ReappearAt(ToVector3(FreePositionOnBase(World()))); });
  Position().SetCenterPosition(kOutOfSight);
}

void CanvasTroopNav::ReappearForShuttleEntrance(const ShuttleNavigation& shuttle) {
  isBackFromBattle = disappearedForShuttle_ == &shuttle;
  if (isBackFromBattle) {
    // Each troop draws its own delay, so that those of one shuttle do not step out together.
    reappearFromShuttleCountdown_ = World().UnSyncedRandom().Range(0.2f, 3.0f);
  } else if (disappearedForShuttle_) {
    // Another shuttle has come than the one it left with, so it reappears at once, away from both.
    ReappearAt(ToVector3(FreePositionOnBase(World())));
  }
}

void CanvasTroopNav::CountDownToReappear(float deltaTime) {
  if (reappearFromShuttleCountdown_ <= 0) return;
  reappearFromShuttleCountdown_ -= deltaTime;
  if (reappearFromShuttleCountdown_ > 0) return;
  const float offset = World().Tunables().Shuttle_CanvasSpawnOffset;
  const float aside = World().UnSyncedRandom().Range(-offset, offset);
  // With an offset of 2 it appears 2 tiles further along y than the shuttle and up to 2 to either
  // side.
  ReappearAt(disappearedForShuttle_->CenterPosition() + Vector3{aside, offset, 0});
}

void CanvasTroopNav::ReappearAt(Vector3 place) {
  // Cleared before ClearBase asks Doing(), which would otherwise still answer that it is aboard.
  disappearedForShuttle_ = nullptr;
  onOwnShuttleRemoved_.Reset();
  Position().SetCenterPosition(place);
  path_.clear();
  ClearBase();
}

// ---- Set pieces ----

void CanvasTroopNav::StartSetPiece(float speed, Vector2 start) {
  setPieceSpeed_ = speed;
  // Drives to the start only if nothing of higher precedence is going on; the speed is kept in
  // either case.
  if (Doing() == Activity::SetPiece && CanChangeForm()) Journeys()->StartJourney(start.x, start.y);
}

void CanvasTroopNav::SetSetPieceTarget(Vector3 target) {
  setPieceTarget_ = target;
  hasSetPieceTarget_ = true;
}

void CanvasTroopNav::TriggerCelebrateIfNearSetPieceTarget() const {
  // The limit is squared, so it must stand within about 0.3 tiles.
  if (DistanceSquaredTo(setPieceTarget_) < kOnSetPieceTarget) TriggerCelebrate();
}

void CanvasTroopNav::UpdateSetPiece(float deltaTime) {
  if (hasSetPieceTarget_) PlanWayToSetPieceTarget();
  // The target itself is the aim once the path is empty; otherwise the next waypoint replaces it.
  targetPosition = setPieceTarget_;
  if (!path_.empty()) AimAtNextWaypoint();

  velocity = ClampMagnitude(targetPosition - CenterPosition(), *setPieceSpeed_ * deltaTime);
  // A step under 0.01 tiles counts as standing, so it neither moves nor turns on tiny remainders.
  SetTravelling(SqrMagnitude(velocity) >= kStandingStep);
  if (!Travelling()) return;
  Position().Translate(velocity);
  Position().FaceVector(velocity);
}

// The target moves on a little at a time, and the path grows with it.
void CanvasTroopNav::PlanWayToSetPieceTarget() {
  // Within about 1.6 tiles it heads straight for the target. If the target is that near the end of
  // the path, it is added as a further point; only a greater leap plans the way anew.
  if (DistanceSquaredTo(setPieceTarget_) < kNearSetPieceTarget) {
    path_.clear();
  } else if (!path_.empty() && SqrMagnitude(path_.back() - setPieceTarget_) < kNearSetPieceTarget) {
    path_.push_back(setPieceTarget_);
  } else {
    SetPath(ToVector2(setPieceTarget_));
  }
}

}  // namespace vorn
