/*
 * Prints a one-page summary of the game config: a table of fighters for each faction, one of the
 * buildings, and last the ids of the bases. PrintOverview walks the config's lists in their own
 * order and hands each faction to PrintFaction, which picks out the lines that belong to it. A row
 * takes its figures from the line's list of levels, whose last entry stands for the highest, so a
 * line without levels gets no row. Rows gather in a Table and are printed together once it is
 * complete.
 */
#include "overview.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>
#include <vector>

#include "abilities.h"
#include "config/entities/entity_common.h"
#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "table.h"

namespace vorn {
namespace {

// Passes over null entries. An empty result means that there was nothing to name, which PurposeOf
// tests before it adds a part.
template <class Records>
std::string JoinIds(const Records& records) {
  std::vector<std::string> ids;
  for (const auto* record : records) {
    if (record) ids.push_back(record->id);
  }
  return fmt::format("{}", fmt::join(ids, ", "));
}

// Spans the hp of the first level to that of the last, so it relies on the levels being in
// ascending order.
template <class Level>
std::string HealthOf(const std::vector<const Level*>& levels) {
  if (levels.empty()) return "";
  return DescribeRange(static_cast<float>(levels.front()->hp),
                       static_cast<float>(levels.back()->hp));
}

std::string TechniqueNames(const std::vector<const config::TechniqueTemplate*>& techniques) {
  std::vector<std::string> names;
  for (const config::TechniqueTemplate* technique : techniques) {
    if (technique) names.push_back(Lang::Tran(technique->name));
  }
  return fmt::format("{}", fmt::join(names, ", "));
}

void PrintFaction(const config::FactionConfig& faction, const GameData& data) {
  fmt::print("\n{}: {}\n", Lang::Tran(faction.name), Lang::Tran(faction.description));
  Table table({"TROOP", "CLASS", "STARS", "LEVELS", "HEALTH", "ABILITIES", "TECHNIQUE"});
  for (const config::TroopUpgradePath& line : data.troopUpgradePaths) {
    const config::TroopIdentityTemplate* identity = line.troopIdentity();
    const auto& levels = data.TroopLevels(line.id);
    // The order of the tests matters: the identity must not be null before its faction is read,
    // and `levels.back()` below needs at least one level. Factions are compared by address, so
    // `faction` has to be the record inside `data` and not a copy.
    if (!identity || identity->faction() != &faction || levels.empty()) continue;
    // The string constructor takes an unsigned count, so a negative number of stars would ask for
    // a huge string; clamped to 0 it gives an empty cell, while 3 gives ***.
    table.Add({line.id, identity->troopClass_id, std::string(std::max(line.troopStars, 0), '*'),
               std::to_string(levels.back()->level), HealthOf(levels),
               JoinIds(GetAbilities(levels.back())), TechniqueNames(line.techniques())});
  }
  for (const config::CombinerIdentity& combiner : data.combinerIdentities) {
    const auto& levels = data.CombinerLevels(combiner.id);
    // Stars and techniques come from the last star level, so a combiner without star levels is
    // left out as well.
    if (combiner.faction() != &faction || levels.empty() || combiner.starLevels.empty()) continue;
    const config::CombinerStarLevelTemplate& best = combiner.starLevels.back();
    table.Add({combiner.id, "combiner", std::string(std::max(best.stars, 0), '*'),
               std::to_string(levels.back()->level), HealthOf(levels),
               JoinIds(GetAbilities(levels.back())), TechniqueNames(best.techniques())});
  }
  table.Print();
}

// What a building is there for, at its highest level; where there are no figures to it, in words.
std::string PurposeOf(const config::BuildingTemplate& building) {
  std::vector<std::string> parts;
  // The text is built before the call whatever the condition says, so `Name` below also runs for a
  // building that makes or keeps nothing.
  const auto add = [&](bool condition, const std::string& text) {
    if (condition) parts.push_back(text);
  };
  const std::string abilities = JoinIds(GetAbilities(&building));
  const std::string effects = JoinIds(GetPassiveEffects(&building));
  add(!abilities.empty(), abilities);
  add(!effects.empty(), effects);
  add(building.productionResourcePerSec > 0,
      fmt::format("makes {}", Name(building.productionResource)));
  add(building.resourceStorageAmount > 0, fmt::format("keeps {} {}", building.resourceStorageAmount,
                                                      Name(building.resourceStorageType)));
  add(building.maxMana > 0, fmt::format("{} more mana", building.maxMana));
  add(building.providesBuilder > 0, "houses a builder");
  add(!building.providesShuttles_id.empty(), "houses a shuttle");
  if (parts.empty()) return Lang::TranDesc(GetName(&building));
  return fmt::format("{}", fmt::join(parts, ", "));
}

}  // namespace

void PrintOverview(const GameData& data) {
  // Counts the config's lists as they are, so the figures can exceed the rows below, where lines
  // without levels are missing.
  fmt::print("Ostvale {}: {} factions, {} troop lines, {} building lines, {} bases\n", data.version,
             data.factionConfigs.size(), data.troopUpgradePaths.size(),
             data.buildingUpgradePaths.size(), data.campaignLevels.size());
  for (const config::FactionConfig& faction : data.factionConfigs) {
    PrintFaction(faction, data);
  }

  fmt::print("\nBuildings\n");
  Table buildings({"BUILDING", "NAME", "LEVELS", "HEALTH", "WHAT IT DOES"});
  for (const config::BuildingUpgradePath& line : data.buildingUpgradePaths) {
    const auto& levels = data.BuildingLevels(line.id);
    if (levels.empty()) continue;
    buildings.Add({line.id, Lang::Tran(line.name), std::to_string(levels.back()->level),
                   HealthOf(levels), PurposeOf(*levels.back())});
  }
  buildings.Print();

  std::vector<std::string> bases;
  for (const config::CampaignLevel& level : data.campaignLevels) bases.push_back(level.id);
  fmt::print(
      "\nMore about one of them: --troop ID or --building ID.\n"
      "A map of a base: --base ID, with {}.\n",
      fmt::join(bases, ", "));
}

}  // namespace vorn
