/*
 * Lights a place according to what stands on it. Setup compares the new troop with the remembered
 * one, and only a change replays the added effect, while a level-up is triggered by the caller.
 * OnCreated turns all four objects off, so the place shows neither state until the first Setup.
 */
#include "screens/shared/showcase/troop_selector_vfx_switcher.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {
namespace {

// Effects play on activation, so one that is already on must go off first to start again.
void Replay(SceneObject* effect) {
  SceneObjectUtils::SetActiveIfExists(effect, false);
  SceneObjectUtils::SetActiveIfExists(effect, true);
}

}  // namespace

void TroopSelectorVfxSwitcher::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("empty", empty_);
  settings.Add("troopPresent", troopPresent_);
  settings.Add("troopAddedEffect", troopAddedEffect_);
  settings.Add("troopLevelUpEffect", troopLevelUpEffect_);
  settings.Add("factionSpecificComponents", factionSpecificComponents_);
}

void TroopSelectorVfxSwitcher::OnCreated() {
  for (SceneObject* effect :
       {empty_.Get(), troopPresent_.Get(), troopAddedEffect_.Get(), troopLevelUpEffect_.Get()}) {
    SceneObjectUtils::SetActiveIfExists(effect, false);
  }
}

// A stage that comes back from under another one celebrates nothing again.
void TroopSelectorVfxSwitcher::OnDisabled() {
  SceneObjectUtils::SetActiveIfExists(troopAddedEffect_, false);
  SceneObjectUtils::SetActiveIfExists(troopLevelUpEffect_, false);
}

void TroopSelectorVfxSwitcher::Setup(const config::TroopTemplate* troop, bool locked) {
  // The troop is stored and compared in one step, by pointer. As the field starts null, a first
  // Setup with null counts as no change.
  if (std::exchange(currentTroop_, troop) == troop) {
    SceneObjectUtils::SetActiveIfExists(troopAddedEffect_, false);
  } else {
    Replay(troopAddedEffect_);
  }
  // Exactly one of the two is on: a locked place without a troop shows troopPresent_, not empty_.
  SceneObjectUtils::SetActiveIfExists(troopPresent_, locked || troop);
  SceneObjectUtils::SetActiveIfExists(empty_, !locked && !troop);
}

void TroopSelectorVfxSwitcher::SetFaction(const config::FactionConfig* faction) {
  for (FactionSpecificComponent* component : factionSpecificComponents_) {
    if (component) component->SetForFaction(ResolveFaction(faction));
  }
}

void TroopSelectorVfxSwitcher::TriggerLevelUpEffect() {
  Replay(troopLevelUpEffect_);
}

REGISTER_COMPONENT(TroopSelectorVfxSwitcher);

}  // namespace vorn
