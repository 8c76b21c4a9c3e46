/*
 * Answers whether a unit may use a technique, optionally at a given place, and which entities it
 * could hit. Both answers lean on the unit's own navigation search, so that the targets offered
 * agree with the one it would go for. Nothing is kept between calls: everything is read from the
 * unit and its world.
 */
#include "screens/battle/hud/techniques/technique_aim.h"

#include <algorithm>

#include "config/access/config.h"
#include "foundation/logging/logger.h"
#include "records/config/combat.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

bool IsKeptFromTechniques(const TileEntity& unit) {
  const EntityStatus& status = unit.Status();
  // With the feature off this is false whatever the status, so GetTechniqueDeployability never
  // answers WeAreBusy.
  return Config::IsFeatureEnabled(ClientFeatureType::StunStopsTechnique) &&
         (status.BusyBlocksTechniqueDeploy(&unit.Abilities()) || status.UserAbilityBusy());
}

const TileEntity* FindTargetNear(const TileEntity& unit, const config::AbilityTemplate* ability,
                                 Vector3 position) {
  if (!unit.Navigation()) return nullptr;
  // A null ability is still searched with, but then walls don't count as a threat.
  const bool hitsWalls = ability && std::ranges::count(ability->targetableFlags, "wall") > 0;
  return unit.Navigation()->FindTargetForAbility(
      ability, {.focusPosition = position, .wallsAreAThreat = hitsWalls});
}

// Whom a tap there is meant for, as the player sees the marks.
const TileEntity* FindMarkedTargetAt(const TileEntity& unit,
                                     const config::TechniqueTemplate& technique, Vector3 position) {
  constexpr float kRing = 1.75f;  // [tiles] the radius of world/aiming/target
  const auto targets = GetValidTargetsForTroop(unit, technique);
  // Height is ignored, and where rings overlap the first in the list is taken.
  const auto hit = std::ranges::find_if(targets, [&](const TileEntity* target) {
    const Vector3& center = target->CenterPosition();
    return Distance(Vector2{center.x, center.y}, {position.x, position.y}) < kRing;
  });
  return hit == targets.end() ? nullptr : *hit;
}

}  // namespace

TechniqueDeployabilityState GetTechniqueDeployability(const TileEntity* unit,
                                                      const config::TechniqueTemplate& technique,
                                                      std::optional<Vector3> position) {
  using enum TechniqueDeployabilityState;
  // The first obstacle found is the one reported, so the order matters: a fallen unit hides a lack
  // of mana, and that hides a stun. Later checks also rely on the pointers tested here.
  if (!unit || unit->IsRemoved() || !unit->Status().Alive() || unit->IsEntering()) return WeAreDead;
  const TileWorld& world = unit->World();
  if (!world.AttackerState() || !world.MayDeployTechnique()) return WorldMissingOrSaysNo;
  if (!world.AttackerState()->HasEnoughManaForTechnique(unit, technique.id)) return NotEnoughPoints;
  if (IsKeptFromTechniques(*unit)) return WeAreBusy;
  // Without a place, the answer covers the unit, the world and the mana, but neither target nor
  // range.
  if (!position) return CanDeploy;

  if (!technique.targetsLocation) {
    const config::AbilityTemplate* ability = technique.abilityToCast();
    const TileEntity* target = FindTargetNear(*unit, ability, *position);
    if (!target) return WeCannotFindATarget;
    // A healer looks after whoever is worst off first, also out of reach, but then after the rest.
    if (ability && ability->damagedTargetBias > 0) {
      if (const TileEntity* marked = FindMarkedTargetAt(*unit, technique, *position)) {
        target = marked;
      }
    }
    // From here on the target's centre counts, not the tap. With a range of 6, a tap 7 tiles away
    // still passes if the target found stands at 5.5.
    position = target->CenterPosition();
  }
  if (Distance(unit->CenterPosition(), *position) > technique.techniqueRange) {
    return WeAreOutOfRange;
  }
  if (world.Inputs().CanDeployTechniqueAt(position->x, position->y)) return CanDeploy;
  Logger::Info("can't deploy tech at", *position);
  return WeCanNotDeployItThere;
}

std::vector<TileEntity*> GetValidTargetsForTroop(const TileEntity& unit,
                                                 const config::TechniqueTemplate& technique) {
  const config::AbilityTemplate* ability = technique.abilityToCast();
  if (!ability) return {};
  const float rangeSquared = technique.techniqueRange * technique.techniqueRange;
  const TargetFilter filter(unit, ability);

  std::vector<TileEntity*> preferred, others;
  for (TileEntity* entity : unit.World().Entities().All()) {
    // Compared in squares to spare a root. A target exactly at the range is left out here, though
    // GetTechniqueDeployability accepts that distance.
    if (SqrMagnitude(entity->CenterPosition() - unit.CenterPosition()) >= rangeSquared ||
        entity->Status().threat == 0 || !filter.Accepts(*entity)) {
      continue;
    }
    (entity->HasAnyOptionalTag(ability->preferences) ? preferred : others).push_back(entity);
  }
  // One preferred target in range is enough to drop the others: with 1 preferred and 4 others, the
  // list holds 1.
  if (!preferred.empty()) return preferred;
  // One that it prefers may draw it away from them, though it is out of reach.
  if (!technique.targetsLocation) {
    // Each candidate is tried as the place of a tap and stays if the search started there comes
    // back with that same entity.
    std::erase_if(others, [&](const TileEntity* target) {
      return FindTargetNear(unit, ability, target->CenterPosition()) != target;
    });
  }
  return others;
}

}  // namespace vorn
