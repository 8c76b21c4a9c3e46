// The part of EntityPosition that pushes an entity off those that it overlaps. It is a soft push in
// each tick, not a wall, and only the entities on the tile under its centre count.
#include <algorithm>
#include <cmath>

#include "records/config/entity.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr float kImmovablePush = 5;     // times that of a troop
constexpr float kSameSpeedSq = 0.001f;  // [tiles²/tick²] a smaller difference is none
constexpr float kSameSpotForce = 0.0625f;

bool IsIgnored(const TileEntity& entity, CollisionsIgnored ignored) {
  return (ignored.walls && entity.IsWall()) || (ignored.buildings && entity.TemplateAsBuilding()) ||
         (ignored.troops && entity.TemplateAsTroop());
}

// Paths lead through an obstacle. Whoever ran into one head-on would be pushed straight back, only
// to come again for ever, so he is pushed past it.
Vector2 PastObstacle(const TileEntity& walker, const TileEntity& obstacle, Vector2 separation) {
  const config::BuildingTemplate* building = obstacle.TemplateAsBuilding();
  if (!building || building->type != config::BuildingType::Obstacle || !walker.Navigation()) {
    return separation;
  }
  constexpr float kHeadOn = 0.1f;  // the sine of the angle
  const Vector2 step = ToVector2(walker.Navigation()->velocity);
  const float sine = separation.x * step.y - separation.y * step.x;  // times both lengths
  const bool headOn =
      sine * sine < kHeadOn * kHeadOn * SqrMagnitude(separation) * SqrMagnitude(step);
  return headOn ? separation + Vector2{-separation.y, separation.x} * 0.5f : separation;
}

float SqrSpeed(const TileEntity& entity) {
  return entity.Navigation() ? SqrMagnitude(entity.Navigation()->velocity) : 0;
}

}  // namespace

bool EntityPosition::TranslateWithCollisions(Vector3 step, CollisionsIgnored ignored) {
  MoveBy(step);
  CalCollisionForces(ignored, Pass::Step);
  return ApplyCollisionForces();
}

void EntityPosition::CalCollisionForces(CollisionsIgnored ignored, Pass pass) {
  collisionForce_ = {};
  collisionEventsSkipped_ = false;
  if (!Collidable() || Entity().shuttleTemplate) return;
  const TileContainer* tile = Tiles().Get(center_);
  if (!tile) return;
  World().CheckDeadline();

  // A copy, because whoever hears of a collision may change the tile.
  const SmallVector<TileEntity*, 64> neighbours(tile->EntitiesByBlock());
  for (const TileEntity* neighbour : neighbours) {
    if (IsPushedBy(*neighbour, ignored, pass)) CollideWith(*neighbour, pass);
  }
}

bool EntityPosition::IsPushedBy(const TileEntity& neighbour, CollisionsIgnored ignored,
                                Pass pass) const {
  const EntityPosition& other = neighbour.Position();
  if (&other == this || (pass == Pass::Decollider && other.decollided_)) return false;
  return other.Collidable() && other.Flying() == Flying() && !IsIgnored(neighbour, ignored) &&
         !neighbour.shuttleTemplate;
}

void EntityPosition::CollideWith(const TileEntity& neighbour, Pass pass) {
  const GameFeatures& tunables = World().Tunables();
  const EntityPosition& other = neighbour.Position();
  const Vector2 separation = ToVector2(other.center_) - ToVector2(center_);
  const float separationSq = SqrMagnitude(separation);
  const float minSeparation =
      (physicalRadius_ + other.physicalRadius_) * tunables.Separation_RadiusMultiplier;

  const bool sameSpot = separationSq <= 0;
  if (sameSpot) {
    collisionForce_ = collisionForce_ + DrawForceOffSameSpot(neighbour);
  } else if (separationSq < minSeparation * minSeparation) {
    const float distance = std::sqrt(separationSq);
    const float depth = std::max(minSeparation - distance, tunables.Separation_MinPenetration);
    collisionForce_ = collisionForce_ - PastObstacle(Entity(), neighbour, separation) *
                                            ScalePush(depth / distance, neighbour);
  } else {
    return;
  }
  AnnounceCollision();

  // The decollider takes each pair from the neighbour's side too. That moves nobody, but its draw
  // and its event are part of every recorded battle.
  if (pass == Pass::Decollider && !IsIgnored(Entity(), other.decolliderIgnores)) {
    if (sameSpot) DrawForceOffSameSpot(Entity());
    AnnounceCollision();
  }
}

Vector2 EntityPosition::DrawForceOffSameSpot(const TileEntity& other) const {
  // It happens by the hundred where troops spawn: validating threads would queue up at the log.
  if (!World().Settings().headless || World().Settings().trace) {
    Logger::WarnCh(LogChannels::TileWorld, "Troops in same place!", Entity(), other);
  }
  const float draw = World().Random("EntityPosition::DoCollisionCalc").GetFloat();
  return {kSameSpotForce, (draw + draw - 1) * kSameSpotForce};
}

// Of two troops the faster gives way more.
float EntityPosition::ScalePush(float push, const TileEntity& neighbour) const {
  if (!neighbour.Position().weighted_) return push * kImmovablePush;
  const float lead = SqrSpeed(neighbour) - SqrSpeed(Entity());
  if (lead < -kSameSpeedSq) return push * World().Tunables().Separation_FastMultiplier;
  if (lead > kSameSpeedSq) return push * World().Tunables().Separation_SlowMultiplier;
  return push;
}

void EntityPosition::AnnounceCollision() {
  if (!collisionEventsSkipped_) botsCollide.Raise();
}

bool EntityPosition::ApplyCollisionForces() {
  if (collisionForce_ == Vector2{}) return false;
  Translate(ToVector3(collisionForce_ * World().Tunables().Separation_Force));
  return true;
}

}  // namespace vorn
