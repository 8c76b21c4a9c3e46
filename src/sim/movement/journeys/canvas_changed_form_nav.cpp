/*
 * Takes an entity in its changed form through a journey by leaving the driving to a
 * sub-navigation, one without a path for aimless roaming and a pathed one otherwise. A start
 * method creates it, ApplyNavigation drives it until the path ends or a wall is hit, and
 * EndJourney drops it and undoes what SetOff did. isFinished_ only stops the driving; the entity
 * stays in flight until EndJourney is called.
 */
#include "sim/movement/journeys/canvas_changed_form_nav.h"

#include "records/config/entity.h"
#include "sim/movement/vehicles/vehicle_sub_navigation_cruising.h"
#include "sim/movement/vehicles/vehicle_sub_navigation_unpathed.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr float kArrivalRange = 0.75f;  // [tiles]
constexpr float kShortestRoaming = 20;  // [tiles]
constexpr float kLongestRoaming = 50;

}  // namespace

void CanvasChangedFormNav::StartJourney(const QueuedJourney& journey) {
  banks_ = form_.ignoresBuildings;
  SetOff();
  if (journey.isAimless) {
    const float distance = World().UnSyncedRandom().Range(kShortestRoaming, kLongestRoaming);
    subNavigation_ = std::make_unique<VehicleSubNavigationUnpathed>(Entity(), form_, distance);
  } else {
    PathedDriving().SetTargetPosition(ToVector3(journey.destination));
    subNavigation_->Drive(0);  // so that it has its path before the first tick
  }
}

void CanvasChangedFormNav::StartDispatchJourney(std::span<const Vector3> dispatchPath) {
  SetOff();
  VehicleSubNavigationCanvas& driving = PathedDriving();
  for (const Vector3& point : dispatchPath) driving.AppendTargetPosition(point);
}

void CanvasChangedFormNav::RerouteJourney(const QueuedJourney& journey) {
  // Before a start and after an end there is nothing to reroute. An aimless journey under way does
  // become a pathed one here.
  if (journey.isAimless || !subNavigation_) return;
  PathedDriving().SetTargetPosition(ToVector3(journey.destination));
}

void CanvasChangedFormNav::SetOff() {
  Position().SetFlyingOverride(true);
  SetTravelling(true);
}

// It takes the place of any other kind.
VehicleSubNavigationCanvas& CanvasChangedFormNav::PathedDriving() {
  if (!dynamic_cast<VehicleSubNavigationCanvas*>(subNavigation_.get())) {
    subNavigation_ = std::make_unique<VehicleSubNavigationCanvas>(Entity(), &form_);
  }
  return static_cast<VehicleSubNavigationCanvas&>(*subNavigation_);
}

void CanvasChangedFormNav::ApplyNavigation(float deltaTime) {
  if (isFinished_ || !subNavigation_) return;
  const TileContainer* before = Tiles().Get(CenterPosition().x, CenterPosition().y);
  subNavigation_->Drive(deltaTime);
  const TileContainer* now = Tiles().Get(CenterPosition().x, CenterPosition().y);

  // Only entering a wall's tile counts, so one that sets off from such a tile can still drive
  // away.
  const bool hitWall = !form_.ignoresBuildings && now && now != before && now->GetWallSegment();
  isFinished_ = hitWall || subNavigation_->HasReachedEndOfPath();
}

void CanvasChangedFormNav::EndJourney() {
  subNavigation_.reset();
  SetTravelling(false);
  Position().SetFlyingOverride(false);
  // The height is asked for after the override is lifted, so that it no longer bears on the
  // result.
  Position().SetCenterPosition(ToVector3(ToVector2(CenterPosition()), Position().FlightHeight()));
}

bool CanvasChangedFormNav::ReachedTargetPosition() const {
  const Vector3& center = CenterPosition();
  // The target is raised to its own height, so only the ground distance counts. Having passed it
  // towards lower x and higher y is enough too: at (9, 11) a target at (10, 10) is 1.41 away, out
  // of range, yet reached.
  return Position().IsInRange(ToVector3(ToVector2(targetPosition), center.z), kArrivalRange) ||
         (center.x < targetPosition.x && center.y > targetPosition.y);
}

Vector3 CanvasChangedFormNav::GetProjectedViewPosInternal(float deltaTime) const {
  return subNavigation_ ? subNavigation_->GetProjectedViewPositionAtHeight(deltaTime)
                        : Entity().ViewPosition();
}

Quaternion CanvasChangedFormNav::GetProjectedViewOrientationInternal(float deltaTime) const {
  const Quaternion level = EntityNavigation::GetProjectedViewOrientationInternal(deltaTime);
  return banks_ ? banking_.Lean(Entity(), level) : level;
}

}  // namespace vorn
