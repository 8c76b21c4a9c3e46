/*
 * Matches troop lines to groups and derives points, totals and troop lists from the matches. The
 * collection rules supply the lines and troops; IsInGroup is the shared test and CountInGroup does
 * the counting on top of it. Totals come from the lines that a faction has, progress from what the
 * user has unlocked.
 */
#include "model/collections/collections_troop_groups.h"

#include <algorithm>
#include <tuple>

#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

// False as soon as the group, the line or its identity is null, so a null group leads to counts of
// 0 and empty lists.
bool IsInGroup(const config::TroopUpgradePath* line, const config::TroopGroup* group) {
  return group && line && line->troopIdentity() &&
         SameRecord(line->troopIdentity()->troopGroup(), group);
}

int32_t CountInGroup(const CollectionRules::Lines& lines, const config::TroopGroup* group) {
  return static_cast<int32_t>(std::count_if(
      lines.begin(), lines.end(), [group](const auto* line) { return IsInGroup(line, group); }));
}

std::string NameOf(const config::TroopGroup* group) {
  return group ? group->name : std::string();
}

}  // namespace

int32_t CollectionsTroopGroups::GetPoints(const config::FactionConfig* faction) const {
  const bool isOwn = SameRecord(faction, rules_.Faction());
  int32_t points = 0;
  for (const auto* line : rules_.GetTroopsUnlockedUpgradePath(faction)) {
    // Each unlocked line is paid by the first row that matches its group, so a second row for that
    // group adds nothing. With factionPoints 10 and altFactionPoints 5, three matching lines give
    // 30 for the user's own faction and 15 for another.
    const auto* row = Find(rules_.Template().troopGroup, [line](const auto& known) {
      return IsInGroup(line, known.troopGroup());
    });
    if (row) points += isOwn ? row->factionPoints : row->altFactionPoints;
  }
  return points;
}

CollectionStat CollectionsTroopGroups::GetStat(const config::CollectionsTroopGroup& row) const {
  const config::TroopGroup* group = row.troopGroup();
  return {NameOf(group), static_cast<int32_t>(TroopsOwnedInGroup(group).size()),
          TotalTroopsInGroup(group, nullptr)};
}

std::vector<CollectionStat> CollectionsTroopGroups::GetStats(
    const config::FactionConfig* faction) const {
  if (!faction) return {};
  const CollectionRules::Lines owned = rules_.GetTroopsUnlockedUpgradePath(faction);
  std::vector<CollectionStat> stats;
  for (const config::CollectionsTroopGroup& row : rules_.Template().troopGroup) {
    const config::TroopGroup* group = row.troopGroup();
    const int32_t total = TotalTroopsInGroup(group, faction);
    // A group in which the faction has no lines is left out, so no figure here has a max of 0.
    if (total > 0) stats.push_back({NameOf(group), CountInGroup(owned, group), total});
  }
  // Orders by the higher current, then by the smaller max: 5/10, 3/3 and 5/8 become 5/8, 5/10 and
  // 3/3. Full ties keep the order of the config rows.
  std::stable_sort(stats.begin(), stats.end(), [](const auto& a, const auto& b) {
    return std::tie(b.current, a.max) < std::tie(a.current, b.max);
  });
  return stats;
}

int32_t CollectionsTroopGroups::TotalTroopsInGroup(const config::TroopGroup* group,
                                                   const config::FactionConfig* faction) const {
  if (faction) return CountInGroup(rules_.GetUpgradePaths(faction), group);
  return CountInGroup(rules_.GetUpgradePaths(rules_.Faction()), group) +
         CountInGroup(rules_.GetUpgradePaths(rules_.RivalFaction()), group);
}

Factions CollectionsTroopGroups::GetFactionFromTroopGroup(
    const config::CollectionsTroopGroup& row) const {
  const auto count = [this, &row](const config::FactionConfig* faction) {
    return CountInGroup(rules_.GetUpgradePaths(faction), row.troopGroup());
  };
  // The search starts from the user's own faction and moves on just for a strictly larger count,
  // so 4 against 4 keeps the own one and 4 against 5 does not.
  Factions best = ResolveFaction(rules_.Faction());
  int32_t most = count(rules_.Faction());
  for (const Factions faction : {Factions::Lumarch, Factions::Vorthane}) {
    const int32_t troops = count(GetFactionConfig(user_.Context().Data(), faction));
    if (troops <= most) continue;
    best = faction;
    most = troops;
  }
  return best;
}

TroopList CollectionsTroopGroups::TroopsOwnedInGroup(const config::TroopGroup* group) const {
  TroopList troops = rules_.GetTroopsUnlockedAcrossAllFactions();
  std::erase_if(
      troops, [group](const auto* troop) { return !IsInGroup(troop->troopUpgradePath(), group); });
  return troops;
}

TroopList CollectionsTroopGroups::TroopsUnownedInGroup(const config::TroopGroup* group) const {
  TroopList troops;
  for (const config::TroopTemplate* troop : rules_.GetTroopsUnavailable()) {
    // Several levels of a troop with the same stars collapse into the first one met; the same
    // identity with other stars keeps an entry of its own.
    const auto isSame = [troop](const config::TroopTemplate* taken) {
      return GetTroopIdentity(taken) == GetTroopIdentity(troop) &&
             GetStarRating(taken) == GetStarRating(troop);
    };
    if (IsInGroup(troop->troopUpgradePath(), group) && !Find(troops, isSame)) {
      troops.push_back(troop);
    }
  }
  return troops;
}

}  // namespace vorn
