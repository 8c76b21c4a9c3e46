#include "model/profile/faction_choice.h"

#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "records/config/game.h"

namespace vorn {
namespace {

void BeginWithFaction(UserProfile& user, const config::FactionConfig& faction) {
  user.Faction().SetFaction(&faction);
  user.Troops().SetNewTroops(faction.seededTroops(), /*ensureFaction=*/true, /*techniqueLevel=*/1);
}

}  // namespace

void SelectFaction(UserProfile& user, const config::FactionConfig& faction) {
  BeginWithFaction(user, faction);
  user.Context().events.factionSoundsWanted.Raise();
}

void ConfirmFaction(UserProfile& user, bool swap) {
  const config::FactionConfig* held = user.Faction().Faction();
  if (swap && held && held->rivalFaction()) BeginWithFaction(user, *held->rivalFaction());
  user.Info().SetSwitch("faction-confirmed", true, /*sendToServer=*/false);
}

}  // namespace vorn
