/*
 * Switches three lists of objects by faction. The faction comes from SetForFaction or, if nobody
 * has called that by the first frame, from DecideFaction. It is kept in faction_, from which
 * ShowFaction draws on each enabling and each change.
 */
#include "ui/symbols/faction_specific_component.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "model/army/squads/player_squads.h"
#include "model/profile/player_faction.h"
#include "session/session.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"

namespace vorn {

void FactionSpecificComponent::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("lumarch", lumarch_);
  settings.Add("vorthane", vorthane_);
  settings.Add("neutral", neutral_);
  settings.Add("decideFaction", decider_);
}

void FactionSpecificComponent::SetForFaction(Factions faction) {
  // An empty faction_ differs from every faction, so the first one given is always applied,
  // Neutral too.
  if (std::exchange(faction_, faction) != faction) ShowFaction();
}

void FactionSpecificComponent::OnFirstFrame() {
  if (!faction_ && Session::HasProfile()) SetForFaction(ResolveFaction(DecideFaction()));
}

const config::FactionConfig* FactionSpecificComponent::DecideFaction() const {
  if (decider_ == FactionDecider::kCanvasWorld && PrimaryWorld()) {
    // A world without a defender gives null here; the user's faction is not taken instead.
    const EntityOwner* defender = PrimaryWorld()->DefensiveOwner();
    return defender ? defender->Faction() : nullptr;
  }
  if (decider_ == FactionDecider::kShuttle) {
    const TroopShuttle* squad = User().Squads().GetActiveShuttle();
    if (squad && squad->FactionConfig()) return squad->FactionConfig();
  }
  return User().Faction().Faction();
}

void FactionSpecificComponent::ShowFaction() {
  // Until a faction is known the neutral objects show.
  const Factions faction = faction_.value_or(Factions::Neutral);
  SceneObjectUtils::SetAllActive(faction == Factions::Neutral, neutral_);
  SceneObjectUtils::SetAllActive(faction == Factions::Lumarch, lumarch_);
  SceneObjectUtils::SetAllActive(faction == Factions::Vorthane, vorthane_);
}

void SetUpFactionVisuals(const SceneObject& root, const config::FactionConfig* faction) {
  for (auto* visuals : root.GetAllInChildren<FactionSpecificComponent>(Inactive::kInclude)) {
    // On those that have not had their first frame, this also keeps them from deciding for
    // themselves.
    visuals->SetForFaction(ResolveFaction(faction));
  }
}

REGISTER_COMPONENT(FactionSpecificComponent);

}  // namespace vorn
