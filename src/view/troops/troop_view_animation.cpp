/*
 * Subscribes to an entity's abilities, effects, technique and animation events and passes them on
 * as animator parameters. Abilities and effects that are there at construction are shown at once,
 * and later ones come through the same methods by way of events. The form shown is asked for anew
 * with each write, because a write can change it.
 */
#include "view/troops/troop_view_animation.h"

#include <string>

#include "config/entities/troops.h"
#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/combat/entity_technique.h"
#include "view/troops/troop_view_component.h"

namespace vorn {

TroopViewAnimation::TroopViewAnimation(TroopViewComponent& view, TileEntity& entity)
    : view_(view), entity_(entity) {
  const auto listen = [this](auto& event, auto handler) {
    subscriptions_.push_back(event.Subscribe(handler));
  };
  if (entity.Technique() &&
      entity.World().IsFeatureEnabled(ClientFeatureType::TechniqueStartAnimationEnabled)) {
    listen(entity.Technique()->onStartTechnique, [this] { ShowTechniqueStart(); });
  }

  EntityAbilities& abilities = entity.Abilities();
  for (AbilityState* state : abilities.AbilityStates()) Watch(*state);
  for (AbilityState* state : abilities.DefensiveTroopAbilityStates()) Watch(*state);
  listen(abilities.abilityStateAdded, [this](AbilityState& state) { Watch(state); });
  listen(abilities.abilityStateRemoved, [this](AbilityState& state) {
    // The listeners go first, then the bools are written a last time; they turn false unless this
    // is still the active ability.
    onStates_.erase(&state);
    ShowState(state);
  });

  EntityEffects& effects = entity.Effects();
  // Counts down from the last effect: with three it visits 2, 1 and 0, and with none it stops
  // before the first.
  for (size_t i = effects.List().size(); i-- > 0;) ShowEffect(*effects.List()[i], true);
  listen(effects.effectAdded, [this](EntityEffect& effect) { ShowEffect(effect, true); });
  listen(effects.effectRemoved, [this](EntityEffect& effect) { ShowEffect(effect, false); });
  listen(entity.onAnimationEvent, [this](std::string_view name) { SetBoolOrTrigger(name, true); });
}

void TroopViewAnimation::Watch(AbilityState& watched) {
  // A state that is added again gets its listeners replaced, not doubled. The ShowState at the end
  // catches up with a cast that is already under way.
  std::vector<Subscription>& subscriptions = onStates_[&watched];
  subscriptions.clear();
  const auto listen = [&](auto& event, auto handler) {
    subscriptions.push_back(event.Subscribe(handler));
  };
  listen(watched.movementStarted,
         [this](AbilityState&, std::string_view animation) { SetBoolOrTrigger(animation, true); });
  listen(watched.stateChanged, [this](AbilityState& state) { ShowState(state); });
  listen(watched.castStarted, [this](AbilityState& state) { TriggerFor(state, "CastT"); });
  listen(watched.preCastFinish, [this](AbilityState& state) { TriggerFor(state, "PreCastEndT"); });
  listen(watched.postCastFinished,
         [this](AbilityState& state) { TriggerFor(state, "PostCastEndT"); });
  listen(watched.castCancelled, [this](AbilityState& state) { TriggerFor(state, "CancelT"); });
  ShowState(watched);
}

void TroopViewAnimation::ShowState(const AbilityState& state) {
  const std::string& prefix = state.Ability().animatorParameterPrefix;
  if (prefix.empty()) return;
  const bool isActive = entity_.Abilities().GetActiveState() == &state;
  const auto show = [&](const char* suffix, bool value) {
    // With the prefix Slam this writes SlamCast, SlamPrecast and so on. An ability that isn't the
    // active one has all four written false, whatever its own state says.
    view_.ActiveSubView()->SetAnimationBool(prefix + suffix, isActive && value);
  };
  show("Cast", state.Casting());
  show("Precast", state.IsPreCasting());
  show("Postcast", state.IsPostCasting());
  show("Waiting", state.IsTakingTurnsCasting());
}

void TroopViewAnimation::TriggerFor(const AbilityState& state, std::string_view suffix) {
  const std::string& prefix = state.Ability().animatorParameterPrefix;
  // Unlike the bools, triggers don't ask whether the ability is the active one. Slam and CastT
  // give SlamCastT.
  if (!prefix.empty()) view_.ActiveSubView()->SetAnimationTrigger(prefix + std::string(suffix));
}

void TroopViewAnimation::ShowEffect(const EntityEffect& effect, bool isOn) {
  if (const auto* record = effect.EffectTemplate()) {
    // When an effect ends, a bool goes back to false, but a trigger isn't fired a second time.
    SetBoolOrTrigger(record->targetAnimationParameter, isOn);
  }
}

void TroopViewAnimation::ShowTechniqueStart() {
  // Subscribed to only when the entity has a technique, so there is no test for null here.
  const config::TechniqueTemplate* technique = entity_.Technique()->GetTechniqueTemplate();
  if (technique && !technique->startAnimatorParameter.empty()) {
    view_.ActiveSubView()->SetAnimationTrigger(technique->startAnimatorParameter);
  }
}

void TroopViewAnimation::SetBoolOrTrigger(std::string_view name, bool value) {
  if (!name.empty()) view_.ActiveSubView()->SetAnimationBoolOrTrigger(name, value);
}

}  // namespace vorn
