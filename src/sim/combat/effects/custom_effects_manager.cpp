/*
 * Compares a new set of targets with the one it holds, takes the recorded effects from those who
 * left and applies the templates to those who joined. All applications go through one shared cast,
 * which Arrive aims at the newcomer first. RemoveAll ends the effects but keeps the target list,
 * so only ClearTargetMap makes the same entities count as newcomers again.
 */
#include "sim/combat/effects/custom_effects_manager.h"

#include "foundation/collections/lists.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/effects/effects_factory.h"

namespace vorn {

CustomEffectsManager::CustomEffectsManager(TileEntity& producer,
                                           const config::CastModifier* modifier)
    : cast_(CastData::Create(producer, &producer, {})) {
  cast_.modifier = modifier;
}

void CustomEffectsManager::Update(std::span<TileEntity* const> newTargets,
                                  EffectList effectTemplates) {
  // Backwards, because erasing shifts only the entries behind i, which have been checked already.
  for (size_t i = activeTargets_.size(); i-- > 0;) {
    if (Contains(newTargets, activeTargets_[i])) continue;
    RemoveEffectsOf(*activeTargets_[i]);
    activeTargets_.erase(activeTargets_.begin() + i);
  }
  for (size_t i = newTargets.size(); i-- > 0;) {
    TileEntity* target = newTargets[i];
    if (target && !Contains(activeTargets_, target)) Arrive(*target, effectTemplates);
  }
}

void CustomEffectsManager::RemoveAll() {
  for (const TileEntity* target : activeTargets_) RemoveEffectsOf(*target);
}

void CustomEffectsManager::ClearTargetMap() {
  activeTargets_.clear();
  applied_.clear();
}

void CustomEffectsManager::Arrive(TileEntity& target, EffectList effectTemplates) {
  cast_.target = &target;
  cast_.targetPosition = target.CenterPosition();
  // A refresh on the way may make this manager forget; it still answers for what comes now.
  EntityEffectList added;
  for (const config::EffectTemplate* effectTemplate : effectTemplates) {
    added.append(target.World().EffectsCaster().Add(cast_, effectTemplate));
  }
  applied_.append(added);
  activeTargets_.push_back(&target);
}

void CustomEffectsManager::RemoveEffectsOf(const TileEntity& target) {
  for (size_t i = 0; i < applied_.size();) {
    if (&applied_[i]->Entity() != &target) {
      ++i;
      continue;
    }
    // For a bearer that has left the world only the record is dropped. The index stays put after
    // an erase, since the next entry moves into this place.
    if (!target.IsRemoved()) applied_[i]->Remove();
    applied_.erase(applied_.begin() + i);
  }
}

}  // namespace vorn
