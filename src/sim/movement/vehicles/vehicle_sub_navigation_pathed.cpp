/*
 * Turns routes of corner points into paths of evenly spaced steps and moves the vehicle along
 * them. A search runs at once, but its result waits in route_ until Drive or GetPath has it
 * smoothed and cut into path_. From then on timeAlongPath_ says where the vehicle should be: it is
 * a fractional index into path_ that grows with the speed and is turned into a place on a
 * Catmull-Rom curve. Derived kinds replace single stages through the virtual methods.
 */
#include "sim/movement/vehicles/vehicle_sub_navigation_pathed.h"

#include "foundation/math/rounding.h"
#include "records/config/combat.h"
#include "sim/movement/entity_navigation.h"
#include "sim/movement/paths/vehicle_path_finder_controls.h"
#include "sim/movement/vehicles/spline.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

using veskel::As;

// The greatest cosine of an angle of more than 40 degrees.
constexpr float kCosOfSharpCorner = 0x1.8836f8p-1f;

// Far more than a battle has time to drive. Bad data could make a path grow in every tick.
constexpr size_t kMostSteps = 16384;

}  // namespace

// Whatever a technique doesn't carry stays as an earlier one left it: a gunner, for instance,
// changes the speed but neither the drift nor the walls. Other kinds don't even change the speed.
void VehicleSubNavigationPathed::SetTechnique(const config::TechniqueTemplate* technique) {
  if (const auto* scout = As<config::TechniqueScout>(technique)) {
    driftFactor_ = scout->driftFactor;
  } else if (const auto* mode = As<config::TechniqueMode>(technique)) {
    ignoreWalls_ = mode->ignoreWalls;
  } else if (!As<config::TechniqueGunner>(technique)) {
    return;
  }
  carSpeed_ = technique->moveSpeed;
}

// ---- The route ----

void VehicleSubNavigationPathed::SetTargetPosition(Vector3 targetPosition, bool newTarget) {
  if (NearlyEqual(targetPosition, finalTargetPos_)) return;
  if (newTarget) ClearPath();
  timeAlongPath_ = 0;
  finalTargetPos_ = targetPosition;
  route_.clear();
  // If nothing is found, no route is pending and ProcessNewPath leaves the old path alone. The
  // target is remembered all the same, so asking for it again starts no second search.
  routeIsPending_ =
      FindPath(ToVector2(Entity().CenterPosition()), ToVector2(targetPosition), false, route_);
}

void VehicleSubNavigationPathed::AppendTargetPosition(Vector3 targetPosition) {
  if (NearlyEqual(targetPosition, finalTargetPos_)) return;
  finalTargetPos_ = targetPosition;
  // Extends the route that still waits, or else the path itself. The time isn't reset, as the
  // vehicle is already under way.
  if (!routeIsPending_) route_ = path_;
  routeIsPending_ = true;

  const Vector3 start = route_.empty() ? Entity().CenterPosition() : ToVector3(route_.back());
  if (SqrMagnitude(targetPosition - start) < 2) {
    route_.push_back(ToVector2(targetPosition));
  } else {
    FindPath(ToVector2(start), ToVector2(targetPosition), true, route_);
  }
}

bool VehicleSubNavigationPathed::FindPath(Vector2 start, Vector2 end, bool /*append*/,
                                          Points& route) {
  if (ignoreWalls_) return SearchPath(start, end, WarriorPathFinderControls(Entity()), route);
  return SearchPath(start, end, CarPathFinderControls(Entity()), route);
}

bool VehicleSubNavigationPathed::SearchPath(Vector2 start, Vector2 end,
                                            PathFinderControls&& controls, Points& route) const {
  const PathPoints found = Entity().World().Tiles().FindPath(start, end, controls);
  route.insert(route.end(), found.begin(), found.end());
  return !found.empty();
}

void VehicleSubNavigationPathed::CutPathAtCurrent() {
  // Keeps the point at the far end of the current segment: at time 2.3, ceil(3.3) = 4 points stay
  // and the path ends at index 3. A pending route is not touched.
  const int32_t kept = std::max(0, TruncateToInt(std::ceil(timeAlongPath_ + 1)));
  if (kept < std::ssize(path_)) path_.resize(static_cast<size_t>(kept));
}

// The target stays remembered, so SetTargetPosition with the same one still does nothing
// afterwards.
void VehicleSubNavigationPathed::ClearPath() {
  path_.clear();
  hasPath_ = false;
}

// ---- From the route to the path ----

void VehicleSubNavigationPathed::ProcessNewPath() {
  if (!routeIsPending_) return;
  // Corners must go before the legs are cut into steps. path_ must still hold the old path here,
  // because FillInPath reads its size.
  DoPathPreSmoothing(route_);
  FillInPath();
  hasPath_ = true;
  route_.clear();
  routeIsPending_ = false;
}

void VehicleSubNavigationPathed::DoPathPreSmoothing(Points& route) const {
  // The point that moves up into the place of a corner is not looked at itself.
  for (size_t i = 2; i < route.size(); ++i) {
    const Vector3 in = ToVector3(route[i - 1] - route[i - 2]);
    const Vector3 out = ToVector3(route[i] - route[i - 1]);
    // For (0,0), (1,0), (1,1) the turn is 90 degrees with cosine 0, so (1,0) goes and a diagonal
    // remains. A turn of 30 degrees has 0.87 and stays.
    if (CosOfAngle(in, out) <= kCosOfSharpCorner) {
      route.erase(route.begin() + static_cast<ptrdiff_t>(i - 1));
    }
  }
}

