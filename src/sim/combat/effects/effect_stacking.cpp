/*
 * Decides whether a cast meets a full stack and, if so, may give that stack more time instead of
 * letting a new effect in. TryRefreshStack picks one of two rules by a client feature; both count
 * the bearer's effects with the template's stackKey into a Stack and compare its height with the
 * template's limit. The group rule also hands the refreshed cast to the new producer, while the
 * single rule changes nothing but one effect's time.
 */
#include "sim/combat/effects/effect_stacking.h"

#include <algorithm>
#include <utility>

#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/effects/entity_effects.h"

namespace vorn {
namespace {

struct Stack {
  void Count(EntityEffect& effect) {
    ++height;
    // An effect without running time adds to the height but is no candidate for a refresh. Times
    // left of 0, 5 and 3 give height 3 and the effect with 3; on a tie the first in the list
    // stays.
    if (effect.TimeLeft() > 0 && (!endsSoonest || effect.TimeLeft() < endsSoonest->TimeLeft())) {
      endsSoonest = &effect;
    }
  }

  int32_t height = 0;
  EntityEffect* endsSoonest = nullptr;  // null when none is running out
};

float DrawTime(TileWorld& world, const config::EffectTemplate& effectTemplate) {
  return world.Random("EntityEffects::TryRefresh").GetValue(effectTemplate.effectTime);
}

void TraceFullStack(const EntityEffects& effects, const config::EffectTemplate& effectTemplate,
                    const Stack& stack, bool refreshed) {
  if (refreshed) {
    effects.World().Trace(effects, "Refreshed effect stack for", effectTemplate.stackKey,
                          "(stacks=", stack.height, ") due to", effectTemplate.id);
  } else {
    effects.World().Trace(effects, "Fully stacked for", effectTemplate.id, "(",
                          effectTemplate.stackKey, ") stacks =", stack.height);
  }
}

// ---- The current rule: what one cast made counts as one, and is refreshed as one ----

Stack CountGroups(const EntityEffects& effects, std::string_view stackKey) {
  Stack stack;
  SmallVector<int32_t, 16> counted;
  for (EntityEffect* effect : effects.List()) {
    // The first effect of a group stands for the whole group, also in its time left. Groups 7, 7
    // and 8 give height 2.
    if (effect->StackKey() != stackKey || Contains(counted, effect->StackGroup())) continue;
    counted.push_back(effect->StackGroup());
    stack.Count(*effect);
  }
  return stack;
}

void InformPreviousProducer(const TileEntity& producer) {
  const auto list = producer.Effects().List();
  for (size_t i = list.size(); i-- > 0;) list[i]->EffectHasBeenRefreshedFromElsewhere();
}

// From now on the group counts as cast by the new producer.
void RefreshGroup(const EntityEffect& member, float seconds, const CastData& newCast) {
  for (EntityEffect* effect : member.Effects().List()) {
    // An effect without a cast has group 0 by default, which is also the first number the factory
    // hands out, so the group alone would not tell them apart.
    if (effect->Cast() && effect->StackGroup() == member.StackGroup()) {
      // A refresh doesn't shorten: with 6 s drawn, a member with 5 s left gets 6 and one with 8
      // keeps 8.
      effect->SetTimeLeft(std::max(seconds, effect->TimeLeft()));
    }
  }

  CastData& sharedCast = *member.Cast();
  if (newCast.modifier) sharedCast.modifier = newCast.modifier;
  // This changes the cast object itself, so effects that the same cast made of other templates get
  // the new producer too.
  const TileEntity* previousProducer = std::exchange(sharedCast.producer, newCast.producer);
  if (previousProducer && previousProducer != newCast.producer &&
      member.World().IsFeatureEnabled(ClientFeatureType::EffectRefreshInformsPreviousProducer)) {
    InformPreviousProducer(*previousProducer);
  }
}

bool TryRefreshGroup(EntityEffects& effects, const config::EffectTemplate& effectTemplate,
                     const CastData& cast) {
  const Stack stack = CountGroups(effects, effectTemplate.stackKey);
  if (stack.height < effectTemplate.stacks) return false;
  // Full, but nothing is running out: the cast is used up without effect, and the producer stays.
  if (!stack.endsSoonest) return true;

  const bool timed = HasRange(effectTemplate.effectTime);
  if (timed) {
    float seconds = DrawTime(effects.World(), effectTemplate);
    if (cast.modifier) seconds *= cast.modifier->effectTimeMultiplier;
    RefreshGroup(*stack.endsSoonest, seconds, cast);
  }
  TraceFullStack(effects, effectTemplate, stack, timed);
  return true;
}

// ---- The older rule: each effect counts, and only one gets more time ----

bool TryRefreshSingleEffect(EntityEffects& effects, const config::EffectTemplate& effectTemplate) {
  Stack stack;
  for (EntityEffect* effect : effects.List()) {
    if (effect->StackKey() == effectTemplate.stackKey) stack.Count(*effect);
  }
  if (stack.height < effectTemplate.stacks) return false;

  // Drawn for each full stack, even when nothing is running out, so whether a random number is
  // used doesn't depend on the times left.
  const float seconds = DrawTime(effects.World(), effectTemplate);
  // With 3 s left, a draw of 5 sets 5, while a draw of 2 changes nothing; the stack is full in
  // both cases, so the cast adds no effect.
  const bool prolongs = stack.endsSoonest && seconds > stack.endsSoonest->TimeLeft();
  if (prolongs) stack.endsSoonest->SetTimeLeft(seconds);
  TraceFullStack(effects, effectTemplate, stack, prolongs);
  return true;
}

}  // namespace

bool TryRefreshStack(EntityEffects& effects, const config::EffectTemplate& effectTemplate,
                     const CastData& cast) {
  if (effectTemplate.stackKey.empty()) return false;
  return effects.World().IsFeatureEnabled(ClientFeatureType::UseNewEffectStackKeyHandling)
             ? TryRefreshGroup(effects, effectTemplate, cast)
             : TryRefreshSingleEffect(effects, effectTemplate);
}

}  // namespace vorn
