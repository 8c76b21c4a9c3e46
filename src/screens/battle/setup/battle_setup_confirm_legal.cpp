/*
 * Decides whether a squad may go to battle, and answers with the text of the first obstacle or
 * with nothing if there is none. Too few troops come first, then troops that still rest, then
 * places left empty. The last check counts just the places the player could really fill, so a lack
 * of spare troops doesn't hold him back.
 */
#include "screens/battle/setup/battle_setup_confirm_legal.h"

#include <algorithm>
#include <set>

#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/features/game_features.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/game.h"

namespace vorn::BattleSetupConfirmLegal {
namespace {

using Troops = std::span<const config::TroopTemplate* const>;

// Collects a line for each resting troop before it answers, so the player reads all of them in one
// message.
std::optional<std::string> FindRestingTroops(const PlayerTroops& owned, Troops troops) {
  std::string lines;
  for (const config::TroopTemplate* troop : troops) {
    const config::TroopUpgradePath* line = troop->troopUpgradePath();
    // A troop without an upgrade path has no return time to look up and is passed over.
    if (!line || CanTroopBeUsed(owned, line)) continue;
    lines += "\n" + GetTroopUnavailableReasonString(owned, line);
  }
  if (lines.empty()) return {};
  return Lang::Tran("troops_return_time_not_met",
                    "You can not go to battle as some of your troops are still returning") +
         lines;
}

std::optional<std::string> FindEmptyPlaces(const UserProfile& user, const Squad& squad) {
  // With the feature off, empty places are no obstacle.
  if (!user.Context().IsFeatureEnabled(ClientFeatureType::ForceUserToFillShuttle)) return {};
  const int32_t space = AvailableSpace(user, squad);
  if (space == 0) return {};
  if (space == 1) {
    return Lang::Tran("troop-shuttle-not-filled-singular",
                      "You need to add another troop to the shuttle before you can launch");
  }
  return Lang::Tran(
      "troop-shuttle-not-filled-plural", {{"quantity", std::to_string(space)}},
      "You need to add another [quantity] more troops to the shuttle before you can launch");
}

}  // namespace

std::optional<std::string> FindObstacle(const UserProfile& user, const Squad& squad) {
  const int32_t minimum = user.Context().features.Battle_MinimumTroopsAllowed;
  // The text names the minimum, not how many are missing: with a minimum of 3 and 2 troops chosen
  // it says 3.
  if (std::ssize(squad.troops) < minimum) {
    const std::string faction = squad.faction ? Lang::Tran(squad.faction->name) : "";
    return Lang::Tran("troop-empty-shuttle",
                      {{"quantity", std::to_string(minimum)}, {"squadFaction", faction}});
  }
  if (auto resting = FindRestingTroops(user.Troops(), squad.troops)) return resting;
  return FindEmptyPlaces(user, squad);
}

// Only troops of the squad's own faction could join it, each identity once.
int32_t AvailableSpace(const UserProfile& user, const Squad& squad) {
  // Signed on purpose: 6 troops on 5 slots give -1, which the next line turns into 0, where
  // unsigned numbers would wrap round.
  const auto empty = squad.numSlots - static_cast<int32_t>(squad.troops.size());
  if (empty <= 0 || !squad.faction) return 0;
  const auto couldJoin = [&](const config::TroopTemplate* troop) {
    return user.Troops().IsAvailableForBattle(troop) &&
           CanTroopBeUsed(user.Troops(), troop->troopUpgradePath()) &&
           std::ranges::none_of(squad.troops, [&](const config::TroopTemplate* taken) {
             return SameRecord(GetTroopIdentity(taken), GetTroopIdentity(troop));
           });
  };
  // Holds identities instead of troops, so two unlocked troops of the same identity fill one
  // place.
  std::set<const config::TroopIdentityTemplate*> spare;
  for (const config::TroopTemplate* troop : user.Troops().GetTroopsUnlocked(squad.faction->id)) {
    if (couldJoin(troop)) spare.insert(GetTroopIdentity(troop));
  }
  // With 3 empty slots and 1 spare identity the answer is 1; with no spare one it is 0, and the
  // squad may go as it is.
  return std::min(empty, static_cast<int32_t>(spare.size()));
}

}  // namespace vorn::BattleSetupConfirmLegal
