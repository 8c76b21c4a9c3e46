/*
 * Flies a shuttle through a chain of states, from arrival through landing to departure. SetState
 * asks Enter for the new state's flight, a path with a duration, and Tick moves the entity along
 * it. When the time is up, HandleEndOfState starts the next queued state or, with an empty queue,
 * the usual successor. A state without a duration lasts until something calls SetState. The
 * landing position must be known before the flights that use it begin. The view methods evaluate
 * the same path by the client's clock instead of the tick's.
 */
#include "sim/movement/shuttles/shuttle_navigation.h"

#include <fmt/core.h>

#include <algorithm>
#include <utility>

#include "config/operations/config_values.h"
#include "foundation/time/world_time.h"
#include "model/context/model_context.h"
#include "records/config/ui.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/host/world_host.h"
#include "sim/movement/shuttles/shuttle_paths.h"
#include "sim/movement/shuttles/shuttle_traffic.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/landing.h"

namespace vorn {
namespace {

using ShuttlePaths::PrepareCutoverPath;
using ShuttlePaths::PreparePath;
using State = ShuttleNavigation::State;

constexpr std::string_view kChannel = "shuttle";

constexpr char kHoverSound[] = "Carrier_Hover_Takeoff";
constexpr char kLeaveHomeSound[] = "Carrier_TakeOff_Home";
constexpr char kReturnHomeSound[] = "Carrier_Land_Home";

// [s] of the straight flights that stand in for those that were not authored.
constexpr float kPlainApproachTime = 1;
constexpr float kPlainFlightTime = 2;

// The names must stand in the order of the State enumerators, because the value is the index.
std::string_view NameOf(State state) {
  constexpr std::string_view kNames[] = {"EnteringToLand",     "Landed",
                                         "LaunchingToLeave",   "EnteringToHoldingPosition",
                                         "HoldingPosition",    "HoldingPositionToLand",
                                         "LeavingForBattle",   "LandedAtHome",
                                         "ReturningFromBattle"};
  const auto index = static_cast<size_t>(state);
  return index < std::size(kNames) ? kNames[index] : "?";
}

// Null when the record is missing, or its path is, or that has no points.
template <class Record>
const config::TimedPath* Authored(const Record* record,
                                  veskel::Box<config::TimedPath> Record::*field) {
  // Callers may take the front and back of what this returns without checking for points.
  const config::TimedPath* path = record ? (record->*field).get() : nullptr;
  return path && !path->positions.empty() ? path : nullptr;
}

const config::TimedPath* ApproachPath(const TileWorld& world) {
  return Authored(world.Setup().canvasLayout, &config::CanvasLayoutConfig::approachToHoldingPoint);
}

Vector3 SpawnPoint(const GameFeatures& tunables) {
  return {tunables.Shuttle_SpawnPointX, tunables.Shuttle_SpawnPointY, tunables.Shuttle_SpawnPointZ};
}

Vector3 LeavePoint(const GameFeatures& tunables) {
  return {tunables.Shuttle_LeavePointX, tunables.Shuttle_LeavePointY, tunables.Shuttle_LeavePointZ};
}

}  // namespace

void ShuttleNavigation::SetParent(TileEntity& parent) {
  EntityNavigation::SetParent(parent);
  if (World().Settings().trace) Logger::InfoCh(kChannel, "Shuttle setup");
  // Set directly rather than through SetState, so no flight is prepared and no listener is told.
  // The shuttle doesn't tick until its first change of state.
  state_ = State::EnteringToLand;
  stateTime_ = 0;
  SetTicking(false);
  if (BattleDirector* director = World().BattleDirector()) {
    onRetreat_ = director->onRetreat.Subscribe([this] {
      onRetreat_.Reset();
      StopBattleSound();
    });
  }
}

void ShuttleNavigation::Tick(float deltaTime) {
  stateTime_ += deltaTime;
  // The move comes before the end of the state is handled. The ratio is capped at 1, so the
  // shuttle stands on the path's last point when the next flight reads its position as a start.
  if (!currentPath_.empty()) {
    const float ratio = RatioAfter(stateTime_);
    Position().FaceVector(ShuttlePaths::EvaluateDeriv(currentPath_, ratio), /*includeZ=*/true);
    Position().SetCenterPosition(ShuttlePaths::Evaluate(currentPath_, ratio));
  }
  // A duration of 0 means the state doesn't end by itself, and then the queue isn't looked at here
  // either. Time beyond the end is dropped: the next state starts at 0.
  if (stateDuration_ > 0 && stateDuration_ <= stateTime_) HandleEndOfState();

  const BattleDirector* director = World().BattleDirector();
  // This holds on every tick once the battle is ending; StopBattleSound does nothing after the
  // first call.
  if (director &&
      (director->Stage() == BattleDirectorStage::Finished || director->FinishImminent())) {
    StopBattleSound();
  }
}

void ShuttleNavigation::OnRemoved() {
  // The shuttle can be removed in mid-flight, while its hover sound is still playing.
  EntityNavigation::OnRemoved();
  StopBattleSound();
}

// ---- The state ----

void ShuttleNavigation::SetState(State newState) {
  // Asking for the present state again changes nothing: its flight runs on and no listener is
  // told.
  if (newState == state_) return;
  // Enter runs while the old state and times are still in place, so the trace below can print both
  // sides of the change. It may already move the shuttle or raise sounds.
  Flight flight = Enter(newState);
  if (World().Settings().trace) {
    Logger::InfoCh(kChannel, "ShuttleNavigation state change", NameOf(state_),
                   fmt::format("@ {}/{} -> {} new duration={} new path=", stateTime_,
                               stateDuration_, NameOf(newState), flight.duration),
                   flight.path);
  }
  state_ = newState;
  stateTime_ = 0;
  stateDuration_ = flight.duration;
  stateStartAppTime_ = World().Host().appTime();
  // An empty path replaces the old one too, so a state without a flight leaves the shuttle where
  // it is.
  currentPath_ = std::move(flight.path);
  SetTicking(true);
  // Raised last, so that listeners find the state, duration and path of the new flight in place.
  stateChanged.Raise(newState);
}

void ShuttleNavigation::EnqueueStateChange(State state) {
  stateChangeQueue_.push_back(state);
}

void ShuttleNavigation::HandleEndOfState() {
  // The queue goes before the usual successor. With HoldingPositionToLand queued during the
  // approach, the shuttle descends at once and skips HoldingPosition.
  if (!stateChangeQueue_.empty()) {
    const State next = stateChangeQueue_.front();
    // Taken out before SetState, whose listeners would otherwise still find it in the queue.
    stateChangeQueue_.erase(stateChangeQueue_.begin());
    return SetState(next);
  }
  switch (state_) {
    case State::EnteringToLand:
    case State::HoldingPositionToLand:
      return SetState(State::Landed);
    case State::Landed:
      return SetState(State::LaunchingToLeave);
    case State::LaunchingToLeave:
      return Entity().Remove();
    case State::EnteringToHoldingPosition:
      return SetState(State::HoldingPosition);
    case State::HoldingPosition:
      // Without a landing position it goes on holding.
      if (landingPosition_) SetState(State::HoldingPositionToLand);
      return;
    case State::ReturningFromBattle:
      // The shuttle is put down before `landed` is raised, and isFromBattle is cleared only
      // afterwards, so listeners can still read it.
      SetState(State::LandedAtHome);
      if (auto* traffic = World().FindComponent<ShuttleTraffic>()) traffic->landed.Raise(*this);
      isFromBattle = false;
      return;
    case State::LeavingForBattle:
    case State::LandedAtHome:
      return;
  }
}

// ---- How each state begins ----

ShuttleNavigation::Flight ShuttleNavigation::Enter(State state) {
  switch (state) {
    case State::EnteringToLand:
      return EnterToLand();
    case State::Landed:
      break;
    case State::LaunchingToLeave:
      return Launch();
    case State::EnteringToHoldingPosition:
      return Approach();
    case State::HoldingPosition:
      // No path moves the shuttle in this state, so it is placed here once.
      Position().SetCenterPosition(HoldingPosition());
      break;
    case State::HoldingPositionToLand:
      return Descend();
    case State::LeavingForBattle:
      return LeaveHome();
    case State::LandedAtHome:
      if (landingPosition_) Position().SetCenterPosition(*landingPosition_);
      break;
    case State::ReturningFromBattle:
      return ReturnHome();
  }
  return {};
}

ShuttleNavigation::Flight ShuttleNavigation::EnterToLand() const {
  if (!landingPosition_) {
    Logger::Error(-1, "Can't enter to land without a landingPosition");
    return {};
  }
  return {{SpawnPoint(World().Tunables()), *landingPosition_}, kPlainFlightTime};
}

ShuttleNavigation::Flight ShuttleNavigation::Launch() {
  // Comes before the check, so the hover sound ends even when there is no landing position to
  // launch from.
  StopBattleSound();
  if (!CheckLandingPosition()) return {};
  if (const auto* launch = Authored(landingPad_, &config::LandingPadTemplate::launch)) {
    return {PreparePath(launch->positions, *landingPosition_), launch->duration};
  }
  return {{*landingPosition_, LeavePoint(World().Tunables())}, kPlainFlightTime};
}

ShuttleNavigation::Flight ShuttleNavigation::Approach() {
  StartBattleSound();
  if (const config::TimedPath* approach = ApproachPath(World())) {
    // The path below starts from CenterPosition(), so the shuttle has to be at the first authored
    // point by then. Otherwise the approach would begin wherever it happened to be.
    Position().SetCenterPosition(ToMavelVector(approach->positions.front()));
    return {PrepareCutoverPath(approach->positions, CenterPosition(), HoldingPosition()),
            approach->duration};
  }
  return {{SpawnPoint(World().Tunables()), HoldingPosition()}, kPlainApproachTime};
}

ShuttleNavigation::Flight ShuttleNavigation::Descend() const {
  if (!CheckLandingPosition()) return {};
  if (const auto* descent = Authored(landingPad_, &config::LandingPadTemplate::holdingToLand)) {
    // Starts from where the shuttle is now, so an authored descent joins on without a jump whether
    // or not HoldingPosition came between.
    return {PrepareCutoverPath(descent->positions, CenterPosition(), *landingPosition_),
            descent->duration};
  }
  return {{HoldingPosition(), *landingPosition_}, kPlainFlightTime};
}

ShuttleNavigation::Flight ShuttleNavigation::LeaveHome() const {
  World().Host().Context().events.sound.Raise(kLeaveHomeSound);
  const config::TimedPath* way =
      Authored(World().Setup().canvasLayout, &config::CanvasLayoutConfig::homeCanvasBattlePath);
  if (!way) return {};
  // Only the distance from the first point to the last is kept, and the flight starts at the
  // shuttle. With converted ends (0, 0, 0) and (10, 0, 5), a shuttle at (3, 2, 0) flies to (13, 2,
  // 5).
  const Vector3 span = ToMavelVector(way->positions.back()) - ToMavelVector(way->positions.front());
  return {PrepareCutoverPath(way->positions, CenterPosition(), CenterPosition() + span),
          way->duration};
}

ShuttleNavigation::Flight ShuttleNavigation::ReturnHome() {
  World().Host().Context().events.sound.Raise(kReturnHomeSound);
  if (auto* traffic = World().FindComponent<ShuttleTraffic>()) traffic->arriving.Raise(*this);
  // Tick doesn't end a state of no duration, so `landed` would not be raised. The substitute is
  // therefore a path of a single point with a short but positive time.
  const config::TimedPath* way =
      Authored(World().Setup().canvasLayout, &config::CanvasLayoutConfig::homeCanvasReturnPath);
  // It must land whatever the config lacks: its troops are out of sight until then.
  if (!way || !(way->duration > 0)) return {{GetLandingSpot()}, Constants::WORLD_DELTA_TIME};
  return {PreparePath(way->positions, GetLandingSpot()), way->duration};
}

bool ShuttleNavigation::CheckLandingPosition() const {
  if (!landingPosition_) Logger::Error(-1, "How did you get here without a landingPosition");
  return landingPosition_.has_value();
}

Vector3 ShuttleNavigation::HoldingPosition() const {
  // Approach ends here, HoldingPosition places the shuttle here and the plain descent starts here.
  // They must agree, or the shuttle would jump between states.
  if (const auto* approach = ApproachPath(World()))
    return ToMavelVector(approach->positions.back());
  const GameFeatures& tunables = World().Tunables();
  return {tunables.Shuttle_HoldingPointX, tunables.Shuttle_HoldingPointY,
          tunables.Shuttle_HoldingPointZ};
}

// ---- Landing ----

Vector3 ShuttleNavigation::GetLandingZone(float deployX, float deployY) const {
  // Once a position is fixed, the coordinates passed in no longer matter. One worked out here is
  // returned but not stored.
  if (landingPosition_) return *landingPosition_;
  return CalculateLandingPositionForShuttle(deployX, deployY, World()).position;
}

void ShuttleNavigation::SetupForTroopDeploy(float x, float y) {
  // The first deployment fixes the position and the pad; later ones reuse them.
  if (!landingPosition_) {
    const LandingSpot spot = CalculateLandingPositionForShuttle(x, y, World());
    landingPosition_ = spot.position;
    landingPad_ = spot.zone;
  }
  if (!landingPad_) return;

  // The last queued state tells what the shuttle will be doing once the queue has run. A second
  // deployment during the approach finds HoldingPositionToLand there and queues nothing more.
  const State lastQueuedState = stateChangeQueue_.empty() ? state_ : stateChangeQueue_.back();
  if (lastQueuedState == State::EnteringToHoldingPosition) {
    EnqueueStateChange(State::HoldingPositionToLand);
  } else if (lastQueuedState == State::HoldingPosition) {
    // Holding has no duration, so a queued change would wait for an end that Tick doesn't bring
    // about.
    SetState(State::HoldingPositionToLand);
  }
}

void ShuttleNavigation::Exit() {
  SetState(State::LaunchingToLeave);
  // Launch has built its path from the landing position. Moving the shuttle there now spares it a
  // tick at its old place.
  if (landingPosition_) Position().SetCenterPosition(*landingPosition_);
}

// ---- For the eye and the ear ----

// A flight that takes no time is at its end.
float ShuttleNavigation::RatioAfter(float seconds) const {
  // The cap matters for the view, whose clock may run past the end before the next tick: 3 s into
  // a 2 s flight is still 1.
  return stateDuration_ > 0 ? std::min(seconds, stateDuration_) / stateDuration_ : 1;
}

// By the client's clock, which runs smoothly between the ticks.
float ShuttleNavigation::ViewRatio() const {
  return RatioAfter(World().Host().appTime() - stateStartAppTime_);
}

Vector3 ShuttleNavigation::GetProjectedViewPosInternal(float) const {
  // Without a flight the entity's own view position is used. Path points are in the simulation's
  // axes and need Y and Z swapped for the scene.
  if (currentPath_.empty()) return Entity().ViewPosition();
  return SwapYZ(ShuttlePaths::Evaluate(currentPath_, ViewRatio()));
}

Quaternion ShuttleNavigation::GetProjectedViewOrientationInternal(float) const {
  // The facing's y becomes the scene's z, the same swap as for positions.
  if (currentPath_.empty()) return LookRotation({Position().Facing().x, 0, Position().Facing().y});
  return ShuttlePaths::GetPathOrientation(World().Tunables(), currentPath_, ViewRatio());
}

void ShuttleNavigation::StartBattleSound() {
  // The flag lets a start or stop through only when it changes something, so callers needn't know
  // whether the sound is playing, and each start is matched by at most one stop.
  if (std::exchange(battleSoundPlaying_, true)) return;
  World().Host().Context().events.sound.Raise(kHoverSound);
}

void ShuttleNavigation::StopBattleSound() {
  if (!std::exchange(battleSoundPlaying_, false)) return;
  World().Host().Context().events.soundStop.Raise(kHoverSound);
}

}  // namespace vorn
