/*
 * Checks requirements that depend on what a player has done or owns: the stage of a contest, won
 * campaign battles, claimed quests, chests in the inventory and collected power cores. Each test
 * changes the player's state step by step and asks the same requirement again, so an answer kept
 * from an earlier state would show. Where watching matters, a counter tells whether a change calls
 * the watcher, and the last test also reads the dialogs that explain a refusal.
 */
#include "model/requirements/progress_predicates.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/demo_army.h"
#include "model/contests/contest_fixture.h"
#include "model/progress/user_campaign.h"
#include "model/progress/user_quests.h"
#include "model/requirements/recording_ui.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_inventory.h"
#include "records/config/requirement.h"
#include "records/config/reward.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::ContestStageType;

TEST(ProgressRequirements, FollowTheContest) {
  CapturedLog log;
  ContestPlayer player;
  config::ContestRequirement atWar, atTheEnd, inALeague;
  atWar.contestType = atTheEnd.contestType = config::ContestType::War;
  atTheEnd.requiredStages = {ContestStageType::ContestStagePost,
                             ContestStageType::ContestStageFinished};
  // The loaded contest is a war, so this requirement has to fail in each stage, whatever the other
  // two say.
  inALeague.contestType = config::ContestType::KingdomLeague;

  // The columns are the stage, the answer without required stages and the answer with the two end
  // stages. A contest that is "finished" no longer counts by itself, but does where that stage is
  // asked for; "post" satisfies both.
  const std::tuple<const char*, bool, bool> cases[] = {
      {"none", false, false}, {"waiting", true, false},  {"fight", true, false},
      {"post", true, true},   {"finished", false, true},
  };
  for (const auto& [stage, isAtWar, isAtTheEnd] : cases) {
    player.Load(player.State("war", stage));
    EXPECT_EQ(Requirements::Eval(&atWar, {player.user}), isAtWar) << stage;
    EXPECT_EQ(Requirements::Eval(&atTheEnd, {player.user}), isAtTheEnd) << stage;
    EXPECT_FALSE(Requirements::Eval(&inALeague, {player.user})) << stage;
  }
}

TEST(ProgressRequirements, CountWonBattlesOfACampaign) {
  DemoPlayer player;
  const auto* allWon = DemoGame().GetRequirementById("first-light-won");
  // The group is added before any battle is won and kept by reference, so the flags set below
  // change the player's own campaign.
  auto& group =
      player.user.Campaign().FindOrAddGroup(*DemoGame().GetCampaignGroupById("first-light"));
  const auto predicate = player.context.Predicates().Create(allWon);
  EXPECT_EQ(predicate->GetGoalProgress(), 5);
  for (int32_t won = 0; won < 5; ++won) {
    EXPECT_FALSE(predicate->Evaluate({player.user}));
    EXPECT_EQ(predicate->GetCurrentProgress({player.user}), won);
    // The battle is marked after the checks, so round 0 sees a count of 0 and round 4 a count of
    // 4. The fifth mark fulfils the goal of 5.
    group.Nodes()[won].completed = true;
  }
  EXPECT_TRUE(predicate->Evaluate({player.user}));
}

TEST(ProgressRequirements, FollowQuestsAndChests) {
  CapturedLog log;
  DemoPlayer player;
  config::QuestStateRequirement claimed;
  claimed.quest_id = "quest-towers";
  claimed.state = config::QuestStates::Claimed;
  config::ChestRequirement hasCrystal;
  hasCrystal.clientChest_id = "copper-crystal";
  // This record is made here and not loaded with the data, so its chest id has to be linked to the
  // data's records by hand.
  veskel::Link(hasCrystal, DemoGame().Root());

  int32_t rechecks = 0;
  // One watch serves both requirements: watching the second must not end the first. It has to live
  // until the last change below, because the callbacks depend on it.
  RequirementWatch watch;
  // The casts give both addresses one type, without which the braced list could not be iterated.
  for (const config::RequirementTemplate* requirement :
       {static_cast<config::RequirementTemplate*>(&claimed),
        static_cast<config::RequirementTemplate*>(&hasCrystal)}) {
    const auto predicate = player.context.Predicates().Create(requirement);
    predicate->Watch(
        player.user, [&] { ++rechecks; }, watch);
    EXPECT_FALSE(predicate->Evaluate({player.user}));
  }
  player.user.Quests().AddCompletedQuest({"quest-towers", 1});
  EXPECT_TRUE(Requirements::Eval(&claimed, {player.user}));
  // Exactly one call: the quest wakes its own watcher and leaves the one for the chest alone. The
  // crystal then brings the count to 2.
  EXPECT_EQ(rechecks, 1);
  config::ChestReward crystal;
  crystal.chestId_id = "copper-crystal";
  player.user.Inventory().Add(crystal);
  EXPECT_TRUE(Requirements::Eval(&hasCrystal, {player.user}));
  EXPECT_EQ(rechecks, 2);
}

