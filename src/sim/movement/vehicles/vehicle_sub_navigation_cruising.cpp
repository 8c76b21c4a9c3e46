/*
 * Moves vehicles along a smooth curve at a height of their own. A route is cut into steps of about
 * one tile, and in each tick the velocity gets a vertical part that first seeks the cruising
 * height and then, near the end of the path, the troop's flight height. The variants differ in
 * where speed and height come from, and two of them choose between a straight line and a path
 * search.
 */
#include "sim/movement/vehicles/vehicle_sub_navigation_cruising.h"

#include "config/entities/troops.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "sim/movement/paths/vehicle_path_finder_controls.h"
#include "sim/movement/vehicles/spline.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {

VehicleSubNavigationCruising::VehicleSubNavigationCruising(TileEntity& entity)
    : VehicleSubNavigationPathed(entity),
      flightHeight_(GetFlightHeight(entity.TemplateAsTroop())) {}

bool VehicleSubNavigationCruising::FindStraightPath(Vector2 start, Vector2 end, bool append,
                                                    Points& route) {
  // When appending, the start is left out so that the joint between two stretches is not in the
  // route twice.
  if (!append) route.push_back(start);
  route.push_back(end);
  return true;
}

float VehicleSubNavigationCruising::AddPathSteps(Points& steps, std::span<const Vector2> route,
                                                 size_t index, float carryOver) const {
  const float length = Distance(route[index], route[index - 1]);
  // The carry-over keeps the spacing even across corners. Entering a leg of length 2.2 with 0.5
  // puts steps at 0.5 and 1.5 and returns 0.3, where the next leg begins. A leg of zero length
  // adds nothing, so the division is never reached. The index must be at least 1.
  for (; carryOver < length; carryOver += 1) {
    steps.push_back(Spline::CatmullRom(route, static_cast<float>(index - 1) + carryOver / length));
  }
  return carryOver - length;
}

Vector3 VehicleSubNavigationCruising::ModifyVelocity(Vector3 velocity, float deltaTime) {
  constexpr float kClimbRate = 10;  // [tiles/s]

  const float secondsLeft = (PathLength() - TimeAlongPath()) / carSpeed_;
  // The 0.1 is the inverse of kClimbRate, and the two must change together. Coming down from 12 to
  // 2 takes 1 second, so the descent starts when less than that is left of the journey.
  const float secondsToLand = (height_ - flightHeight_) * 0.1f;
  if (secondsLeft < secondsToLand) landing_ = true;

  const float climb = (landing_ ? flightHeight_ : height_) - Entity().CenterPosition().z;
  const float limit = kClimbRate * deltaTime;
  // The vertical part is a step for this tick, not a rate. With a deltaTime of 0.05 it is at most
  // 0.5 tiles, and a smaller remainder is taken whole, so the vehicle does not overshoot its
  // height.
  velocity.z = std::min(std::max(climb, -limit), limit);
  return velocity;
}

bool VehicleSubNavigationCruising::DoTranslation(Vector3 velocity) {
  // The velocity is already this tick's displacement, and false reports that no neighbour pushed
  // the vehicle.
  Entity().Position().Translate(velocity);
  return false;
}

// ---- In the air ----

void VehicleSubNavigationAir::SetTechnique(const config::TechniqueTemplate* technique) {
  // A technique of another kind leaves speed and height as they were.
  if (const auto* air = veskel::As<config::TechniqueAir>(technique)) {
    SetData(air->moveSpeed, air->flightHeight);
  }
}

void VehicleSubNavigationAir::SetData(float speed, float flyHeight) {
  carSpeed_ = speed;
  height_ = flyHeight;
}

// ---- On the home base ----

VehicleSubNavigationCanvas::VehicleSubNavigationCanvas(
    TileEntity& entity, const config::CanvasVehicleFormTemplate* form)
    : VehicleSubNavigationCruising(entity) {
  if (!form) return;
  carSpeed_ = form->moveSpeed;
  driftFactor_ = form->driftFactor;
  height_ = form->height;
  goesStraight_ = form->ignoresBuildings;
}

void VehicleSubNavigationCanvas::AppendTargetPosition(Vector3 targetPosition) {
  VehicleSubNavigationCruising::AppendTargetPosition(targetPosition);
  Points& route = PendingRoute();
  if (route.empty()) return;

  const Vector2 last = route.back();
  const Vector2 rest = ToVector2(targetPosition) - last;
  // The route may end short of the target, and the gap is bridged in a straight line up to the
  // longest leg. A gap of 3.5 tiles within that limit gets points at 1, 2 and 3 tiles; the target
  // itself is not added.
  const float length = std::min(Magnitude(rest), kLongestLeg);
  for (float along = 1; along < length; along += 1)
    route.push_back(last + Normalized(rest) * along);
}

bool VehicleSubNavigationCanvas::FindPath(Vector2 start, Vector2 end, bool append, Points& route) {
  if (goesStraight_) return FindStraightPath(start, end, append, route);
  return SearchPath(start, end, EntrancePathFinderControls(Entity(), /*onCanvas=*/true), route);
}

// ---- Into a battle ----

VehicleSubNavigationEntrance::VehicleSubNavigationEntrance(TileEntity& entity,
                                                           const config::EntranceTemplate& entrance)
    : VehicleSubNavigationCruising(entity), goesStraight_(entrance.ignoresWalls) {
  carSpeed_ = entrance.moveSpeed;
  driftFactor_ = entrance.driftFactor;
  height_ = entrance.height;
}

bool VehicleSubNavigationEntrance::FindPath(Vector2 start, Vector2 end, bool append,
                                            Points& route) {
  if (goesStraight_) return FindStraightPath(start, end, append, route);
  // This search differs from the one on the home base only in the onCanvas flag of its controls.
  return SearchPath(start, end, EntrancePathFinderControls(Entity(), /*onCanvas=*/false), route);
}

}  // namespace vorn
