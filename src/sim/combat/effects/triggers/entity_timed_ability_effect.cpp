/*
 * Lines up the timings by their due time and lets them take turns as the active one. Each tick
 * adds to the clock, takes at most one due timing, and then checks whether the active one may
 * fire. Firing in a tick casts its abilities, passes over the timings that are left and removes
 * the effect. OnRemoved then picks what is still cast, also when the removal came from elsewhere.
 */
#include "sim/combat/effects/triggers/entity_timed_ability_effect.h"

#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/space/tile_map.h"

namespace vorn {

// Timings less than a second apart keep the order of the config. That is no strict order, so no
// sort of the library may be used.
EntityTimedAbilityEffect::EntityTimedAbilityEffect(const config::EffectTemplate& effectTemplate)
    : EffectOf(effectTemplate) {
  const auto comesBefore = [](const Timing* a, const Timing* b) {
    // With 3.0, 3.6 and 4.2 s, the middle one ties with both others while the first still comes
    // before the last.
    return b->minTime - a->minTime >= 1;
  };
  for (const Timing& timing : Record().timings) InsertSorted(timings_, &timing, comesBefore);
}

void EntityTimedAbilityEffect::Tick(float deltaTime) {
  EntityEffect::Tick(deltaTime);
  time_ += deltaTime;
  if (!stopped_) TakeNextTimingIfDue();
  if (activeTiming_) ProcessActiveTiming();
}

bool EntityTimedAbilityEffect::NeedsTick() const {
  return !stopped_ || activeTiming_ || EntityEffect::NeedsTick();
}

void EntityTimedAbilityEffect::OnRemoved() {
  if (World().Setup().IsPeaceful()) return;  // or a mine at home would go off with a new power core
  if (!activeTiming_) {
    CastAllAsBearer(Record().fallbackAbility());  // also after a timing has fired
  } else if (!stopped_) {
    TriggerTiming("TriggerTiming due to death. time = ");
  }
}

void EntityTimedAbilityEffect::TakeNextTimingIfDue() {
  if (timings_.empty()) {
    // Only says that nothing more will come due. The last timing may still be active, and it goes
    // on being checked.
    stopped_ = true;
  } else if (time_ >= timings_.front()->minTime) {
    // Replaces an active timing that has not fired yet; that one gets no further chance.
    activeTiming_ = timings_.front();
    timings_.erase(timings_.begin());
    World().Trace(*this, "ActiveTiming time =", Round(activeTiming_->minTime, 2));
  }
}

void EntityTimedAbilityEffect::ProcessActiveTiming() {
  if (activeTiming_->targetableCount == 0 || activeTiming_->targetableFlags.empty()) {
    TriggerTiming("TriggerTiming due to no pref, minTime=");
    Remove();
  } else if (EnoughEnemiesNear(*activeTiming_)) {
    TriggerTiming("TriggerTiming due to going above pref count, minTime=");
    Remove();
  }
}

bool EntityTimedAbilityEffect::EnoughEnemiesNear(const Timing& timing) const {
  const SearchRange range{
      .max = timing.targetableRange, .usePhysicalRadius = true, .except = &Owner()};
  uint32_t count = 0;
  Tiles().ForEachEntityInRange(CenterPosition(), range, [&](TileEntity& other, float) {
    if (other.HasAnyTag(timing.targetableFlags)) ++count;
    // Ends the walk as soon as the count is reached.
    return count < timing.targetableCount;
  });
  return count >= timing.targetableCount;
}

void EntityTimedAbilityEffect::TriggerTiming(std::string_view reason) {
  World().Trace(*this, reason, Round(activeTiming_->minTime, 2));
  CastAllAsBearer(activeTiming_->abilities());
  activeTiming_ = nullptr;
  stopped_ = true;
}

}  // namespace vorn
