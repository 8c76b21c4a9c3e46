/*
 * Each change replaces the last one: it restarts the timer, tells the listeners, pauses or
 * releases the entity and swaps the effects. Ticks run only while the timer is above 0 and serve
 * to end the pause. The times come from the kind of change and from whether the world is peaceful.
 * As no form is stored, callers must name both the old and the new one.
 */
#include "sim/movement/units/entity_form_change.h"

#include "config/entities/forms.h"
#include "config/entities/troops.h"
#include "records/config/entity.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/combat/effects/entity_effects.h"

namespace vorn {
namespace {

// [s]
struct ChangeTimes {
  float animation;
  float pause;
};

// Only the change into the vehicle is cut to almost nothing for an entrance. The change back at
// its end takes its times from the cases below.
ChangeTimes TimesOf(const FormChange& change, const TileEntity& entity) {
  // A troop that drives in is a vehicle from its first moment.
  if (change.forEntrance && IsAltForm(change.toForm)) return {0.001f, 0};

  const auto* identity = GetTroopIdentity(entity.TemplateAsTroop());
  if (identity && entity.World().Setup().IsPeaceful()) {
    const float time = GetHeroTransformTime(identity, change.fromForm, change.toForm);
    return {time, time};
  }
  // In battle the animation and the pause have separate times, so the entity may be released
  // before or after the animation ends.
  return {GetChangeToTime(change.changeTemplate, change.fromForm, change.toForm),
          GetChangeToPauseTime(change.changeTemplate, change.fromForm, change.toForm)};
}

}  // namespace

const config::FormChangeTemplate* GetBattleFormChange(const TileEntity& entity) {
  const auto* level = entity.TemplateAsCombiner();
  return level && level->combiner() ? level->combiner()->battleFormChange() : nullptr;
}

bool EntityFormChange::CanChangeForm() const {
  return HasChangeForm(Entity().TemplateAsTroop()) || GetBattleFormChange(Entity());
}

void EntityFormChange::ChangeForm(const config::FormChangeTemplate* changeTemplate,
                                  config::TransformedFormType fromForm,
                                  config::TransformedFormType toForm, bool forTechnique,
                                  bool forEntrance) {
  if (!CanChangeForm()) return;
  const FormChange change{changeTemplate, fromForm, toForm, forTechnique, forEntrance};
  const ChangeTimes times = TimesOf(change, Entity());
  // Overwrites what is left instead of adding to it: with 0.5 s still to go, a change with a pause
  // of 1 s holds the entity for 1 s from now.
  formChangeTimer_ = times.pause;
  if (!removed_) changedForm.Raise(change, times.animation);
  UpdatePause();
  ReplaceEffects(change);
}

void EntityFormChange::Tick(float deltaTime) {
  formChangeTimer_ -= deltaTime;
  if (!ChangingForm()) UpdatePause();
}

// A change that takes no time also ends the pause of the one that it replaces.
void EntityFormChange::UpdatePause() {
  // Ticking and pause follow the same condition, so a paused entity has a running timer that will
  // release it.
  SetTicking(ChangingForm());
  if (ChangingForm()) {
    Entity().PauseForComponent(*this);
  } else {
    Entity().UnpauseForComponent(*this);
  }
}

void EntityFormChange::ReplaceEffects(const FormChange& change) {
  // Old effects go first in either direction, so two changes to a vehicle in a row don't stack
  // them. A change to the main form stops after this removal.
  for (EntityEffect* effect : effects_) Effects().RemoveEffect(*effect);
  effects_.clear();
  if (!IsAltForm(change.toForm) || !change.changeTemplate) return;
  for (const config::EffectTemplate* effect : change.changeTemplate->effects()) {
    effects_.append(World().EffectsCaster().SelfCast(Entity(), effect));
  }
}

}  // namespace vorn