// A route that extends the path begins with the path's steps, which need no second cutting. One
// that replaces it is treated alike, which recorded battles rely on.
void VehicleSubNavigationPathed::FillInPath() {
  const bool goesOn = path_.size() >= 2;
  // With an old path of 5 points, points 1 to 3 are copied and cutting starts on the segment from
  // 3 to 4, one tile in, because point 3 is there already.
  const size_t firstNew = goesOn ? path_.size() - 1 : 1;
  float carryOver = goesOn ? 1 : 0;

  path_.clear();
  // The limit is tested between segments, so the last one may carry the path beyond it. A leg that
  // is too long is left out, and carryOver passes over it unchanged.
  for (size_t i = 1; i < route_.size() && path_.size() < kMostSteps; ++i) {
    if (i < firstNew) {
      path_.push_back(route_[i]);
    } else if (Distance(route_[i], route_[i - 1]) <= kLongestLeg) {
      carryOver = AddPathSteps(path_, route_, i, carryOver);
    }
  }
  // Even a way that is shorter than a step leads somewhere.
  if (path_.size() == 1 && route_.size() > 1) path_.push_back(route_.back());
}

float VehicleSubNavigationPathed::AddPathSteps(Points& steps, std::span<const Vector2> route,
                                               size_t index, float carryOver) const {
  const Vector2 from = route[index - 1];
  const float length = Distance(route[index], from);
  const Vector2 direction = Normalized(route[index] - from);
  const bool neverStuck =
      Entity().World().IsFeatureEnabled(ClientFeatureType::TroopsGettingStuckInAbility);

  // On a segment of 2.5 tiles from carryOver 0, steps fall at 0, 1 and 2, and 3 - 2.5 = 0.5 is
  // handed on. If the length is exactly 2, the end point is added here with the feature on;
  // otherwise it is left to the next segment, which begins with it.
  for (; neverStuck ? carryOver <= length : carryOver < length; carryOver += 1) {
    steps.push_back(from + direction * carryOver);
  }
  if (neverStuck && steps.empty()) steps.push_back(from + direction * carryOver);
  return carryOver - length;
}

// ---- Driving ----

bool VehicleSubNavigationPathed::Drive(float deltaTime) {
  ProcessNewPath();
  return !path_.empty() && ContinueAlongPath(deltaTime);
}

bool VehicleSubNavigationPathed::HasReachedEndOfPath() const {
  // Of 5 points the last is at time 4. An empty path gives -1 and so counts as reached.
  return !hasPath_ || timeAlongPath_ >= PathLength() - 1;
}

bool VehicleSubNavigationPathed::ContinueAlongPath(float deltaTime) {
  timeAlongPath_ += carSpeed_ * deltaTime;
  // The whole way to the curve in this tick, not a rate, so a vehicle that was pushed aside is led
  // back. The time runs on even when the move is blocked.
  const Vector3 velocity =
      ToVector3(Spline::CatmullRom(path_, timeAlongPath_)) - Entity().CenterPosition();
  if (EntityNavigation* navigation = Entity().Navigation()) navigation->velocity = velocity;
  FaceAlongPath(velocity);
  return DoTranslation(ModifyVelocity(velocity, deltaTime));
}

void VehicleSubNavigationPathed::FaceAlongPath(Vector3 velocity) {
  Vector3 heading;
  const float ahead = (timeAlongPath_ + driftFactor_) + 0.1f;
  // With 10 points and a drift of 2 it looks ahead until time 6.9, as 6.9 + 2.1 = 9. After that it
  // faces along its motion, and if there is none it keeps its facing.
  if (driftFactor_ > 0 && ahead < PathLength() - 1) {
    heading =
        ToVector3(Spline::CatmullRom(path_, ahead) - Spline::CatmullRom(path_, ahead - 0.05f));
  }
  if (NearlyEqual(heading, {})) heading = velocity;
  if (!NearlyEqual(heading, {})) Entity().Position().FaceVector(heading);
}

bool VehicleSubNavigationPathed::DoTranslation(Vector3 velocity) {
  return Entity().Position().TranslateWithCollisions(velocity, {});
}

// ---- For views ----

Vector3 VehicleSubNavigationPathed::GetProjectedViewPosition(float deltaTime) const {
  if (path_.empty()) return Entity().ViewPosition();
  return SwapYZ(ToVector3(Spline::CatmullRom(path_, timeAlongPath_ + carSpeed_ * deltaTime)));
}

std::vector<Vector2> VehicleSubNavigationPathed::GetPath(float resolution) {
  constexpr float kFinestResolution = 0.01f;

  ProcessNewPath();  // as the next Drive would
  // The floor keeps the loop finite for a resolution of zero or less. 3 points at 0.5 give 6, from
  // 0 to 2.5.
  const float step = std::max(kFinestResolution, resolution);
  std::vector<Vector2> points;
  for (float progress = 0; progress < PathLength(); progress += step) {
    points.push_back(Spline::CatmullRom(path_, progress));
  }
  return points;
}

}  // namespace vorn
