// The levels and star ratings of combiners. Where there is none, the answer is null.
#pragma once

#include <cstdint>

#include "records/forward.h"

namespace vorn {

class GameData;

// What a star rating gives the combiner.
const config::CombinerStarLevelTemplate* GetStarLevelTemplate(
    const config::CombinerIdentity* identity, int64_t stars);
const config::CombinerStarLevelTemplate* GetStarLevelTemplate(
    const config::CombinerLevelTemplate* level);
const config::CombinerStarLevelTemplate* GetMinStarLevelTemplate(
    const config::CombinerIdentity* identity);
const config::CombinerStarLevelTemplate* GetMaxStarLevelTemplate(
    const config::CombinerIdentity* identity);

const config::CombinerLevelTemplate* GetLevelTemplate(const GameData& data,
                                                      const config::CombinerIdentity& identity,
                                                      int32_t stars, int64_t level);

// That level or, where the rating has fewer, the highest below it.
const config::CombinerLevelTemplate* GetLevelTemplateUpTo(const GameData& data,
                                                          const config::CombinerIdentity& identity,
                                                          int64_t stars, int32_t level);

// The first level at the rating, or at the lowest one that has any.
const config::CombinerLevelTemplate* GetLowestLevelTemplate(
    const GameData& data, const config::CombinerIdentity& identity,
    const config::CombinerStarLevelTemplate& starLevel);
const config::CombinerLevelTemplate* GetLowestLevelTemplate(
    const GameData& data, const config::CombinerIdentity& identity);

// The same level and stars of the other faction's combiner.
const config::CombinerLevelTemplate* GetRivalLevelTemplate(
    const GameData& data, const config::CombinerLevelTemplate* level);

}  // namespace vorn