// The core crystal has seven cores to give, each once, and says itself when it has no more.
TEST(ProgressRequirements, SellCrystalsAsLongAsTheyHoldSomethingNew) {
  // Texts appear as their keys as long as this lives, which lets the messages below be compared in
  // any language.
  const KeysAsTexts texts;
  DemoArmy army;
  RecordingUi& ui = RecordUi(army.context);
  const config::ChestRewardsAvailableRequirement requirement;
  const auto predicate = army.context.Predicates().Create(&requirement);
  const auto* offer = DemoGame().GetShopChestById("buy-core-crystal");
  // The offer is part of the context and not of the requirement, so one predicate can judge
  // different crystals.
  const RequirementContext context{army.user, nullptr, nullptr, offer};
  const auto own = [&](std::vector<std::string> kinds) {
    model::PowerCoreLevelsTO to;
    for (const std::string& kind : kinds) {
      model::PowerCoreLevelTO& core = to.levels.emplace_back();
      // The size after the insertion gives each core its own id. Two hailstorms become cores "1"
      // and "2", so they are duplicates of a kind and not the same core.
      core.powerCoreId = std::to_string(to.levels.size());
      core.powerCoreTemplateId = kind;
    }
    army.user.PowerCores().PopulateFromPowerCoresTO(to);
  };

  EXPECT_TRUE(predicate->Evaluate(context));
  // Owning a kind twice uses up only one of the crystal's cores.
  own({"hailstorm", "hailstorm"});
  EXPECT_TRUE(predicate->Evaluate(context));

  // Seven kinds are owned, but lamp-oil is missing, so there is still one core to win. The crystal
  // added to the inventory below is counted against that last one, and a further purchase is
  // refused.
  own({"hailstorm", "second-chance", "rehearsal", "red-thirst", "mentor", "spyglass",
       "hearthstone"});
  EXPECT_TRUE(predicate->Evaluate(context));
  config::ChestReward crystal;
  crystal.chestId_id = "core-crystal";
  army.user.Inventory().Add(crystal);
  EXPECT_FALSE(predicate->Evaluate(context));
  Outcome outcome;
  predicate->Act(context, outcome.Done());
  EXPECT_EQ(outcome.text, "unmet");
  EXPECT_EQ(ui.dialogs.back().desc,
            "You have 1 core-crystal in your inventory. Unable to purchase more.");

  // With the waiting crystal gone, the refusal can only come from the owned cores, now including
  // lamp-oil. The dialog changes to match that reason.
  army.user.Inventory().Consume(crystal);
  own({"hailstorm", "second-chance", "rehearsal", "red-thirst", "mentor", "spyglass", "lamp-oil",
       "hearthstone"});
  EXPECT_FALSE(predicate->Evaluate(context));
  predicate->Act(context, outcome.Done());
  EXPECT_EQ(ui.dialogs.back().desc, "core-crystal-empty");
  // Without an offer in the context there is nothing to run out of, so the requirement holds.
  EXPECT_TRUE(predicate->Evaluate({army.user}));
  const RequirementContext copper{army.user, nullptr, nullptr,
                                  DemoGame().GetShopChestById("buy-copper-crystal")};
  // The copper crystal stays on sale although the same cores are owned.
  EXPECT_TRUE(predicate->Evaluate(copper));
}

}  // namespace
}  // namespace vorn
