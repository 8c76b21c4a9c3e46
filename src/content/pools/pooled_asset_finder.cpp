#include "content/pools/pooled_asset_finder.h"

#include <algorithm>

#include "config/entities/assets.h"
#include "config/entities/combiners.h"
#include "config/entities/entity_common.h"
#include "config/entities/factions.h"
#include "config/entities/forms.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/operations/asset_pool.h"
#include "foundation/collections/lists.h"
#include "sim/combat/entity_technique.h"

namespace vorn {

void PooledAssetFinder::UpdatePools(const config::MavelAsset* asset,
                                    const config::AssetPoolConfig* pool) {
  const int32_t size = GetPoolSize(pool, isLowPerformance_);
  if (!asset || size == 0) return;
  if (auto* entry = Find(sizes_, [&](const auto& found) { return found.first == asset; })) {
    entry->second = std::max(entry->second, size);
  } else {
    sizes_.emplace_back(asset, size);
  }
}

void PooledAssetFinder::UpdateDeathPool(const config::MavelAsset* asset) {
  UpdatePools(asset, data_.GetPoolById("troop-death-removal"));
}

template <class List>
void PooledAssetFinder::WalkAll(const List& records) {
  for (const auto* record : records) Walk(record);
}

// ---- Entities ----

void PooledAssetFinder::FindNestedEntityPooledAssets(const config::EntityTemplate* entity) {
  if (!IsNew(entity)) return;
  const auto* building = veskel::As<config::BuildingTemplate>(entity);
  if (const config::BuildingFxGroup* fx = building ? building->fxGroup() : nullptr) {
    for (const auto* asset :
         {fx->onDamage(), fx->destroyed(), fx->damagedLow(), fx->damagedHigh(), fx->onDeath()}) {
      UpdatePools(asset, fx->onDamagePool());
    }
  }
  WalkAll(GetAbilities(entity));
  WalkAll(GetAbilitiesOnDestroy(entity));
  WalkAll(GetPassiveEffects(entity));
  Walk(GetCombatAbilities(entity));
  if (const config::EntranceTemplate* entrance = GetEntrance(entity)) Walk(entrance->changeForm());
  FindNestedCanvasPooledAssets(veskel::As<config::TroopTemplate>(entity));
  FindNestedCanvasPooledAssets(veskel::As<config::CombinerLevelTemplate>(entity));
}

void PooledAssetFinder::FindNestedCanvasPooledAssets(const config::TroopTemplate* troop) {
  if (!troop) return;
  if (const auto* line = troop->troopUpgradePath()) UpdateDeathPool(line->deployVFX());
  Walk(GetView(troop));
  Walk(troop->abilityAfterEntrance());
  WalkAll(GetAbilitiesVsEnemyTroops(troop));
  for (const auto& form : GetVFXSets(troop)) Walk(form.vfxSet());
  for (const auto* form : GetAvailableCanvasVehicleFormData(GetTroopIdentity(troop))) {
    Walk(form->canvasVehicleBehaviour()->changeForm());
  }
}

void PooledAssetFinder::FindNestedCanvasPooledAssets(
    const config::CombinerLevelTemplate* combiner) {
  if (!combiner) return;
  UpdateDeathPool(data_.WorldConfig().combinerUnitInVFX());
  UpdateDeathPool(data_.WorldConfig().combinerUnitOutVFX());
  Walk(GetView(combiner));
  if (const auto* stars = GetStarLevelTemplate(combiner)) WalkAll(stars->techniques());
  Walk(GetMainVFXSet(combiner));
  if (combiner->combiner()) Walk(combiner->combiner()->battleFormChange());
}

void PooledAssetFinder::Walk(const config::FormChangeTemplate* change) {
  if (change) WalkAll(change->effects());
}

void PooledAssetFinder::Walk(const config::ProjectileTemplate* projectile) {
  if (!projectile) return;
  const config::AssetPoolConfig* pool = projectile->vfxPool();
  for (const auto* asset : {projectile->spawnVfx(), projectile->hitVfx(), projectile->missVfx()}) {
    UpdatePools(asset, pool);
  }
  for (const auto& entry : projectile->spawnVFXFactionPrefab) UpdatePools(entry.prefab(), pool);
  for (const auto& entry : projectile->hitVFXFactionPrefab) UpdatePools(entry.prefab(), pool);
  if (const auto* combat = projectile->combatAbilities()) {
    Walk(combat);
    WalkAll(combat->abilitiesProjectileWithinProximity());
  }
  FindNestedEntityPooledAssets(projectile);
}

void PooledAssetFinder::Walk(const config::EntityCombatAbilitiesTemplate* combat) {
  if (!combat) return;
  WalkAll(combat->abilities());
  WalkAll(combat->abilitiesOnDestroy());
  WalkAll(combat->passiveEffects());
}

void PooledAssetFinder::Walk(const config::TroopView* view) {
  if (!view) return;
  UpdateDeathPool(view->deathRemovalOverlay());
  UpdateDeathPool(view->deployVFX());
}

void PooledAssetFinder::Walk(const config::VFXSetTemplate* set) {
  if (!set) return;
  for (const config::VFXTemplate& vfx : set->vfx) UpdatePools(vfx.vfxEffect(), vfx.vfxPool());
}

// ---- What they cast ----

void PooledAssetFinder::FindNestedPooledAssets(const config::AbilityTemplate* ability) {
  if (!IsNew(ability)) return;
  UpdatePools(ability->castOverlay(), ability->castOverlayPool());
  UpdatePools(ability->spawnTechniqueVFX(), ability->castOverlayPool());
  if (const auto* beam = ability->beamTemplate()) UpdatePools(beam->beamAsset(), beam->pool());
  FindNestedPooledAssets(ability->feedbackGroup());
  WalkSpawned(ability->spawnTroops());
  WalkAll(ability->spawnProjectiles());
  WalkAll(ability->childAbilities());
  WalkAll(ability->effects());
  WalkAll(ability->spawnedTroopEffects());
  Walk(ability->spawnBuilding());
  Walk(AsSpawned(ability->spawnCombiner()));
}

void PooledAssetFinder::WalkSpawned(const std::vector<const config::TroopTemplate*>& troops) {
  for (const auto* troop : troops) {
    if (troop) Walk(TroopForFaction(data_, troop, side_));
  }
}

const config::CombinerLevelTemplate* PooledAssetFinder::AsSpawned(
    const config::CombinerLevelTemplate* level) const {
  const auto* faction = level && level->combiner() ? level->combiner()->faction() : nullptr;
  const bool isForeign = faction && side_ && faction->id != side_->id;
  return isForeign ? GetRivalLevelTemplate(data_, level) : level;
}

void PooledAssetFinder::FindNestedPooledAssets(const config::TechniqueTemplate* technique) {
  if (!technique) return;
  if (const auto* warrior = veskel::As<config::TechniqueWarrior>(technique)) {
    UpdatePools(warrior->speedVfx(), data_.GetPoolById("vfx"));
  }
  Walk(technique->abilityToCast());
  Walk(technique->abilityToPreCast());
  Walk(technique->changeForm());
  for (const config::TechniqueLevelTemplate& level : technique->techniqueLevels) {
    if (level.modifier) Walk(*level.modifier);
  }
}

void PooledAssetFinder::Walk(const config::CastModifier& modifier) {
  WalkAll(modifier.troopSpawnPassiveEffects());
  WalkSpawned(modifier.overrideSpawnTroops());
  Walk(modifier.overrideSpawnBuilding());
}

void PooledAssetFinder::FindNestedPooledAssets(const EntityTechnique* technique) {
  if (technique) Walk(technique->GetTechniqueTemplate());
}

void PooledAssetFinder::FindNestedPooledAssets(const config::BattleBoost* boost) {
  if (!boost) return;
  Walk(boost->ability());
  for (const config::BoostLevelTemplate& level : boost->boostLevels) {
    if (level.modifier) Walk(*level.modifier);
  }
}

void PooledAssetFinder::FindNestedPooledAssets(const config::FeedbackGroup* group) {
  if (!IsNew(group)) return;
  for (const config::FeedbackItem& item : group->feedbacks) UpdatePools(item.vfx(), item.vfxPool());
}

// ---- Effects ----

void PooledAssetFinder::FindNestedPooledAssets(const config::EffectTemplate* effect) {
  if (!IsNew(effect)) return;
  UpdatePools(effect->overlay(), effect->overlayPool());
  FindNestedPooledAssets(effect->feedbackGroup());
  const auto addReactive = [&](const auto& part) {
    if (part) UpdatePools(part->reactiveVFX(), effect->overlayPool());
  };
  addReactive(effect->dmgReceivingModifier);
  addReactive(effect->dmgProductionModifier);
  addReactive(effect->timeReverser);
  addReactive(effect->abilityPoints);
  if (const auto& absorbs = effect->absorbSpellCast) {
    UpdatePools(absorbs->absorbEffectPrefab(), effect->overlayPool());
  }
  WalkParts(*effect);
}

void PooledAssetFinder::WalkParts(const config::EffectTemplate& effect) {
  for (const auto* modifier : {&effect.dmgReceivingModifier, &effect.dmgProductionModifier}) {
    if (!*modifier) continue;
    WalkAll((*modifier)->triggerAbilities());
    WalkAll((*modifier)->applyEffects());
  }
  if (effect.tickingEffect) WalkAll(effect.tickingEffect->abilities());
  if (const auto& timed = effect.timedAbilityEffect) {
    for (const auto& timing : timed->timings) WalkAll(timing.abilities());
    WalkAll(timed->fallbackAbility());
  }
  if (const auto& guard = effect.sleepingGuardEffect) {
    Walk(guard->sleepingAbility());
    Walk(guard->awakingAbility());
  }
  if (effect.absorbSpellCast) WalkAll(effect.absorbSpellCast->newAbilities());
  if (effect.abilityOnDestroyEffect) WalkAll(effect.abilityOnDestroyEffect->abilities());
  if (const auto& onHealth = effect.abilityOnHealthEffect) {
    WalkAll(onHealth->abilities());
    Walk(onHealth->abilityFromParent());
    Walk(onHealth->abilityToParent());
  }
  if (effect.areaEffect) WalkAll(effect.areaEffect->effect());
  if (effect.bombRunnerEffect) WalkAll(effect.bombRunnerEffect->activeEffects());
  if (effect.disruptEffect) WalkAll(effect.disruptEffect->abilitiesOnFinish());
  if (const auto& elemental = effect.elementalEffect) {
    WalkAll(elemental->fullManaDeathAbility());
    WalkAll(elemental->fullManaEffect());
    WalkAll(elemental->normalManaDeathAbility());
  }
}

void PooledAssetFinder::FindNestedCanvasPooledAssets(const config::BuildingCharge* charge) {
  const auto* adjacent = veskel::As<config::BuildingChargeAdjacentEffect>(charge);
  if (!adjacent) return;
  WalkAll(adjacent->effectsForAdjacentBuildings());
  WalkAll(adjacent->effectForChargedBuilding());
  WalkAll(adjacent->effectForHq());
}

void PooledAssetFinder::FindNestedCanvasPooledAssets(const config::PowerCoreTemplate* core) {
  if (!core) return;
  Walk(core->overrideCombatAbilities());
  for (const auto& level : core->upgradeLevels) WalkAll(level.additionalPassiveEffects());
}

}  // namespace vorn
