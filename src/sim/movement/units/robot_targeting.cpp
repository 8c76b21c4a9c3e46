/*
 * Scores candidates by a distance that is bent by favour, damage, kind and place in the base, and
 * leaves the choice among them to the ranking. A defender runs this search for its abilities in
 * turn and takes the first target found, provided that it may choose at all.
 */
#include "sim/movement/units/robot_targeting.h"

#include "config/entities/troops.h"
#include "config/game_data.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/target_ranking.h"

namespace vorn {
namespace {

// The fixed difference goes in before the factor, so the factor scales it too. A distance of 10
// with a difference of 2 and a factor of 1 becomes 12, then 24; the other order would give 22.
float AdjustedForKind(float distance, const TileEntity& candidate) {
  if (const config::EntityCommonTemplate* common = GetCommon(&candidate.Template())) {
    if (common->targetDistDiff != 0) distance += common->targetDistDiff;
    if (common->targetDistMod != 0) distance += common->targetDistMod * distance;
  }
  return distance;
}

}  // namespace

TileEntity* FindRobotTarget(const EntityNavigation& robot, const config::AbilityTemplate& ability,
                            const TargetSearch& search) {
  const TargetRanking ranking(robot, ability, search);
  const config::BattleConfig& rules = robot.World().Data().WorldConfig();
  // Two healers would otherwise look after each other for ever.
  const bool healLoopGuard = robot.World().IsFeatureEnabled(ClientFeatureType::HealLoopGuard);

  return ranking.Best([&](const TileEntity& candidate, float /*threat*/) {
    float distance = Distance(ranking.Origin(), candidate.CenterPosition());
    // Range is judged on the true distance, before any adjustment, so favour or damage cannot
    // bring in a candidate that is out of reach.
    if (ranking.IsBeyondRange(distance * distance)) return TargetRanking::kOutOfTheQuestion;
    distance = ranking.WithFavour(candidate, distance);
    if (ranking.FavoursDamaged()) {
      if (healLoopGuard && candidate.TargetEntity() == &robot.Entity()) {
        return TargetRanking::kOutOfTheQuestion;
      }
      distance -= ranking.DamageBonus(candidate);
    }
    if (!ability.ignoreTargetDistValues) distance = AdjustedForKind(distance, candidate);
    if (rules.castleDistFactor != 0) {
      // The minimum is a floor for the surcharge. With a factor of 1 and a minimum of 5, a
      // candidate 3 tiles from the castle gets 5 added and one 8 tiles away gets 8.
      distance +=
          std::max(rules.castleDistFactor * candidate.GetDistanceFromCastle(), rules.castleDistMin);
    }
    return distance;
  });
}

FoundTarget FindDefenderTarget(const EntityNavigation& defender,
                               const config::AbilityTemplate* preferAbility) {
  const bool mayChoose =
      !IsTechniqueInProgress(defender.TargetEntity()) ||
      defender.World().IsFeatureEnabled(ClientFeatureType::CanTargetIfTechniqueInProgress);
  for (const auto* ability : GetAbilitiesVsEnemyTroops(defender.Entity().TemplateAsTroop())) {
    // A preferred ability replaces every entry, yet the loop still runs over the troop's own list,
    // so an empty list means no search even for the preferred one.
    if (preferAbility) ability = preferAbility;
    // It searches even when it may not choose: that fixes its enemies' distances from the castle.
    TileEntity* target = ability ? FindRobotTarget(defender, *ability, {}) : nullptr;
    if (target && mayChoose) return {target, ability};
  }
  return {};
}

bool IsTechniqueInProgress(const TileEntity* entity) {
  return entity && entity->Technique() && entity->Technique()->TechniqueIsInProgress();
}

}  // namespace vorn
