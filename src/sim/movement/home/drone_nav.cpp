/*
 * Runs a drone as one routine that lasts until its entity is removed and picks its next step from
 * three things: whether there is work it can go to, whether it stands on its dock, and whether the
 * pad shows empty. The steps fill path_, by path finding or as an arc, and hand it to
 * FollowPathTask. SetTargetEntity has to come before any orbit, since it sets the two distances
 * that orbit points are drawn from. SetWork and SetHome start and stop no routine; the running one
 * finds the change at its next check.
 */
#include "sim/movement/home/drone_nav.h"

#include <string_view>
#include <utility>

#include "foundation/math/rounding.h"
#include "foundation/math/trigonometry.h"
#include "sim/movement/home/drone_pad_entity.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr float kDroneArrivalRange = 0.1f;     // [tiles]
constexpr float kHoverDistance = 0.70710677f;  // [tiles] beyond a building's corners
constexpr float kFullTurn = 6.2831855f;        // [rad]
constexpr float kOrbitStep = 0.25f;            // [rad]

// [s]
constexpr float kCradleStepTime = 1;
constexpr float kRestTime = 3;
constexpr float kWorkTime = 10;

// Indexed by the value of DroneState, so the order here must be that of the enum.
constexpr std::string_view kStateNames[] = {"InactiveInCradle", "ActiveInCradle", "TakingOff",
                                            "Walking", "Working"};

}  // namespace

void DroneNav::SetParent(TileEntity& parent) {
  // The base class already starts a routine in its SetParent, so the state is reset ahead of that.
  state_ = DroneState::InactiveInCradle;
  VillagerNav::SetParent(parent);
  Position().ReleaseCollider();
}

void DroneNav::SetTargetEntity(TileEntity* value, bool soft, bool highPriority) {
  VillagerNav::SetTargetEntity(value, soft, highPriority);
  if (!TargetEntity()) return;
  const EntityPosition& target = TargetEntity()->Position();
  // A target of 3 by 4 tiles gives half its diagonal, 2.5, and so an orbit at about 3.21 tiles
  // from the centre.
  buildingRadius_ =
      Magnitude(TilePosition{target.TileWidth(), target.TileHeight()}.ToVector2() * 0.5f);
  optimalDistance_ = buildingRadius_ + kHoverDistance;
}

bool DroneNav::ReachedTargetPosition() const {
  return Position().IsInRange(targetPosition, kDroneArrivalRange);
}

void DroneNav::SetState(DroneState newState) {
  if (newState == state_) return;
  // The event goes out before state_ changes, so a listener that asks for State() still gets the
  // old one.
  Entity().onAnimationEvent.Raise(kStateNames[static_cast<size_t>(newState)]);
  state_ = newState;
}

// ---- Its pad ----

void DroneNav::SetHome(EntityBuilding& home) {
  home_ = &home;
  dockingPosition_.reset();
  onPadMoved_ =
      home.Position().moved.Subscribe([this](EntityPosition&) { dockingPosition_.reset(); });
  // A drone with work keeps that as its target; the pad becomes the target once SetWork(nullptr)
  // is called.
  if (!work_) SetTargetEntity(&home.Entity());
}

DronePad* DroneNav::Pad() const {
  const auto* pad = home_ ? home_->Entity().FindComponent<DronePadEntity>() : nullptr;
  return pad ? pad->view : nullptr;
}

// A pad without a view counts as not empty, which holds a drone with work in its cradle.
bool DroneNav::IsPadEmpty() const {
  const DronePad* pad = Pad();
  return pad && pad->CurrentState() == DronePad::State::Empty;
}

Vector3 DroneNav::DockingPosition() {
  // Looked up once and kept until the pad moves. Without a node from the view it is the centre of
  // the home, and without a home it is the origin, which isn't kept.
  if (!dockingPosition_ && home_) {
    const DronePad* pad = Pad();
    const std::optional<Vector3> node = pad ? pad->DroneSpawnPosition() : std::nullopt;
    const Vector3 dock = node ? SwapYZ(*node) : home_->CenterPosition();
    // As fine as a centre is kept, or no drone could ever stand on it.
    dockingPosition_ = {Round(dock.x, 2), Round(dock.y, 2), Round(dock.z, 2)};
  }
  return dockingPosition_.value_or(Vector3{});
}

bool DroneNav::AtHome() {
  // A range of 0 takes an exact hit, which TravelHomeTask brings about by putting the drone on
  // this same rounded point.
  return Position().IsInRange(DockingPosition(), 0);
}

// ---- Its work ----

void DroneNav::SetWork(EntityBuilding* work) {
  work_ = work;
  if (const EntityBuilding* target = work ? work : home_) SetTargetEntity(&target->Entity());
}

bool DroneNav::HasValidWork() {
  // Asking can change things: dropping the work also turns the target back to the home, if there
  // is one.
  if (work_ && (work_->Entity().IsRemoved() || !work_->WorkInProgress())) SetWork(nullptr);
  return work_ != nullptr;
}

