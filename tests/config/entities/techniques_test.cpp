/*
 * Checks technique levels, the techniques of a troop's line, boosts that depend on the castle, and
 * the time a change of form takes. Most cases build a single template by hand and call the query
 * on it, and the ones about lines go through a GameData so that ids are resolved. Expected results
 * are often given as pointers or indexes into the template, which shows which of several
 * candidates was chosen.
 */
#include "config/entities/techniques.h"

#include <gtest/gtest.h>

#include "config/entities/forms.h"
#include "config/entities/query_env.h"
#include "config/entities/small_config.h"
#include "foundation/text/number_text.h"

namespace vorn {
namespace {

using config::TransformedFormType;

TEST(Techniques, HaveNumberedLevels) {
  config::TechniqueTemplate technique;
  EXPECT_EQ(GetMaxLevelNumber(&technique), 0);
  // Level numbers are unsigned in the config but signed in the queries. 4294967295 would become -1
  // as an int32_t, so it must not count as the highest level, be found under -1 or have a next
  // level.
  for (const uint32_t level : {1u, 3u, 2u, 4294967295u}) {
    technique.techniqueLevels.emplace_back().level = level;
  }
  const auto& levels = technique.techniqueLevels;
  EXPECT_EQ(GetMaxLevelNumber(&technique), 3);
  EXPECT_EQ(GetTechniqueLevelTemplate(&technique, 3), &levels[1]);
  EXPECT_EQ(GetTechniqueLevelTemplate(&technique, -1), nullptr);
  // The next level is found by number: level 1 leads to level 2, which is stored after level 3.
  EXPECT_EQ(GetNextTechniqueLevel(&levels[0], &technique), &levels[2]);
  EXPECT_EQ(GetNextTechniqueLevel(&levels[1], &technique), nullptr);
  EXPECT_EQ(GetNextTechniqueLevel(&levels[3], &technique), nullptr);
}

TEST(Techniques, BelongToALine) {
  config::GameConfig game;
  // An id without a record keeps its place in the list. The scout has two techniques, the first of
  // them null, so callers must check each entry and can rely on the index.
  AddTroopLine(game, "scout").techniques_id = {"gone", "dash"};
  AddTroopLine(game, "healer").techniques_id = {"gone"};
  AddTroop(game, "scout", 1);
  AddTroop(game, "healer", 1);
  AddTroop(game, "stray", 1);
  Add(game.formChanges, "to-car");
  config::TechniqueTemplate& dash = Add(game.techniques, "dash");
  dash.changeForm_id = "to-car";
  dash.transformedForm = TransformedFormType::Alt2;
  const GameData data(std::move(game));

  const config::TroopTemplate* scout = &data.troops[0];
  EXPECT_EQ(GetTechniques(scout).size(), 2u);
  EXPECT_EQ(GetTechnique(scout, 0), nullptr);
  EXPECT_EQ(IdOf(GetTechnique(scout, 1)), "dash");
  EXPECT_EQ(GetTechnique(scout, 2), nullptr);
  EXPECT_EQ(GetTechnique(scout, -1), nullptr);
  EXPECT_TRUE(GetTechniques(&data.troops[2]).empty());

  EXPECT_TRUE(HasChangeForm(scout));
  // The healer's single technique is missing, which must count as no change of form and not as an
  // error.
  EXPECT_FALSE(HasChangeForm(&data.troops[1]));
  EXPECT_EQ(IdOf(GetTechniqueForForm(scout->troopUpgradePath(), TransformedFormType::Alt2)),
            "dash");
  EXPECT_EQ(GetTechniqueForForm(scout->troopUpgradePath(), TransformedFormType::Main), nullptr);
}

TEST(Techniques, ModifyACastOnlyWithAModifier) {
  config::TechniqueTemplate technique;
  technique.techniqueLevels.resize(2);
  technique.techniqueLevels[0].level = 1;
  technique.techniqueLevels[0].modifier.Ensure();
  technique.techniqueLevels[1].level = 2;
  const config::CastModifier* modifier = nullptr;
  SetUpCastModifiers(modifier, &technique, 1);
  EXPECT_EQ(modifier, technique.techniqueLevels[0].modifier.get());
  // Level 2 has no modifier, so the pointer keeps its former value and is not reset to null. A
  // caller who reuses the variable has to clear it first.
  SetUpCastModifiers(modifier, &technique, 2);
  EXPECT_EQ(modifier, technique.techniqueLevels[0].modifier.get());
}

TEST(Boosts, GrowWithTheCastle) {
  config::BattleBoost boost;
  // The highest threshold that the castle has reached wins, and the first of equals. Level 7
  // reaches 5, 1 and 5, which gives index 0. Level 0 lies below the lowest threshold and gives
  // none.
  for (const uint32_t castle : {5u, 1u, 5u, 10u}) {
    boost.boostLevels.emplace_back().fromCastleLevel = castle;
  }
  const GameData data;
  const struct {
    int32_t castleLevel;
    bool scaling;
    int index;
  } cases[] = {{7, true, 0},  {10, true, 3},  {4, true, 1},
               {0, true, -1}, {-1, true, -1}, {7, false, -1}};
  for (const auto& [castleLevel, scaling, index] : cases) {
    QueryEnv env{data};
    env.castleLevel = castleLevel;
    env.boostScaling = scaling;
    EXPECT_EQ(GetCurrentBoostLevel(env, &boost), index < 0 ? nullptr : &boost.boostLevels[index])
        << castleLevel;
  }
}

TEST(Boosts, WriteTheirFigureAsThePlayerDoes) {
  // The format is shared beyond this test, so it is put back at the end. The expectations in
  // between don't end the test when they fail.
  const NumberFormat before = PlayerNumberFormat();
  SetPlayerNumberFormat({".", ",", "-"});
  config::BoostLevelTemplate level;
  for (const auto& [written, shown] :
       {std::pair("7.5", "7,5"), {"600", "600"}, {"2 of 3", "2 of 3"}, {"", ""}}) {
    level.statValue = written;
    // Text that is not a number as a whole, such as "2 of 3", is passed through unchanged.
    EXPECT_EQ(GetStatText(&level), shown);
  }
  SetPlayerNumberFormat(before);
}

TEST(Forms, ChangeInTheTimeOfTheirPairElseInThatOfTheirDirection) {
  config::FormChangeTemplate change;
  change.ChangeToAltTime = 1;
  change.ChangeToMainTime = 2;
  config::TransformedTypeTimeTemplate& pair = change.ChangeTimes.emplace_back();
  pair.toForm = TransformedFormType::Alt1;
  pair.time = 3;
  const auto time = [&](TransformedFormType from, TransformedFormType to) {
    return GetChangeToTime(&change, from, to);
  };
  EXPECT_EQ(time(TransformedFormType::Main, TransformedFormType::Alt1), 3);
  EXPECT_EQ(time(TransformedFormType::Main, TransformedFormType::Alt2), 1);
  // The pair's time needs both ends to match. Going from Alt2 to Alt1 only its target fits, so the
  // general time to an alternative form applies, which is 1.
  EXPECT_EQ(time(TransformedFormType::Alt2, TransformedFormType::Alt1), 1);
  EXPECT_EQ(time(TransformedFormType::Alt1, TransformedFormType::Main), 2);
}

}  // namespace
}  // namespace vorn
