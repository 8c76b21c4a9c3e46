/*
 * Prints what the game data says of one troop, building or base. Each of the three public
 * functions looks up an id, and either prints a page to standard output and returns true, or lists
 * the known ids on the error output and returns false. Troops and buildings are shown as whole
 * lines, with a row for each level and the abilities of the last one; a base is drawn as a map of
 * characters.
 */
#include "details.h"

#include <fmt/format.h>

#include <map>
#include <vector>

#include "abilities.h"
#include "config/entities/entity_common.h"
#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "table.h"

namespace vorn {
namespace {

// Always gives false, so that callers can return its result directly. It goes to stderr, which
// keeps the message out of redirected output.
template <class Records>
bool TellUnknown(std::string_view kind, const std::string& id, const Records& records) {
  std::vector<std::string> ids;
  for (const auto& record : records) ids.push_back(record.id);
  fmt::print(stderr, "There is no {} \"{}\". There are: {}\n", kind, id, fmt::join(ids, ", "));
  return false;
}

std::string DescribeCosts(const std::vector<config::Resource>& costs) {
  std::vector<std::string> parts;
  for (const config::Resource& cost : costs) {
    parts.push_back(fmt::format("{} {}", cost.amount, Name(cost.type)));
  }
  return fmt::format("{}", fmt::join(parts, ", "));
}

// Nothing for 0, so the table cell stays blank. Minutes are cut to whole ones, hours keep their
// fraction: 45 gives "45 s", 90 gives "1 min" and 5400 gives "1.5 h".
std::string DescribeSeconds(int64_t seconds) {
  if (seconds == 0) return "";
  if (seconds < 60) return fmt::format("{} s", seconds);
  if (seconds < 3600) return fmt::format("{} min", seconds / 60);
  return fmt::format("{:g} h", static_cast<double>(seconds) / 3600);
}

// An id that leads to no record is still shown, with a remark, so that broken data can be seen in
// the table. A level without a requirement gives an empty text.
std::string DescribeRequirement(const config::BuildingTemplate& level) {
  const bool isRecord = level.requirement() || level.requirement_id.empty();
  return level.requirement_id + (isRecord ? "" : ", which is no record");
}

void PrintAbilities(const config::EntityTemplate& entity) {
  // Returns before the heading, which would otherwise stand above nothing.
  if (GetAbilities(&entity).empty() && GetPassiveEffects(&entity).empty()) return;
  fmt::print("\nAbilities\n");
  for (const config::AbilityTemplate* ability : GetAbilities(&entity)) {
    if (ability) fmt::print("  {}: {}\n", ability->id, Describe(*ability));
  }
  for (const config::EffectTemplate* effect : GetPassiveEffects(&entity)) {
    if (effect) fmt::print("  {}: always\n", effect->id);
  }
}

void PrintTechniques(const config::TroopUpgradePath& line) {
  if (line.techniques().empty()) return;
  fmt::print("\nTechniques\n");
  for (const config::TechniqueTemplate* technique : line.techniques()) {
    if (!technique) continue;
    fmt::print("  {}, {} mana: {}\n", Lang::Tran(technique->name), technique->techniqueCost,
               Lang::Tran(technique->description));
    // Not each technique casts an ability, so this second line may be missing.
    if (const config::AbilityTemplate* ability = technique->abilityToCast()) {
      fmt::print("  {}: {}\n", ability->id, Describe(*ability));
    }
  }
}

}  // namespace

// Takes the id of a single level or of the whole line; either way the whole line is printed.
bool PrintTroop(const std::string& id, const GameData& data) {
  const config::TroopTemplate* given = data.GetTroopById(id);
  const config::TroopUpgradePath* line =
      given ? given->troopUpgradePath() : data.GetTroopUpgradePathById(id);
  // A line without an identity has no name or text to print and counts as unknown too. The ids
  // offered are those of lines, not of single levels.
  if (!line || !line->troopIdentity()) return TellUnknown("troop", id, data.troopUpgradePaths);
  const config::TroopIdentityTemplate& identity = *line->troopIdentity();

  fmt::print("{} ({})\n{}\n\n", Lang::Tran(identity.name), line->id,
             Lang::Tran(identity.description));
  const config::TroopClass* troopClass = identity.troopClass();
  const config::FactionConfig* faction = identity.faction();
  // Each optional piece brings its own space, so nothing doubles when one is missing. Without
  // faction and class, 3 stars and speed 2.5 read "Troop with 3 stars, speed 2.5".
  fmt::print("{}{}{}, speed {:g}\n\n", faction ? Lang::Tran(faction->name) + " " : "",
             troopClass ? Lang::Tran(troopClass->name) : "Troop",
             line->troopStars > 0 ? fmt::format(" with {} stars", line->troopStars) : "",
             line->speed);

  Table table({"LEVEL", "HEALTH", "DAMAGE", "POWER", "EXPERIENCE", "COSTS"});
  for (const config::TroopTemplate* level : data.TroopLevels(line->id)) {
    if (level->level == 0) continue;  // in stasis
    table.Add({std::to_string(level->level), std::to_string(level->hp),
               fmt::format("x {:g}", level->damageMultiplier),
               std::to_string(level->offensivePower), std::to_string(level->xpRequired),
               DescribeCosts(level->costs)});
  }
  table.Print();

  const auto& levels = data.TroopLevels(line->id);
  // Only the last level's abilities are printed, and a line without levels has no back() to read.
  if (!levels.empty()) PrintAbilities(*levels.back());
  PrintTechniques(*line);
  return true;
}

// As with troops, the id of one level leads to its whole line.
bool PrintBuilding(const std::string& id, const GameData& data) {
  const config::BuildingTemplate* given = data.GetBuildingById(id);
  const config::BuildingUpgradePath* line =
      given ? given->buildingUpgradePath() : data.GetBuildingUpgradePathById(id);
  if (!line) return TellUnknown("building", id, data.buildingUpgradePaths);

  fmt::print("{} ({})\n{}\n\n", Lang::Tran(line->name), line->id, Lang::TranDesc(line->name));
  Table table({"LEVEL", "HEALTH", "DAMAGE", "MANA", "TIME", "COSTS", "NEEDS"});
  const auto& levels = data.BuildingLevels(line->id);
  for (const config::BuildingTemplate* level : levels) {
    table.Add({std::to_string(level->level), std::to_string(level->hp),
               fmt::format("x {:g}", level->damageMultiplier), std::to_string(level->mana),
               DescribeSeconds(level->upgradeSecs), DescribeCosts(level->costs),
               DescribeRequirement(*level)});
  }
  table.Print();
  if (!levels.empty()) PrintAbilities(*levels.back());
  return true;
}

bool PrintBase(const std::string& id, const GameData& data) {
  const config::CampaignLevel* level = data.GetCampaignLevelById(id);
  const config::CanvasLayoutConfig* canvas = data.Globals().defaultCanvasLayout();
  // All three are needed: the level for its name, its layout for the buildings and the canvas for
  // the size of the map.
  if (!level || !level->layout || !canvas) return TellUnknown("base", id, data.campaignLevels);

  // Each building line gets a letter; walls and gates, which are many, a sign.
  std::vector<std::string> map(static_cast<size_t>(canvas->height),
                               std::string(static_cast<size_t>(canvas->width), '.'));
  // A line that isn't in here yet gets the character 0 from operator[], which below means that it
  // has no sign so far.
  std::map<std::string, char> signs;
  std::string letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
  for (const config::LayoutEntity& entity : level->layout->entities) {
    const config::BuildingTemplate* building = data.GetBuildingById(entity.entityId);
    if (!building) continue;
    char& sign = signs[building->buildingUpgradePath_id];
    // Those that can be walked on get '=', the rest '#'. Lines of the same sort share the sign,
    // and no letter is spent on them.
    if (sign == 0 && HasTag(building, "wall")) sign = building->walkableOnCanvas ? '=' : '#';
    if (sign == 0) {
      sign = letters.front();
      // The last letter is never removed, so from the 52nd line on all get 'z' and letters.front()
      // stays valid.
      if (letters.size() > 1) letters.erase(0, 1);
    }
    for (int x = 0; x < building->width; ++x) {
      for (int y = 0; y < building->height; ++y) {
        const auto column = static_cast<size_t>(entity.x) + static_cast<size_t>(x);
        const auto row = static_cast<size_t>(entity.y) + static_cast<size_t>(y);
        // Cells beyond the canvas are dropped: on a width of 10, a building 3 wide at x 9 fills
        // column 9 alone. Where buildings overlap, the later one shows.
        if (row < map.size() && column < map[row].size()) map[row][column] = sign;
      }
    }
  }

  fmt::print("{} ({})\n\n", Lang::Tran(level->name), level->id);
  // Prints the highest row first, so y grows upwards. The index is unsigned, so it is compared
  // before it is lowered: 3 rows print as 2, 1, 0.
  for (size_t row = map.size(); row-- > 0;) fmt::print("  {}\n", map[row]);
  fmt::print("\n");
  // The legend is sorted by the id of the line, as the map keeps it, not by the sign.
  for (const auto& [line, sign] : signs) fmt::print("  {} {}\n", sign, line);
  return true;
}

}  // namespace vorn
