/*
 * Looks up the star ratings and levels of combiners. Star ratings are held in the identity itself,
 * whereas levels are separate templates that GameData lists by the identity's id. The searches
 * scan their whole list where they need a lowest or highest entry, so they don't rely on its
 * order.
 */
#include "config/entities/combiners.h"

#include <algorithm>
#include <tuple>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

bool HasFewerStars(const config::CombinerStarLevelTemplate& a,
                   const config::CombinerStarLevelTemplate& b) {
  return a.stars < b.stars;
}

// Stars weigh more than the level: 1 star at level 30 is lower than 2 stars at level 1.
bool IsLower(const config::CombinerLevelTemplate& a, const config::CombinerLevelTemplate& b) {
  return std::tie(a.stars, a.level) < std::tie(b.stars, b.level);
}

}  // namespace

const config::CombinerStarLevelTemplate* GetStarLevelTemplate(
    const config::CombinerIdentity* identity, int64_t stars) {
  if (!identity) return nullptr;
  return Find(identity->starLevels, [stars](const config::CombinerStarLevelTemplate& starLevel) {
    return starLevel.stars == stars;
  });
}

const config::CombinerStarLevelTemplate* GetStarLevelTemplate(
    const config::CombinerLevelTemplate* level) {
  return level ? GetStarLevelTemplate(level->combiner(), level->stars) : nullptr;
}

const config::CombinerStarLevelTemplate* GetMinStarLevelTemplate(
    const config::CombinerIdentity* identity) {
  // For an empty list min_element returns the end, which must not be dereferenced.
  if (!identity || identity->starLevels.empty()) return nullptr;
  const auto& levels = identity->starLevels;
  // The pointer leads into the identity's own list, so it is valid only as long as that list stays
  // unchanged. Among equal ratings the first is taken.
  return &*std::min_element(levels.begin(), levels.end(), HasFewerStars);
}

const config::CombinerStarLevelTemplate* GetMaxStarLevelTemplate(
    const config::CombinerIdentity* identity) {
  if (!identity || identity->starLevels.empty()) return nullptr;
  const auto& levels = identity->starLevels;
  return &*std::max_element(levels.begin(), levels.end(), HasFewerStars);
}

// Both values must match exactly; GetLevelTemplateUpTo is the lenient counterpart.
const config::CombinerLevelTemplate* GetLevelTemplate(const GameData& data,
                                                      const config::CombinerIdentity& identity,
                                                      int32_t stars, int64_t level) {
  for (const config::CombinerLevelTemplate* candidate : data.CombinerLevels(identity.id)) {
    if (candidate->stars == stars && candidate->level == level) return candidate;
  }
  return nullptr;
}

const config::CombinerLevelTemplate* GetLevelTemplateUpTo(const GameData& data,
                                                          const config::CombinerIdentity& identity,
                                                          int64_t stars, int32_t level) {
  const config::CombinerLevelTemplate* highest = nullptr;
  for (const config::CombinerLevelTemplate* candidate : data.CombinerLevels(identity.id)) {
    // With levels 1, 2 and 5 at the rating, asking for 4 gives 2 and asking for 0 gives null. It
    // doesn't switch to another star rating. As the stars are equal here, IsLower compares just
    // the levels.
    if (candidate->stars == stars && candidate->level <= level &&
        (!highest || IsLower(*highest, *candidate))) {
      highest = candidate;
    }
  }
  return highest;
}

const config::CombinerLevelTemplate* GetLowestLevelTemplate(
    const GameData& data, const config::CombinerIdentity& identity,
    const config::CombinerStarLevelTemplate& starLevel) {
  const config::CombinerLevelTemplate* lowest = nullptr;
  for (const config::CombinerLevelTemplate* level : data.CombinerLevels(identity.id)) {
    // The stars are fixed by the filter, so the lowest level at that rating is left.
    if (level->stars == starLevel.stars && (!lowest || IsLower(*level, *lowest))) lowest = level;
  }
  return lowest;
}

const config::CombinerLevelTemplate* GetLowestLevelTemplate(
    const GameData& data, const config::CombinerIdentity& identity) {
  const config::CombinerLevelTemplate* lowest = nullptr;
  for (const config::CombinerLevelTemplate* level : data.CombinerLevels(identity.id)) {
    // Without a filter the stars are compared first, so a level 1 at 2 stars loses to a level 10
    // at 1 star.
    if (!lowest || IsLower(*level, *lowest)) lowest = level;
  }
  return lowest;
}

const config::CombinerLevelTemplate* GetRivalLevelTemplate(
    const GameData& data, const config::CombinerLevelTemplate* level) {
  const config::CombinerIdentity* identity = level ? level->combiner() : nullptr;
  const config::CombinerIdentity* rival = identity ? identity->rivalCombinerIdentity() : nullptr;
  // Needs an exact counterpart: if the rival has no template with these stars and this level, the
  // answer is null, not the nearest one.
  return rival ? GetLevelTemplate(data, *rival, level->stars, level->level) : nullptr;
}

}  // namespace vorn
