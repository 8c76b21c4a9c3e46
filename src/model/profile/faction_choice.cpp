/*
 * Puts the user into a faction with a fresh army. Choosing and swapping share one sequence: free
 * the power cores, set the faction, seed its troops, fill the active squad, and only then raise
 * `chosen`, so that its handlers find everything in place. Choosing also asks for the faction's
 * sounds, while confirming records a switch.
 */
#include "model/profile/faction_choice.h"

#include <algorithm>
#include <span>

#include "model/army/power_cores/player_power_cores.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "records/config/game.h"

namespace vorn {
namespace {

// His squad consisted of troops that he no longer has.
void FillSquad(PlayerSquads& squads, std::span<const config::TroopTemplate* const> troops) {
  if (!squads.GetActiveShuttle()) return;
  const auto slots = static_cast<size_t>(squads.GetSlotsAvailable());
  // The smaller count keeps `first` within the span: 3 slots and 5 troops save the first 3, 4
  // slots and 2 troops save both.
  squads.SaveSquadToIndex(squads.GetActiveSquadIndex(),
                          troops.first(std::min(slots, troops.size())));
  squads.UpdateBattleSetups();
}

void TakeCoresOffTroops(PlayerPowerCores& cores) {
  for (const auto& core : cores.TroopCores()) {
    if (core->IsEquippedToTroop()) cores.AssignCoreToTroop(core->Id(), "");
  }
}

void BeginWithFaction(UserProfile& user, const config::FactionConfig& faction) {
  // Comes before the troops are replaced, while the cores' old troops are still there.
  TakeCoresOffTroops(user.PowerCores());
  user.Faction().SetFaction(&faction);
  user.Troops().SetNewTroops(faction.seededTroops(), /*ensureFaction=*/true, /*techniqueLevel=*/1);
  FillSquad(user.Squads(), faction.seededTroops());
  user.Faction().chosen.Raise();
}

}  // namespace

void SelectFaction(UserProfile& user, const config::FactionConfig& faction) {
  BeginWithFaction(user, faction);
  user.Context().events.factionSoundsWanted.Raise();
}

void ConfirmFaction(UserProfile& user, bool swap) {
  const config::FactionConfig* held = user.Faction().Faction();
  // Without a faction or a rival the swap is passed over, but the switch below is set all the
  // same.
  if (swap && held && held->rivalFaction()) BeginWithFaction(user, *held->rivalFaction());
  user.Info().SetSwitch("faction-confirmed", true, /*sendToServer=*/false);
}

}  // namespace vorn
