/*
 * Computes the figures of the collection, each as a current value, often with the total that can
 * be reached. The rules decide which troops count, the template's rows say what each star level or
 * category is worth, and the user's army supplies what he owns. Points flow upwards: troops and
 * combiners make up those of the faction, and these, the rival's and the power cores' make up the
 * total. Nothing is cached, so every call counts again.
 */
#include "model/collections/collection_points.h"

#include <algorithm>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/text/fill_places.h"
#include "foundation/text/lang.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

template <class List>
int32_t Size(const List& list) {
  return static_cast<int32_t>(list.size());
}

int32_t CountStars(const CollectionRules::Lines& lines, int32_t stars) {
  return static_cast<int32_t>(std::count_if(
      lines.begin(), lines.end(), [stars](const auto* line) { return line->troopStars == stars; }));
}

std::string StarsText(int32_t stars) {
  return FillPlaces(Lang::Tran("collections-details-stars", "{0} Stars"), {std::to_string(stars)});
}

std::string NameOf(const config::FactionConfig* faction) {
  return faction ? Lang::Tran(faction->name, faction->name) : std::string();
}

}  // namespace

CollectionStat CollectionPoints::TotalPoints() const {
  // Combiner points are already within those of the user's faction and must not be added again.
  const int32_t points = FactionPoints().current + AltFactionPoints().current + PowerCorePoints();
  return {"collectiondialog-totalpoints", points};
}

CollectionStat CollectionPoints::FactionPoints() const {
  return {"collectiondialog-factionpoints", TroopPoints(rules_.Faction()) + CombinerPoints()};
}

CollectionStat CollectionPoints::AltFactionPoints() const {
  return {"collectiondialog-altfactionpoints", TroopPoints(rules_.RivalFaction())};
}

// ---- Troops ----

int32_t CollectionPoints::TroopPoints(const config::FactionConfig* faction) const {
  // The same row of the template holds two prices, one for the user's own faction and one for any
  // other.
  const bool isOwn = SameRecord(faction, rules_.Faction());
  // Points for troop groups come on top of those for the single lines added below.
  int32_t points = troopGroups_.GetPoints(faction);
  for (const auto* line : rules_.GetTroopsUnlockedUpgradePath(faction)) {
    const auto* row = Find(rules_.Template().troopUpgradePathStars, [line](const auto& known) {
      return known.troopUpgradePathStars == line->troopStars;
    });
    // A line whose number of stars has no row adds nothing. With a row of 5 own and 2 other
    // points, three unlocked lines with those stars add 15 for the user's faction, or 6 for the
    // rival.
    if (row) points += isOwn ? row->factionPoints : row->altFactionPoints;
  }
  return points;
}

CollectionStat CollectionPoints::AllBotsStat() const {
  // Before the user has a faction both lists of lines are empty, so the total is 0.
  return {"collectiondialog-totalzarnites", Size(rules_.GetTroopsUnlockedAcrossAllFactions()),
          Size(rules_.GetUpgradePaths(rules_.Faction())) +
              Size(rules_.GetUpgradePaths(rules_.RivalFaction()))};
}

CollectionStat CollectionPoints::BotsStat(const config::FactionConfig* faction) const {
  return {NameOf(faction), Size(rules_.GetTroopsUnlocked(faction)),
          Size(rules_.GetUpgradePaths(faction))};
}

std::vector<CollectionStat> CollectionPoints::TroopStars() const {
  const CollectionRules::Lines lines = rules_.GetUpgradePaths(rules_.Faction());
  const CollectionRules::Lines owned = rules_.GetTroopsUnlockedUpgradePath(rules_.Faction());
  // The map puts the star numbers in ascending order, which is the order of the result. Lines with
  // 1, 1 and 2 stars, of which one with 1 star is owned, give 1 of 2 and then 0 of 1.
  std::map<int32_t, int32_t> totals;
  for (const config::TroopUpgradePath* line : lines) ++totals[line->troopStars];
  std::vector<CollectionStat> stats;
  for (const auto& [stars, total] : totals) {
    stats.push_back({StarsText(stars), CountStars(owned, stars), total, stars});
  }
  return stats;
}

// ---- Combiners ----

