// The techniques of a troop line, their levels, and what a level of a technique or of a battle
// boost adds to a cast. Without a record the answer is null, 0 or empty.
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "records/forward.h"

namespace vorn {

struct QueryEnv;

// May hold nulls, where the config names a technique that doesn't exist.
using TechniqueList = std::span<const config::TechniqueTemplate* const>;

TechniqueList GetTechniques(const config::TroopUpgradePath* upgradePath);
TechniqueList GetTechniques(const config::TroopTemplate* troop);

// Null for an index that the line doesn't have.
const config::TechniqueTemplate* GetTechnique(const config::TroopUpgradePath* upgradePath,
                                              int32_t index);
const config::TechniqueTemplate* GetTechnique(const config::TroopTemplate* troop, int32_t index);

// The one whose level the player raises.
const config::TechniqueTemplate* GetTechniqueForUpgrading(const config::TroopTemplate* troop);
// The one that a troop on a defence outpost uses.
const config::TechniqueTemplate* GetOutpostTechnique(const config::TroopTemplate* troop);

const config::TechniqueLevelTemplate* GetTechniqueLevelTemplate(
    const config::TechniqueTemplate* technique, int32_t level);
const config::TechniqueLevelTemplate* GetNextTechniqueLevel(
    const config::TechniqueLevelTemplate* level, const config::TechniqueTemplate* technique);
int32_t GetMaxLevelNumber(const config::TechniqueTemplate* technique);

// Points `modifier` at that of the technique's level. If it has none, an earlier one stays.
void SetUpCastModifiers(const config::CastModifier*& modifier,
                        const config::TechniqueTemplate* technique, int32_t techniqueLevel);

// The level that the castle has reached; null as long as boosts don't grow with it.
const config::BoostLevelTemplate* GetCurrentBoostLevel(const QueryEnv& env,
                                                       const config::BattleBoost* boost);
// The level's figure as the player's language writes it. Words stay; without a level it's empty.
std::string GetStatText(const config::BoostLevelTemplate* level);

}  // namespace vorn
