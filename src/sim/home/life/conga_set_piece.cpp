/*
 * Plans a route over clear tiles and moves a row of target points along it, one for each troop,
 * which the troops follow by their own walking. StartConga finds the route before LineUp mixes the
 * troops and gives each its first target. Update is then called tick by tick until it returns
 * true, and End afterwards, to release the troops. Places are derived from the time marched, so a
 * pause holds the whole line simply by stopping that clock.
 */
#include "sim/home/life/conga_set_piece.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "foundation/math/rounding.h"
#include "sim/movement/home/canvas_troop_nav.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr float kCongaSpeed = 0.7f;  // [tiles/s]
// The targets move at 0.63 tiles a second, while the troops are given 0.7.
constexpr float kLinePace = 0.9f;    // of that speed, so that stragglers catch up

// [s]
constexpr float kGapInLine = 1.8f;
constexpr float kMarchBetweenPauses = 5;
constexpr float kPause = 4;

constexpr int32_t kCornersOnRoute = 3;
constexpr int kRedraws = 30;
constexpr int kStepsPerLeg = 80;

// The upper bound is exclusive: callers pass the size of a list and use the result as an index.
int32_t Draw(TileWorld& world, int32_t min, int32_t max) {
  return world.Random("CongaSetPiece::Draw").Range(min, max);
}

bool IsClear(const TileWorld& world, TilePosition tile) {
  return world.Tiles().TileIsClearForConga(tile.x, tile.y);
}

// Corner 0 is at the origin, 1 along the x axis, 2 opposite and 3 along the y axis.
std::optional<TilePosition> FindEmptySquare(TileWorld& world, int32_t corner) {
  // The width serves for both axes. On a map 40 wide, a far coordinate is drawn from 27 to 41 and
  // a near one from 5 to 14; only the first try at corner 0 may go down to -1.
  const int32_t side = world.Tiles().Width();
  for (int attempt = 0; attempt <= kRedraws; ++attempt) {
    const int32_t nearest = attempt == 0 && corner == 0 ? -1 : 5;
    const auto draw = [&](bool far) {
      return far ? Draw(world, side - 13, side + 2) : Draw(world, nearest, 15);
    };
    const int32_t x = draw(corner == 1 || corner == 2);
    const int32_t y = draw(corner >= 2);
    if (IsClear(world, {x, y})) return TilePosition{x, y};
  }
  return std::nullopt;
}

// The free neighbour of the route's end that is nearest to the target, but never a step back.
std::optional<TilePosition> GetNext(TileWorld& world, const std::vector<TilePosition>& route,
                                    TilePosition target) {
  std::vector<TilePosition> candidates;
  for (const TilePosition step : {TilePosition{-1, 0}, {0, -1}, {0, 1}, {1, 0}}) {
    const TilePosition tile = route.back() + step;
    const bool isBack = route.size() > 1 && tile == route[route.size() - 2];
    if (!isBack && IsClear(world, tile)) candidates.push_back(tile);
  }
  // In a dead end the only way out is the step back, so the leg fails.
  if (candidates.empty()) return std::nullopt;

  // The minimum takes the first of equals, so the rotation decides. From (5,5) to (10,10), the
  // tiles (5,6) and (6,5) are both 9 away; with all four neighbours free, a rotation by 3 puts
  // (6,5) first.
  const int32_t first = Draw(world, 0, static_cast<int32_t>(candidates.size()));
  std::rotate(candidates.begin(), candidates.begin() + first, candidates.end());  // breaks a tie
  return std::ranges::min(candidates, {}, [target](TilePosition tile) {
    return std::abs(tile.x - target.x) + std::abs(tile.y - target.y);
  });
}

bool RouteToWayPoint(TileWorld& world, std::vector<TilePosition>& route, TilePosition target) {
  // Each step looks only one tile ahead, so it may wander about an obstacle; the limit ends that.
  // On failure the tiles already added stay in the route, and the caller discards it whole.
  for (int step = 0; step < kStepsPerLeg && route.back() != target; ++step) {
    const std::optional<TilePosition> next = GetNext(world, route, target);
    if (!next) return false;
    route.push_back(*next);
  }
  return route.back() == target;
}

