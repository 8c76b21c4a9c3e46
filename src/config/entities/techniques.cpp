/*
 * Finds techniques of a troop line, their levels, and the boost level that applies to a player.
 * Queries that start from a troop go to its upgrade line and on to the list of techniques there,
 * and a missing link gives an empty list or null. Levels are searched by number, so their order in
 * the config doesn't matter. Results are pointers or views into the records and last no longer
 * than those.
 */
#include "config/entities/techniques.h"

#include <algorithm>
#include <charconv>

#include "config/entities/query_env.h"
#include "foundation/collections/lists.h"
#include "foundation/text/number_text.h"
#include "records/config/combat.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

const config::TechniqueLevelTemplate* FindLevel(const config::TechniqueTemplate& technique,
                                                int64_t number) {
  return Find(technique.techniqueLevels, [number](const config::TechniqueLevelTemplate& level) {
    return level.level == number;
  });
}

}  // namespace

TechniqueList GetTechniques(const config::TroopUpgradePath* upgradePath) {
  return upgradePath ? TechniqueList(upgradePath->techniques()) : TechniqueList();
}

TechniqueList GetTechniques(const config::TroopTemplate* troop) {
  return troop ? GetTechniques(troop->troopUpgradePath()) : TechniqueList();
}

const config::TechniqueTemplate* GetTechnique(const config::TroopUpgradePath* upgradePath,
                                              int32_t index) {
  const TechniqueList techniques = GetTechniques(upgradePath);
  // With two techniques, the indexes 0 and 1 are valid, while 2 and -1 give null. An entry in
  // range may be null as well.
  return index >= 0 && static_cast<size_t>(index) < techniques.size() ? techniques[index] : nullptr;
}

const config::TechniqueTemplate* GetTechnique(const config::TroopTemplate* troop, int32_t index) {
  return troop ? GetTechnique(troop->troopUpgradePath(), index) : nullptr;
}

const config::TechniqueTemplate* GetTechniqueForUpgrading(const config::TroopTemplate* troop) {
  // Upgrading goes by the first technique of the line, whatever others follow.
  return GetTechnique(troop, 0);
}

const config::TechniqueTemplate* GetOutpostTechnique(const config::TroopTemplate* troop) {
  return GetTechnique(troop, 0);
}

const config::TechniqueLevelTemplate* GetTechniqueLevelTemplate(
    const config::TechniqueTemplate* technique, int32_t level) {
  return technique ? FindLevel(*technique, level) : nullptr;
}

const config::TechniqueLevelTemplate* GetNextTechniqueLevel(
    const config::TechniqueLevelTemplate* level, const config::TechniqueTemplate* technique) {
  // Widened before adding one, so the highest int32_t can't overflow. Null at the top level or
  // where the next number is missing.
  return level && technique ? FindLevel(*technique, int64_t{level->level} + 1) : nullptr;
}

int32_t GetMaxLevelNumber(const config::TechniqueTemplate* technique) {
  // Starts at 0, which is also the answer without a technique or without levels.
  int32_t highest = 0;
  if (technique) {
    for (const config::TechniqueLevelTemplate& level : technique->techniqueLevels) {
      highest = std::max(highest, static_cast<int32_t>(level.level));
    }
  }
  return highest;
}

std::string GetStatText(const config::BoostLevelTemplate* level) {
  // Empty text has to leave here: from_chars would stop at once, which is also its end, and it
  // would pass for the number 0.
  if (!level || level->statValue.empty()) return {};
  const std::string& text = level->statValue;
  const char* end = text.data() + text.size();
  float number = 0;
  // Only text that is a number to its last character gets commas. "1500" is read to the end and
  // formatted, while "10%" stops at the percent sign and is returned unchanged.
  return std::from_chars(text.data(), end, number).ptr == end ? AddCommasToFloat(number, 1) : text;
}

void SetUpCastModifiers(const config::CastModifier*& modifier,
                        const config::TechniqueTemplate* technique, int32_t techniqueLevel) {
  const auto* level = GetTechniqueLevelTemplate(technique, techniqueLevel);
  // The caller's modifier stays as it was when the level is missing or has none, so a default can
  // be set beforehand. The level keeps ownership of the new one.
  if (level && level->modifier) modifier = level->modifier.get();
}

const config::BoostLevelTemplate* GetCurrentBoostLevel(const QueryEnv& env,
                                                       const config::BattleBoost* boost) {
  const config::BoostLevelTemplate* highest = nullptr;
  if (env.boostScaling && boost) {
    for (const config::BoostLevelTemplate& level : boost->boostLevels) {
      // Takes the highest starting castle level that the player has reached, in whatever order
      // they are listed. With boosts from 1, 5 and 10, castle level 7 gives the one from 5, and
      // castle level 0 gives null. On a tie the earlier entry stays.
      if (level.fromCastleLevel <= int64_t{env.castleLevel} &&
          (!highest || level.fromCastleLevel > highest->fromCastleLevel)) {
        highest = &level;
      }
    }
  }
  return highest;
}

}  // namespace vorn
