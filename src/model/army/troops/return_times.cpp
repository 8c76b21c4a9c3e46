/*
 * Works out how long troops must still rest, from the next usable time that the player's troops
 * report and the current time of the context. The other functions build on that one remaining
 * span: whether a troop can be used, when its rest ends, what the player is told and when the last
 * troop is ready. Switching the feature off therefore takes effect in a single place.
 */
#include "model/army/troops/return_times.h"

#include <algorithm>

#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"

namespace vorn {

bool IsReturnTimeEnabled(const GameData& data) {
  return data.featureFlags && data.featureFlags->troopReturnTimes;
}

TimeSpan TimeRemainingForTroop(const PlayerTroops& troops,
                               const config::TroopUpgradePath* upgradePath) {
  const ModelContext& context = troops.Context();
  // Zero counts as rested in CanTroopBeUsed and makes EndTimeForTroop give the current time.
  if (!IsReturnTimeEnabled(context.Data())) return TimeSpan(0);
  return UnixMsToDateTime(troops.GetTroopNextUsableTime(upgradePath)) - context.Now();
}

bool CanTroopBeUsed(const PlayerTroops& troops, const config::TroopUpgradePath* upgradePath) {
  return TimeRemainingForTroop(troops, upgradePath) <= TimeSpan(0);
}

DateTime EndTimeForTroop(const PlayerTroops& troops, const config::TroopTemplate& troop) {
  // For a troop whose rest is over the span is negative, so this time lies in the past.
  return troops.Context().Now() + TimeRemainingForTroop(troops, troop.troopUpgradePath());
}

std::string GetTroopUnavailableReasonString(const PlayerTroops& troops,
                                            const config::TroopUpgradePath* upgradePath) {
  const auto* identity = upgradePath ? upgradePath->troopIdentity() : nullptr;
  if (!identity) return {};
  const std::string name = Lang::Tran(identity->name);
  // Rounded up: who is still resting doesn't need "0 s".
  const auto left =
      std::chrono::ceil<std::chrono::seconds>(TimeRemainingForTroop(troops, upgradePath));
  const std::string time = CreateFriendlyTimeSpanString(left, "");
  return Lang::Tran("specific_troop_return_time_not_met", {{"troop", name}, {"time", time}},
                    "[troop] needs to rest for [time]");
}

DateTime GetTimeWhenAllTroopsAreAvailable(const PlayerTroops& troops) {
  DateTime latest = troops.Context().Now();
  // The list has to ignore return times, or it would lack the very troops that are waited for.
  // Starting from now keeps ends in the past from counting: ends 5 minutes ago and in 3 minutes
  // give the latter.
  for (const auto* troop : troops.GetTroopsAvailableForBattleIgnoringReturnTime()) {
    latest = std::max(latest, EndTimeForTroop(troops, *troop));
  }
  return latest;
}

}  // namespace vorn