// Empty for none.
std::vector<TilePosition> CalculateRoute(TileWorld& world) {
  std::vector<TilePosition> route;
  // A draw of 3 gives the corners 3, 0 and 1. The first square is the start itself, so its leg
  // adds no tiles and two legs remain.
  const int32_t first = Draw(world, 0, 4);
  for (int32_t i = 0; i < kCornersOnRoute; ++i) {
    const std::optional<TilePosition> square = FindEmptySquare(world, (first + i) % 4);
    if (!square) return {};
    if (route.empty()) route.push_back(*square);
    if (!RouteToWayPoint(world, route, *square)) return {};
  }
  return route;
}

}  // namespace

std::optional<CongaSetPiece> CongaSetPiece::StartConga(std::vector<CanvasTroopNav*> strollers,
                                                       float seconds, TileWorld& world) {
  if (strollers.empty()) return std::nullopt;
  std::vector<TilePosition> route = CalculateRoute(world);
  if (route.empty()) return std::nullopt;
  CongaSetPiece conga(std::move(route), seconds);
  conga.LineUp(std::move(strollers), world);
  return conga;
}

void CongaSetPiece::LineUp(std::vector<CanvasTroopNav*> strollers, TileWorld& world) {
  while (!strollers.empty()) {
    const auto next = strollers.begin() + Draw(world, 0, static_cast<int32_t>(strollers.size()));
    strollers_.push_back(*next);
    strollers.erase(next);
  }

  // The first in the list has no head start and forms the tail. The others follow at 1.134 tiles
  // each, which is 1.8 s at 0.63 tiles a second.
  float headStart = 0;
  for (CanvasTroopNav* stroller : strollers_) {
    stroller->StartSetPiece(kCongaSpeed, PointReachedAfter(headStart));
    headStart += kGapInLine;
  }
}

// Needs a route that isn't empty and a time that isn't negative. After 1.8 s the position is
// 1.134, so the point lies 13.4% of the way from tile 1 to tile 2. Past the last tile the index
// wraps to the first.
Vector2 CongaSetPiece::PointReachedAfter(float seconds) const {
  const float position = kCongaSpeed * seconds * kLinePace;
  const auto index = static_cast<size_t>(FloorToInt(position));
  const Vector2 from = route_[index % route_.size()].ToVector2();
  const Vector2 to = route_[(index + 1) % route_.size()].ToVector2();
  return from + (to - from) * (position - std::floor(position));
}

bool CongaSetPiece::Update(float deltaTime) {
  // Neither clock of the march runs during a pause, so pauses don't shorten it.
  if (pauseLeft_ > 0) {
    pauseLeft_ -= deltaTime;
  } else {
    timeLeft_ -= deltaTime;
    timeSincePause_ += deltaTime;
  }
  // As the count starts at -8, the first pause comes after about 13 s of marching, later ones
  // after about 5 s.
  if (timeSincePause_ > kMarchBetweenPauses) {
    pauseLeft_ = kPause;
    timeSincePause_ = 0;
    for (const CanvasTroopNav* stroller : strollers_)
      stroller->TriggerCelebrateIfNearSetPieceTarget();
  }
  if (timeLeft_ <= 0) return true;
  if (pauseLeft_ > 0) return false;

  float headStart = 0;
  for (CanvasTroopNav* stroller : strollers_) {
    stroller->SetSetPieceTarget(ToVector3(PointReachedAfter(headStart + (duration_ - timeLeft_))));
    headStart += kGapInLine;
  }
  return false;
}

void CongaSetPiece::End() {
  // The list is emptied before the calls, so a second End does nothing.
  for (CanvasTroopNav* stroller : std::exchange(strollers_, {})) stroller->EndSetPiece();
}

}  // namespace vorn
