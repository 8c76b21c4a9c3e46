/*
 * Answers how far a troop has come by stepping through the levels of its line and by searching the
 * upgrade limits of each workshop and class. A level that carries a troopStage is one that the
 * workshop has to build, and most questions here turn on that mark. What the player owns is first
 * turned into its template by GetTemplate. From there a running upgrade goes through
 * GetTargetTemplate to its finish time, and IsUpgradeStageFinished needs both. Nothing is stored
 * between calls, so each answer follows the records as they are.
 */
#include "config/entities/troop_progress.h"

#include <algorithm>

#include "config/entities/levels.h"
#include "config/entities/same_record.h"
#include "config/entities/techniques.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/net/model.h"

namespace vorn {

bool IsStageUpgradeAvailable(const GameData& data, const config::TroopTemplate* troop) {
  const config::TroopTemplate* next = GetNextLevel(data, troop);
  return next && next->troopStage;
}

// The search begins above the troop's own level, so a stage that it has already reached isn't
// found again. With stages on levels 3 and 6, a troop at level 3 gets level 6, and one at level 6
// gets null if the line has no later stage.
const config::TroopTemplate* FindNextStage(const GameData& data,
                                           const config::TroopTemplate& troop) {
  const config::TroopTemplate* level = GetNextLevel(data, &troop);
  while (level && !level->troopStage) level = GetNextLevel(data, level);
  return level;
}

int32_t GetWeaponStage(const GameData& data, const config::TroopTemplate& troop) {
  int32_t stage = 1;
  // A stage on level 0 isn't counted, and a level without a record is passed over. With stages on
  // levels 5 and 10, a troop at level 7 has weapon stage 2.
  for (int32_t level = 1; level <= troop.level; ++level) {
    const auto* reached = GetTroopLevel(data, troop.troopUpgradePath(), level);
    if (reached && reached->troopStage) ++stage;
  }
  return stage;
}

int64_t GetCumulativeXPRequired(const GameData& data, const config::TroopTemplate& troop) {
  int64_t sum = 0;
  // Counting starts at 1, so whatever level 0 itself asks for is left out. Levels 1 to 3 that need
  // 100, 250 and 400 give 750 for a troop at level 3. A missing level is logged and adds nothing.
  for (int32_t level = 1; level <= troop.level; ++level) {
    if (const auto* step = GetTroopLevel(data, troop.troopUpgradePath(), level)) {
      sum += step->xpRequired;
    } else {
      Logger::Error(63, "Missing troop level", troop.troopUpgradePath_id, "level", level);
    }
  }
  return sum;
}

int32_t GetNextCap(const GameData& data, const config::TroopTemplate& troop) {
  const config::TroopClass* troopClass = GetTroopClass(&troop);
  const config::TroopUpgradeLimit* next = nullptr;
  for (const config::TroopUpgradeLimit& limit : data.troopUpgradeLimits) {
    // A cap equal to the troop's level still counts. With caps of 5 and 10, a troop at level 5
    // gets 5 and one at level 6 gets 10, in whatever order the limits are listed.
    if (limit.maxLevel >= troop.level && SameRecord(limit.troopClass(), troopClass) &&
        (!next || limit.maxLevel < next->maxLevel)) {
      next = &limit;
    }
  }
  return next ? next->maxLevel : 0;
}

bool IsTroopAtCap(const GameData& data, const config::TroopTemplate& troop,
                  const config::BuildingTemplate* workshop) {
  if (!workshop) return false;
  const config::TroopClass* troopClass = GetTroopClass(&troop);
  const auto* limit = Find(data.troopUpgradeLimits, [&](const config::TroopUpgradeLimit& each) {
    return SameRecord(each.troopClass(), troopClass) && SameRecord(each.workshop(), workshop);
  });
  // A class that has no limit for this workshop isn't held back by it.
  return limit && troop.level >= limit->maxLevel;
}

int32_t GetHighestCap(const GameData& data, const config::BuildingTemplate* workshop) {
  int32_t highest = 0;
  for (const config::TroopUpgradeLimit& limit : data.troopUpgradeLimits) {
    if (SameRecord(limit.workshop(), workshop)) highest = std::max(highest, limit.maxLevel);
  }
  return highest;
}

bool IsTroopAtMaxLevelCap(const GameData& data, const config::TroopTemplate& troop) {
  if (troop.level >= data.Globals().maxTroopLevelExposedToPlayer) return true;
  const config::TroopTemplate* highest = GetMaxTroopLevel(data, troop.troopUpgradePath());
  return highest && troop.level >= highest->level;
}

float GetBestTechniqueOffensivePowerBoostMultiplier(const config::TroopTemplate* troop,
                                                    int32_t techniqueLevel) {
  // Starting from 0 keeps a negative boost from ever lowering the power.
  float best = 0;
  for (const config::TechniqueTemplate* technique : GetTechniques(troop)) {
    const auto* level = GetTechniqueLevelTemplate(technique, techniqueLevel);
    if (level && level->offensivePowerBoost > best) best = level->offensivePowerBoost;
  }
  return best;
}

int32_t GetTroopPower(const config::TroopTemplate* troop, int32_t techniqueLevel,
                      float coreMultiplier) {
  if (!troop) return 0;
  // The boost is a fraction on top of 1: a power of 100, a boost of 0.25 and a core multiplier of
  // 1.5 make 187.5 before the conversion to a whole number.
  const float boost = 1 + GetBestTechniqueOffensivePowerBoostMultiplier(troop, techniqueLevel);
  return TruncateToInt(static_cast<float>(troop->offensivePower) * boost * coreMultiplier);
}

const config::TroopTemplate* GetTemplate(const GameData& data, const model::TroopLevelTO* owned) {
  return owned ? data.GetTroopById(owned->troopId) : nullptr;
}

bool IsLocked(const GameData& data, const model::TroopLevelTO* owned) {
  const config::TroopTemplate* troop = GetTemplate(data, owned);
  return !troop || troop->level == 0;
}

int32_t GetEffectiveXp(const GameData& data, const model::TroopLevelTO* owned) {
  return GetTemplate(data, owned) ? owned->xp : 0;
}

bool IsReadyForWorkshop(const GameData& data, const model::TroopLevelTO* owned) {
  const config::TroopTemplate* next = GetNextLevel(data, GetTemplate(data, owned));
  // `owned` is read only once a next level is known, so this relies on GetNextLevel giving null
  // for a null template. A start time of 0 means that no upgrade is running.
  return next && next->troopStage && owned->upgradeStageStartTime == 0 &&
         owned->xp >= next->xpRequired;
}

const config::TroopTemplate* GetTargetTemplate(const GameData& data,
                                               const model::TroopLevelTO* owned) {
  if (!owned || owned->upgradeStageStartTime == 0) return nullptr;
  return GetNextLevel(data, GetTemplate(data, owned));
}

DateTime GetUpgradingFinishTime(const GameData& data, const model::TroopLevelTO* owned) {
  const config::TroopTemplate* target = GetTargetTemplate(data, owned);
  if (!target) return kMinDateTime;
  const DateTime start = UnixMsToDateTime(owned->upgradeStageStartTime);
  const int64_t seconds = target->troopStage ? target->troopStage->upgradeTimeSeconds : 0;
  // Bounds the duration so that the sum below can't pass kMaxDateTime; a negative one counts as 0.
  const auto longest = std::chrono::floor<std::chrono::seconds>(kMaxDateTime - start).count();
  return start + std::chrono::seconds(std::clamp<int64_t>(seconds, 0, longest));
}

bool IsUpgradeStageFinished(const GameData& data, const model::TroopLevelTO* owned, DateTime now) {
  // The target is checked first because kMinDateTime, the answer without one, would look long
  // finished. At the exact finish time the stage still counts as running.
  return GetTargetTemplate(data, owned) && now > GetUpgradingFinishTime(data, owned);
}

}  // namespace vorn
