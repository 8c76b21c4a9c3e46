/*
 * Tests what the lab's rank and level panels offer for a combiner as the user's progress changes.
 * One test leads a single combiner from locked to its second rank and compares both buttons, the
 * time and the hint about better troops after each step; the other checks that a second combiner
 * must wait while one is rising. The steps work on the same user, so each one needs those before
 * it.
 */
#include <gtest/gtest.h>

#include <chrono>

#include "config/game_data.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "records/config/reward.h"
#include "records/record.h"
#include "screens/army/combiners/combiner_lab_level_presentation.h"
#include "screens/army/combiners/combiner_lab_rank_presentation.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using config::ResourceType;

// Unix milliseconds, counted from the session's present time: InMs(3600) is an hour ahead and
// InMs(0) is now.
int64_t InMs(int64_t seconds) {
  return DateTimeToUnixMs(Online().Context().Now()) + seconds * 1000;
}

void Unlock(const std::vector<std::string>& lines) {
  for (const std::string& line : lines) {
    config::TroopUnlockReward reward;
    reward.troopUpgradePath_id = line;
    // The reward names its upgrade path by id alone, so it is linked to the database before the
    // troops take it.
    veskel::Link(reward, Data().Root());
    User().Troops().UnlockTroop(reward);
  }
}

// What a panel's button says: "150" of what it asks for, "?" if it is locked, "~" while a time
// runs.
template <class Presentation>
std::string ButtonOf(const Presentation& panel, const std::vector<config::Resource>& costs,
                     const PredicatePtr& requirement) {
  // Only the first cost is told, and "-" stands for no cost. The marks follow in a fixed order:
  // "100?" is a price of 100 with its requirement unmet, "19~" a price of 19 while a time runs.
  std::string seen = costs.empty() ? "-" : std::to_string(costs.front().amount);
  if (!Requirements::Eval(requirement, {User()}).passed) seen += "?";
  if (panel.TimerOperationFinishAt()) seen += "~";
  return seen;
}

TEST(CombinerLab, OffersWhatCanBeDoneWithACombiner) {
  UiScene scene;
  for (const auto type : {ResourceType::CombinerSpark1, ResourceType::CombinerSpark2}) {
    User().resources.Set(type, 500);
  }
  PlayerCombiners& all = User().Combiners();
  const std::string id = "lum-zenith";
  // Each row first changes the user and then tells what is seen. The prices follow from the rows
  // before: the level asks for 80, then 19 while it is rising, then 120 once it has risen. A row
  // that is moved or left out changes what the later ones see.
  const struct {
    std::string what;
    std::function<void()> happens;
    std::string rank, level, time;
    bool takesBetterTroops;
  } steps[] = {{"one is missing", [] {}, "100?", "80?", "1h", false},
               {"all are there",
                [] {
                  // These four lines are what the rank button was waiting for: its "100?" becomes
                  // "100", while the level stays locked until the combiner himself is there.
                  Unlock({"lum-vanguard", "lum-beacon", "lum-courier", "lum-mender"});
                },
                "100", "80?", "1h", false},
               {"they combine", [&] { all.StartUnlock(id, InMs(3600)); }, "19~", "80?", "", false},
               {"he is there", [&] { all.CompleteUnlock(id, InMs(0)); }, "150?", "80", "", true},
               {"his level rises", [&] { all.StartLevelUp(id, InMs(0)); }, "150?", "19~", "", true},
               {"it has risen", [&] { all.CompleteLevelUp(id, InMs(0)); }, "150?", "120", "", true},
               {"better troops",
                [] {
                  // With the better form of the same four lines the next rank is open, so "150?"
                  // becomes "150" and the panel no longer says that better troops can be had.
                  Unlock({"lum-vanguard-prime", "lum-beacon-prime", "lum-courier-prime",
                          "lum-mender-prime"});
                },
                "150", "120", "4h without fighting", false},
               {"his rank rises", [&] { all.StartRankUp(id, InMs(0)); }, "50~", "120?", "", false},
               {"it has risen", [&] { all.CompleteRankUp(id); }, "-?", "120", "", false}};
  for (const auto& step : steps) {
    step.happens();
    // A combiner is found even before he is unlocked, as the first row needs. Both panels are made
    // anew in each round, after the step has happened.
    const Combiner& zenith = *all.FindCombiner(id);
    const CombinerLabRankPresentation rank(zenith);
    const CombinerLabLevelPresentation level(zenith);
    EXPECT_EQ(ButtonOf(rank, rank.ShowOperationCosts(), rank.CombineButtonRequirements()),
              step.rank)
        << step.what;
    EXPECT_EQ(ButtonOf(level, level.ButtonCosts(), level.LevelUpRequirements()), step.level)
        << step.what;
    EXPECT_EQ(rank.PotentialTimeString(), step.time) << step.what;
    EXPECT_EQ(rank.CanGetMoreBots(), step.takesBetterTroops) << step.what;
  }
  EXPECT_EQ(all.FindCombiner(id)->SparkCurrency(), ResourceType::CombinerSpark2);
}

TEST(CombinerLab, RaisesOneCombinerAtATime) {
  UiScene scene;
  User().resources.Set(ResourceType::CombinerSpark1, 500);
  Unlock({"lum-vanguard", "lum-beacon", "lum-courier", "lum-mender", "lum-kestrel", "lum-prism",
          "lum-rampart"});
  PlayerCombiners& all = User().Combiners();
  // Both are unlocked to the end, so that nothing but the other's rise can hold one of them back.
  for (const char* id : {"lum-zenith", "lum-solstice"}) {
    all.StartUnlock(id, InMs(1));
    all.CompleteUnlock(id, InMs(0));
  }
  // This panel is made before the other combiner starts to rise and is asked again afterwards, so
  // it has to look at the present state and not at that of its making.
  const CombinerLabLevelPresentation solstice(*all.FindCombiner("lum-solstice"));
  EXPECT_FALSE(solstice.DisableLevelUpButton());
  all.StartLevelUp("lum-zenith", InMs(0));
  // Having seen a result must not end the rise that has started since: the button is expected to
  // stay disabled.
  all.FindCombiner("lum-zenith")->LevelUpViewed();  // the result of an earlier step, shown late

  EXPECT_TRUE(solstice.DisableLevelUpButton());
  // The click is made although the button is disabled. It must neither take any of the 500 sparks
  // nor start a rise, so the combiner stays ready to use.
  solstice.LevelUpButtonClick();
  EXPECT_EQ(User().resources.Get(ResourceType::CombinerSpark1), 500);
  EXPECT_TRUE(all.FindCombiner("lum-solstice")->ReadyToUse());
}

}  // namespace
}  // namespace vorn
