/*
 * Filters the game's troop lines and the user's troops down to those that count for the
 * collection. Every list passes through the one test in Counts, so what is owned and what can be
 * owned are measured by the same rule. The faction is read from the user on each call, and a
 * change of it changes which rules apply to a troop.
 */
#include "model/collections/collection_rules.h"

#include <algorithm>
#include <iterator>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

template <class List, class Matches>
List Filter(const List& list, Matches matches) {
  List result;
  std::copy_if(list.begin(), list.end(), std::back_inserter(result), matches);
  return result;
}

}  // namespace

const config::CollectionsTemplate& CollectionRules::Template() const {
  // The static default lets the function return a reference even when the game data has none;
  // otherwise the first entry is used.
  static const config::CollectionsTemplate kNone;
  const auto& collections = user_.Context().Data().collections;
  return collections.empty() ? kNone : collections.front();
}

const config::FactionConfig* CollectionRules::Faction() const {
  return user_.Faction().Faction();
}

const config::FactionConfig* CollectionRules::RivalFaction() const {
  return Faction() ? Faction()->rivalFaction() : nullptr;
}

bool CollectionRules::Counts(const config::TroopUpgradePath* line) const {
  // A hidden line counts only if it is marked to be collected all the same. Null is refused here,
  // so callers can pass on a troop's line unchecked.
  if (!line || (line->hidden && !line->collectionIfHidden)) return false;
  const config::FactionConfig* faction =
      line->troopIdentity() ? line->troopIdentity()->faction() : nullptr;
  // A line of unknown faction, or any line while the user has none, falls under the rules for the
  // other faction.
  const bool isOwn = faction && SameRecord(faction, Faction());
  const auto& rules = isOwn ? Template().factionRules : Template().altFactionRules;
  // Without rules nothing is left out. If the rules hide 1 star, every line with 1 star drops out,
  // while an id in the other list removes just that line.
  return !rules || (!Contains(rules->troopStarHide, line->troopStars) &&
                    !Contains(rules->botsToRemove_id, line->id));
}

CollectionRules::Lines CollectionRules::GetUpgradePaths(
    const config::FactionConfig* faction) const {
  Lines lines;
  if (!faction) return lines;
  // The loop takes references because the result points into the game data; a copy here would
  // leave dangling pointers. The pointers hold only as long as that data stays in place.
  for (const config::TroopUpgradePath& line : user_.Context().Data().troopUpgradePaths) {
    const bool isOfFaction =
        line.troopIdentity() && SameRecord(line.troopIdentity()->faction(), faction);
    if (isOfFaction && Counts(&line)) lines.push_back(&line);
  }
  return lines;
}

CollectionRules::Lines CollectionRules::GetTroopsUnlockedUpgradePath(
    const config::FactionConfig* faction) const {
  if (!faction) return {};
  // The filter keeps the order in which the user's troops are listed.
  return Filter(user_.Troops().GetTroopsUnlockedUpgradePath(faction->id),
                [this](const auto* line) { return Counts(line); });
}

TroopList CollectionRules::GetTroopsUnlocked(const config::FactionConfig* faction) const {
  if (!faction) return {};
  // A troop without a line is dropped, since Counts answers false for null.
  return Filter(user_.Troops().GetTroopsUnlocked(faction->id),
                [this](const auto* troop) { return Counts(troop->troopUpgradePath()); });
}

TroopList CollectionRules::GetTroopsUnlockedAcrossAllFactions() const {
  // Each troop is judged by its own faction, so one list can mix lines under both sets of rules.
  return Filter(user_.Troops().GetTroopsUnlockedAcrossAllFactions(),
                [this](const auto* troop) { return Counts(troop->troopUpgradePath()); });
}

TroopList CollectionRules::GetTroopsUnavailable() const {
  return Filter(user_.Troops().GetTroopsUnavailable(),
                [this](const auto* troop) { return Counts(troop->troopUpgradePath()); });
}

}  // namespace vorn
