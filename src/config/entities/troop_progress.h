// How far a troop has come: experience, stages, caps and power. What the player owns is a
// TroopLevelTO; without one there is nothing to tell.
#pragma once

#include <cstdint>

#include "foundation/time/date_time.h"
#include "records/forward.h"

namespace vorn {

class GameData;

// ---- Any troop ----

// Whether the next level takes a timed upgrade in the workshop.
bool IsStageUpgradeAvailable(const GameData& data, const config::TroopTemplate* troop);

// The next level that does, however far that is; null for none. Only then is the weapon the best.
const config::TroopTemplate* FindNextStage(const GameData& data,
                                           const config::TroopTemplate& troop);

// Of the weapon: 1, and one more for each level so far that took the workshop.
int32_t GetWeaponStage(const GameData& data, const config::TroopTemplate& troop);

// From level 0 to the troop's own.
int64_t GetCumulativeXPRequired(const GameData& data, const config::TroopTemplate& troop);

// The level at which the troop's class has to wait for a better workshop; 0 when there is none
// ahead.
int32_t GetNextCap(const GameData& data, const config::TroopTemplate& troop);

// Whether the player's workshop, if there is one, holds the troop back.
bool IsTroopAtCap(const GameData& data, const config::TroopTemplate& troop,
                  const config::BuildingTemplate* workshop);

// The highest level that any class of troops reaches with that workshop, or with none.
int32_t GetHighestCap(const GameData& data, const config::BuildingTemplate* workshop);

// Whether screens show the troop as one that has nothing more to reach. That is all this cap is
// for: it keeps no troop from experience, nor from the workshop.
bool IsTroopAtMaxLevelCap(const GameData& data, const config::TroopTemplate& troop);

// The largest boost that a technique of the troop gives at that level, 0 at the least.
float GetBestTechniqueOffensivePowerBoostMultiplier(const config::TroopTemplate* troop,
                                                    int32_t techniqueLevel);

// `coreMultiplier` is that of the power core it carries.
int32_t GetTroopPower(const config::TroopTemplate* troop, int32_t techniqueLevel,
                      float coreMultiplier = 1);

// ---- The player's ----

const config::TroopTemplate* GetTemplate(const GameData& data, const model::TroopLevelTO* owned);

// Level 0 is the locked form of a troop. What doesn't exist is locked too.
bool IsLocked(const GameData& data, const model::TroopLevelTO* owned);

int32_t GetEffectiveXp(const GameData& data, const model::TroopLevelTO* owned);

// Whether the next level needs the workshop and nothing else.
bool IsReadyForWorkshop(const GameData& data, const model::TroopLevelTO* owned);

// The level that a running stage upgrade leads to; null when none is running.
const config::TroopTemplate* GetTargetTemplate(const GameData& data,
                                               const model::TroopLevelTO* owned);

// kMinDateTime when none is running.
DateTime GetUpgradingFinishTime(const GameData& data, const model::TroopLevelTO* owned);
bool IsUpgradeStageFinished(const GameData& data, const model::TroopLevelTO* owned, DateTime now);

}  // namespace vorn