// How many combiners have reached each of the levels that count. One counts for its own level and,
// going down, as far as there is no gap.
std::map<int32_t, int32_t> CollectionPoints::CountCombinersByStars() const {
  std::map<int32_t, int32_t> counts;
  // Every level of the template starts at 0, so that callers can use at() for any row even when no
  // combiner has reached it.
  for (const auto& row : rules_.Template().combinerLevelStars) counts[row.combinerLevelStars] = 0;
  for (const Combiner* combiner : user_.Combiners().GetUnlockedCombiners()) {
    int32_t stars = combiner->GetStarRating();
    // With rows for 1, 2, 3 and 5, a combiner with 3 stars counts for 3, 2 and 1, but one with 5
    // counts for 5 alone, as the missing 4 ends the walk. A rating without a row counts for
    // nothing.
    for (auto count = counts.find(stars); count != counts.end(); count = counts.find(--stars)) {
      ++count->second;
    }
  }
  return counts;
}

int32_t CollectionPoints::CombinerPoints() const {
  const std::map<int32_t, int32_t> counts = CountCombinersByStars();
  int32_t points = 0;
  for (const auto& row : rules_.Template().combinerLevelStars) {
    // Since a combiner counts for the lower levels too, points add up: with 10 for one star and 20
    // for two, a combiner with two stars is worth 30.
    points += row.points * counts.at(row.combinerLevelStars);
  }
  return points;
}

// One for each star level of each combiner of the user's faction.
std::vector<int32_t> CollectionPoints::CombinerStarsToReach() const {
  std::vector<int32_t> levels;
  for (const config::CombinerIdentity& identity : user_.Context().Data().combinerIdentities) {
    // Identities without a faction belong to nobody's collection and are left out.
    if (!identity.faction() || !SameRecord(identity.faction(), rules_.Faction())) continue;
    // Values repeat on purpose: two combiners with levels 1 to 3 give six entries, so the size is
    // the grand total and counting one value gives that level's total.
    for (const auto& level : identity.starLevels) levels.push_back(level.stars);
  }
  return levels;
}

CollectionStat CollectionPoints::CombinerStarsTotal() const {
  int32_t reached = 0;
  // This adds up levels, not combiners: one with three stars adds 3 when the template has rows for
  // 1 to 3.
  for (const auto& [stars, count] : CountCombinersByStars()) reached += count;
  return {"collectiondialog-combiners", reached, Size(CombinerStarsToReach())};
}

std::vector<CollectionStat> CollectionPoints::CombinerStars() const {
  const std::map<int32_t, int32_t> counts = CountCombinersByStars();
  const std::vector<int32_t> levels = CombinerStarsToReach();
  std::vector<CollectionStat> stats;
  for (const auto& row : rules_.Template().combinerLevelStars) {
    const int32_t stars = row.combinerLevelStars;
    stats.push_back({StarsText(stars), counts.at(stars),
                     static_cast<int32_t>(std::count(levels.begin(), levels.end(), stars)), stars});
  }
  return stats;
}

// ---- Power cores ----

int32_t CollectionPoints::CountPowerCores(const config::CollectionsPowerCoreCategory& row) const {
  const config::PowerCoreCategoryTypesTemplate* type = row.powerCoreCategoryTypes();
  // A row whose category can't be resolved counts as holding no cores, and so gives no points.
  return type ? Size(user_.PowerCores().GetPowerCoresOfType(*type)) : 0;
}

int32_t CollectionPoints::PowerCorePoints() const {
  int32_t points = 0;
  for (const auto& row : rules_.Template().powerCoreCategoryTypes) {
    points += row.points * CountPowerCores(row);
  }
  return points;
}

std::vector<CollectionStat> CollectionPoints::PowerCoreCategories() const {
  const auto& cores = user_.Context().Data().powerCores;
  std::vector<CollectionStat> stats;
  for (const auto& row : rules_.Template().powerCoreCategoryTypes) {
    const std::string& type = row.powerCoreCategoryTypes_id;
    // The total is matched by the id in the row, over all cores of the game, and doesn't depend on
    // what the user owns.
    const auto total = std::count_if(cores.begin(), cores.end(), [&type](const auto& core) {
      return core.powerCoreCategoryType_id == type;
    });
    stats.push_back(
        {Lang::Tran("powercore-" + type, type), CountPowerCores(row), static_cast<int32_t>(total)});
  }
  return stats;
}

}  // namespace vorn
