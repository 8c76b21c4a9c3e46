/*
 * At intervals the effect gathers all in range that its filter accepts, and hands the whole list
 * to the manager, which looks after the effects on them.
 */
#include "sim/combat/effects/triggers/entity_area_effect.h"

#include "sim/combat/abilities/target_filter.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr float kUpdateInterval = 0.25f;  // [s]

}  // namespace

void EntityAreaEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  manager_.emplace(parent, Modifier());
}

void EntityAreaEffect::Tick(float deltaTime) {
  delayLeft_ -= deltaTime;
  if (delayLeft_ <= 0) {
    // Starting from 0, the first tick searches at once. The overshoot is dropped: with ticks of
    // 0.1 s, a search comes every third tick, 0.3 s apart.
    delayLeft_ = kUpdateInterval;
    UpdateTargets();
  }
  EntityEffect::Tick(deltaTime);
}

void EntityAreaEffect::EffectHasBeenRefreshedFromElsewhere() {
  // The map has to be emptied before the removal, whose RemoveAll would otherwise take back what
  // this aura applied.
  manager_->ClearTargetMap();
  Remove();
}

void EntityAreaEffect::UpdateTargets() {
  const config::AreaEffect& area = Record();
  const TargetFilter filter(Entity(), area.targets, area.targetableFlags);
  const SearchRange range{
      .max = area.range, .usePhysicalRadius = true, .except = filter.RefusedOwner()};
  SmallVector<TileEntity*, 64> targets;
  Tiles().ForEachEntityInRange(CenterPosition(), range, [&](TileEntity& other, float) {
    if (filter.Accepts(other)) targets.push_back(&other);
    return true;
  });
  manager_->Update(targets, area.effect());
}

}  // namespace vorn
