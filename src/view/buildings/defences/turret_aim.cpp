/*
 * Picks the point that a turret looks at and turns it there bit by bit. A caller takes the point
 * from TargetOf, or from RestingTargetOf when that is empty, and hands it to Turn on each frame.
 * The turret's own rotation is the only progress that is kept, so a new target can be given at any
 * time.
 */
#include "view/buildings/defences/turret_aim.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {
namespace {

// [1/s] the share of the way that it turns; whatever casts quickly has to turn quickly.
float TurningSpeedOf(const TileEntity& entity) {
  constexpr float kTurnSpeed = 180, kDefaultTurningSpeed = 60;
  const config::BuildingTemplate* building = entity.TemplateAsBuilding();
  if (!building) return kDefaultTurningSpeed;
  const config::AbilityTemplate* ability = entity.Abilities().PrimaryAbility();
  // A castTime of 2 gives 90, which wins over a turningSpeed of 60. Without a cast time this is 0,
  // which avoids a division by zero and leaves the record's speed.
  const float forCast = ability && ability->castTime > 0 ? kTurnSpeed / ability->castTime : 0;
  return std::max(forCast, building->turningSpeed);
}

}  // namespace

std::optional<Vector3> TurretAim::TargetOf(const TileEntity& entity) {
  const TileEntity* target = entity.TargetEntity();
  if (!target || !target->Status().Alive()) return std::nullopt;
  return target->ViewPosition();
}

Vector3 TurretAim::RestingTargetOf(const TileEntity& entity) {
  return entity.ViewPosition() + Vector3{-5, 0, -5};
}

void TurretAim::Turn(SceneObject& turret, const TileEntity& entity, Vector3 target) const {
  // Height is dropped from the direction below, so that the turret turns level and doesn't tip
  // towards a higher or lower target.
  const Vector3 way = target - turret.Position();
  const Quaternion wanted =
      LookRotation({way.x, 0, way.z}) * Euler(0, rotationOffsetY, 0) * Euler(0, 0, rotationOffsetZ);
  // A share of the way still left, so the turn slows as it nears its end: at a share of 0.5, 90
  // degrees become 45, then 22.5.
  const float share = TurningSpeedOf(entity) * SceneClock().DeltaTime();
  turret.SetRotation(Slerp(turret.Rotation(), wanted, share));
}

void TurretAim::Declare(Settings& settings) {
  settings.Add("rotationOffsetY", rotationOffsetY);
  settings.Add("rotationOffsetZ", rotationOffsetZ);
}

}  // namespace vorn
