/*
 * Probes the point just ahead of a walking robot, then the buildings along its next waypoints, and
 * reports how free the way is. A Barred answer from the near probe ends the check before the
 * waypoints are looked at. Both steps share one rule for what may become a target, and on a hit
 * they set the robot's target and turn it that way, so a caller must expect a changed target
 * afterwards.
 */
#include "sim/movement/units/robot_obstacles.h"

#include "foundation/math/rounding.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

bool BodyHolds(const TileEntity& entity, Vector3 point) {
  return entity.Position().IsInRange(point, entity.Position().PhysicalRadius());
}

// The present target never qualifies, so a robot cannot be stopped again by what it already
// attacks. With override preferences set, an obstacle must also carry one of their tags.
bool CanRetargetEntity(const EntityNavigation& robot, const TileEntity& obstacle) {
  if (&obstacle == robot.TargetEntity() || !robot.Owner().IsEnemy(obstacle)) return false;
  const auto* preferences = robot.OverridePreferences();
  return obstacle.Targetable() && (!preferences || obstacle.HasAnyOptionalTag(*preferences));
}

void Retarget(EntityNavigation& robot, TileEntity& obstacle) {
  robot.SetTargetEntity(&obstacle);
  robot.Position().FaceToTarget();
  robot.World().Trace(robot.Entity(), "Found an enemy on the way!", obstacle);
}

WayAhead CheckTileAhead(EntityNavigation& robot) {
  const Vector3 probe = ProbeTowards(robot.Entity(), robot.velocity);
  const TileContainer* tile = robot.Tiles().Get(probe);
  // A tile without a wall or blocking building counts as clear, whoever else stands on it.
  if (!tile || !tile->GetWallOrBlockingBuilding()) return WayAhead::Clear;

  WayAhead way = WayAhead::Clear;
  const bool passable = TileMap::ForEachEntityInTile(*tile, [&](TileEntity& other) {
    if (&other == robot.TargetEntity() || !BodyHolds(other, probe)) return true;
    way = WayAhead::Crowded;
    // Another unit in the way only crowds the robot, unless the feature is on: then the walk over
    // the tile stops and the way is barred.
    if (!other.TemplateAsBuilding()) {
      return !robot.World().IsFeatureEnabled(ClientFeatureType::BotsReevaluateIfStuckOnBots);
    }
    if (robot.Owner().IsFriendly(other)) return true;  // such as a decoy: it only pushes
    // A building that is neither friendly nor fit to be a target bars the way, while one that
    // becomes the target leaves it merely crowded.
    if (!CanRetargetEntity(robot, other)) return false;
    Retarget(robot, other);
    return true;
  });
  return passable ? way : WayAhead::Barred;
}

bool IsBuildingBlocking(const TileEntity& robot, const TileEntity& building, TilePosition tile) {
  if (!robot.World().IsFeatureEnabled(ClientFeatureType::BetterBlockedPathNavigationCheck)) {
    return true;
  }
  const Vector2 direction = tile.ToVector2() - ToVector2(robot.CenterPosition());
  return BodyHolds(building, ProbeTowards(robot, ToVector3(direction)));
}

// It looks as many waypoints ahead as its range has tiles, less one.
TileEntity* FindBuildingAlong(const EntityNavigation& robot, std::span<const Vector3> waypoints) {
  // The same number limits the waypoints looked at and the distance to the building. With a range
  // of 4 and ten waypoints it is 3, so waypoints 0 to 2 are tried; with two waypoints it is 1, and
  // only the first is. An empty route gives -1 and skips the loop.
  const float reach =
      std::min(robot.Abilities().PrimaryRange(), static_cast<float>(waypoints.size())) - 1;
  for (size_t i = 0; static_cast<float>(i) < reach; ++i) {
    const TileContainer* tile =
        robot.Tiles().Get(TruncateToInt(waypoints[i].x), TruncateToInt(waypoints[i].y));
    TileEntity* building = tile ? tile->GetBuilding() : nullptr;
    if (building && CanRetargetEntity(robot, *building) &&
        robot.Position().IsInRange(*building, reach) &&
        IsBuildingBlocking(robot.Entity(), *building, tile->Position())) {
      return building;
    }
  }
  return nullptr;
}

}  // namespace

WayAhead CheckObstacleTowardsTravel(EntityNavigation& robot, std::span<const Vector3> waypoints) {
  const WayAhead way = CheckTileAhead(robot);
  if (way == WayAhead::Barred) return way;
  TileEntity* building = FindBuildingAlong(robot, waypoints);
  if (!building) return way;
  Retarget(robot, *building);
  return WayAhead::Barred;
}

Vector3 ProbeTowards(const TileEntity& robot, Vector3 direction) {
  return robot.CenterPosition() +
         Normalized(direction) * (robot.Position().PhysicalRadius() + 0.1f);
}

}  // namespace vorn
