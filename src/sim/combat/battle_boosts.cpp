/*
 * Has the cast's producer cast the boost's ability, or asks the world's ability caster whom that
 * cast would reach; a boost without an ability casts nothing and reaches nobody.
 */
#include "sim/combat/battle_boosts.h"

#include "records/config/combat.h"
#include "sim/combat/abilities/ability_caster.h"
#include "sim/combat/abilities/entity_abilities.h"

namespace vorn {

void CastBattleBoost(CastData& castData, const config::BattleBoost& boost) {
  if (boost.ability()) castData.producer->Abilities().CastCustomAbility(*boost.ability(), castData);
}

std::vector<TileEntity*> FindEligibleBoostTargets(const CastData& castData,
                                                  const config::BattleBoost& boost) {
  if (!boost.ability()) return {};
  const AbilityCaster::Targets targets =
      castData.producer->World().AbilitiesCaster().FindEligibleTargets(*boost.ability(), castData);
  return {targets.begin(), targets.end()};
}

}  // namespace vorn