bool DroneNav::CanMove() const {
  const EntitySelectable* target = TargetEntity() ? TargetEntity()->Selectable() : nullptr;
  return !target || !target->Moving();
}

// ---- Its routines ----

TickRoutine DroneNav::MainTaskLoop() {
  // A resting drone that gets work is ActiveInCradle for 1 s, then TakingOff, and asks for its
  // release about once a second until the pad is empty; only then does it fly.
  while (!Entity().IsRemoved()) {
    if (ShouldBeWorking()) {
      if (IsPadEmpty()) {
        co_yield BuilderWorkTask();
      } else if (state_ == DroneState::ActiveInCradle || state_ == DroneState::TakingOff) {
        // Again, if its pad was still taking it in.
        if (DronePad* pad = Pad()) pad->DroneRelease();
        SetState(DroneState::TakingOff);
        co_yield kCradleStepTime;
      } else {
        SetState(DroneState::ActiveInCradle);
        co_yield kCradleStepTime;
      }
    } else if (!AtHome()) {
      co_yield BuilderHomeTask();
    } else if (IsPadEmpty()) {
      // IsPadEmpty has just found a view, so Pad() isn't null here.
      Pad()->DroneReturn();
      co_yield kCradleStepTime;
    } else {
      SetState(DroneState::InactiveInCradle);
      co_yield kRestTime;
    }
    // Each pass gives up at least one tick, so the loop can't spin within one if a step ends at
    // once.
    co_yield kNextTick;
  }
}

TickRoutine DroneNav::EditModeTask() {
  // Walking off the base ends the circling, so the next flight to the work is a path and not an
  // arc.
  isAtTarget_ = false;
  co_yield VillagerNav::EditModeTask();
}

TickRoutine DroneNav::BuilderWorkTask() {
  while (ShouldBeWorking()) {
    // False on the first pass, for the flight there, and true from the second on, for arcs around
    // the building.
    const bool circling = std::exchange(isAtTarget_, true);
    co_yield FlyToOrbitPointTask(&work_->Entity(), circling);
    Position().FaceToTarget();
    SetState(DroneState::Working);
    co_yield kWorkTime;
  }
}

TickRoutine DroneNav::BuilderHomeTask() {
  // It goes round again if the pad moved during the flight, as AtHome then looks up a new dock.
  // Work that comes in meanwhile waits until the drone has docked.
  isAtTarget_ = false;
  while (!AtHome()) co_yield TravelHomeTask();
}

TickRoutine DroneNav::TravelHomeTask() {
  while (!Tiles().HasCycleToPathFind()) co_yield kNextTick;
  SetState(DroneState::Walking);
  const Vector3 dock = DockingPosition();
  SetPathTo(ToVector2(dock));
  // The path finder knows only the ground plan, so the dock with its height is added as the last
  // point. When no way is found it is the only one, and the drone flies straight there.
  path_.push_back(dock);
  co_yield FollowPathTask();
  Position().SetCenterPosition(dock);  // a flight ends near its goal, but only on it is home
}

TickRoutine DroneNav::FlyToOrbitPointTask(const TileEntity* building, bool circling) {
  while (!Tiles().HasCycleToPathFind()) co_yield kNextTick;
  SetState(DroneState::Walking);
  const Vector3 point = CreateRandomBuildingOrbitPosition(*building);
  if (circling) {
    SetOrbitPathTo(point, building->CenterPosition());
  } else {
    SetPathTo(ToVector2(point));
    path_.push_back({point.x, point.y, 0});
  }
  co_yield FollowPathTask(circling ? Gaze::AtTarget : Gaze::Ahead);
}

Vector3 DroneNav::CreateRandomBuildingOrbitPosition(const TileEntity& building) const {
  Vector3 offset;
  // The zero offset lies inside the radius, so an angle is drawn at least once; a point that
  // rounding puts just past the orbit is drawn again.
  while (Magnitude(offset) < buildingRadius_ || Magnitude(offset) > optimalDistance_) {
    const float angle = World().UnSyncedRandom().Range(0.0f, kFullTurn);
    offset = {optimalDistance_ * Cos(angle), optimalDistance_ * Sin(angle), 0};
  }
  return building.CenterPosition() + offset;
}

// An arc at the distance that it has now, until it is in line with the point.
void DroneNav::SetOrbitPathTo(Vector3 targetPos, Vector3 targetCenter) {
  path_.clear();
  const Vector3 goal = targetPos - targetCenter;
  Vector3 offset = CenterPosition() - targetCenter;
  // No arc is longer than half a turn.
  for (float turned = 0; turned < kFullTurn / 2; turned += kOrbitStep) {
    // The last argument lets the length change by 0, so the distance stays. A quarter turn, 1.57
    // rad, takes six full steps and a short seventh, after which nothing changes and the loop
    // ends. Half a turn takes 13.
    const Vector3 next = RotateTowards(offset, goal, kOrbitStep, 0);
    if (next == offset) break;
    offset = next;
    path_.push_back(ToVector3(ToVector2(targetCenter + offset)));
  }
}

}  // namespace vorn
