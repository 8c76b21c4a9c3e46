/*
 * Checks the queries that look up a combiner's levels, where stars count before the level. A titan
 * and its rival are built from records in shuffled order and moved into a GameData, and the
 * expectations then point at records by their index in its tables. Because of the shuffle, a
 * lookup that simply took the first record would find the wrong lowest level.
 */
#include "config/entities/combiners.h"

#include <gtest/gtest.h>

#include "config/entities/small_config.h"

namespace vorn {
namespace {

TEST(Combiners, HaveLevelsByStars) {
  config::GameConfig game;
  const auto add = [&](const char* combiner, int32_t stars, int32_t level) {
    auto& added = Add(game.combinerLevelTemplates, LevelId(LevelId(combiner, stars), level));
    added.combiner_id = combiner;
    added.stars = stars;
    added.level = level;
  };
  add("titan", 2, 3);
  add("titan", 1, 5);
  add("titan", 1, 4);
  add("colossus", 1, 4);
  Add(game.combinerIdentities, "titan").rivalCombinerIdentity_id = "colossus";
  Add(game.combinerIdentities, "colossus");
  for (const int32_t stars : {2, 1, 3}) {
    game.combinerIdentities[0].starLevels.emplace_back().stars = stars;
  }
  const GameData data(std::move(game));
  const config::CombinerIdentity& titan = data.combinerIdentities[0];
  const auto& starLevels = titan.starLevels;

  // Stars outrank the level: "titan-1-4" is lower than "titan-2-3", although its level number is
  // higher.
  EXPECT_EQ(IdOf(GetLowestLevelTemplate(data, titan)), "titan-1-4");
  EXPECT_EQ(IdOf(GetLowestLevelTemplate(data, titan, starLevels[0])), "titan-2-3");
  EXPECT_EQ(IdOf(GetLowestLevelTemplate(data, titan, starLevels[2])), "none");
  EXPECT_EQ(IdOf(GetLevelTemplateUpTo(data, titan, 1, 4)), "titan-1-4");
  EXPECT_EQ(IdOf(GetLevelTemplateUpTo(data, titan, 1, 9)), "titan-1-5");
  EXPECT_EQ(IdOf(GetLevelTemplateUpTo(data, titan, 1, 3)), "none");
  EXPECT_EQ(IdOf(GetRivalLevelTemplate(data, &data.combinerLevelTemplates[2])), "colossus-1-4");
  // A rival level must have the same stars and level. There is no "colossus-1-5" to answer
  // "titan-1-5", and the colossus itself names no rival.
  EXPECT_EQ(IdOf(GetRivalLevelTemplate(data, &data.combinerLevelTemplates[1])), "none");
  EXPECT_EQ(IdOf(GetRivalLevelTemplate(data, &data.combinerLevelTemplates[3])), "none");

  EXPECT_EQ(GetStarLevelTemplate(&data.combinerLevelTemplates[1]), &starLevels[1]);
  EXPECT_EQ(GetStarLevelTemplate(&titan, 4), nullptr);
  EXPECT_EQ(GetMinStarLevelTemplate(&titan), &starLevels[1]);
  EXPECT_EQ(GetMaxStarLevelTemplate(&titan), &starLevels[2]);
  EXPECT_EQ(GetMaxStarLevelTemplate(&data.combinerIdentities[1]), nullptr);
}

}  // namespace
}  // namespace vorn
