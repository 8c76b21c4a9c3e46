/*
 * Checks when quests are visible, suggested, done and claimed, and how their progress is reported.
 * Each test fills a Game with requirements and quests, moves its config into a GameData and builds
 * a player on that; quests take their progress from the player's "battles" statistic. A
 * requirement may look at the state of another quest, so states are worked out through one
 * another, even in circles. Reports go out through the delayed queue, and the tests advance its
 * time by hand.
 */
#include "model/progress/user_quests.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/context/player_ui.h"
#include "model/profile/player_info.h"
#include "model/profile/player_stats.h"
#include "records/config/requirement.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::QuestStates;

// Takes and returns the concrete type, so the requirement is not cut down to a base before it is
// stored in the config.
template <class Requirement>
Requirement WithId(std::string id, Requirement requirement = {}) {
  requirement.id = std::move(id);
  return requirement;
}

config::StatRequirement Battles(int32_t count) {
  config::StatRequirement requirement;
  requirement.stat_id = "battles";
  requirement.value = count;
  return requirement;
}

config::QuestStateRequirement State(std::string quest, QuestStates state) {
  config::QuestStateRequirement requirement;
  requirement.quest_id = std::move(quest);
  requirement.state = state;
  return requirement;
}

config::RequirementCombinator Both(std::string a, std::string b) {
  config::RequirementCombinator requirement;
  requirement.Operator = config::RequirementOperator::And;
  requirement.requirements_id = {std::move(a), std::move(b)};
  return requirement;
}

// A game of quests. Its requirements: one-battle, three-battles, ten-battles, never.
struct Game {
  config::GameConfig config;

  Game() {
    Require("one-battle", Battles(1));
    Require("three-battles", Battles(3));
    Require("ten-battles", Battles(10));
    // Left at its defaults, this requirement does not hold, so a quest built on it stays open.
    Require("never", config::ConstantRequirement());
    // One open quest for each tag is suggested, which lets a second one with the same tag show
    // that it is left out.
    config.uiConfig.Ensure().suggestedQuestsPerCategory = 1;
    config.playerLevels.emplace_back().level = 1;
  }

  template <class Requirement>
  void Require(std::string id, Requirement requirement) {
    config.requirements.emplace_back(WithId(std::move(id), std::move(requirement)));
  }

  // The list keeps its own copy of the quest, so further settings must go through the reference
  // returned here. They have to be made before the config is moved into a GameData. The cast holds
  // because the box was just filled with a RequirementQuest.
  config::RequirementQuest& AddQuest(std::string id, std::string requirement) {
    config::RequirementQuest quest;
    quest.id = std::move(id);
    quest.requirement_id = std::move(requirement);
    auto& box = config.quests.emplace_back(quest);
    return static_cast<config::RequirementQuest&>(*box);
  }
};

std::string Ids(const std::vector<const config::QuestTemplate*>& quests) {
  std::string ids;
  for (const config::QuestTemplate* quest : quests) ids += (ids.empty() ? "" : " ") + quest->id;
  return ids;
}

TEST(UserQuests, AreDoneWhenTheirRequirementHolds) {
  Game game;
  game.Require("both", Both("one-battle", "three-battles"));
  game.Require("any-troop", config::TroopRequirement());  // has no number to reach
  for (const char* quest : {"one-battle", "ten-battles", "both", "any-troop", "no-such-thing"}) {
    game.AddQuest(quest, quest);
  }
  const GameData data(std::move(game.config));
  DemoPlayer player(data);

  // Gives the percentage, with "!" added if the quest can be completed, so that one text checks
  // both.
  const auto describe = [&](std::string_view quest) {
    const auto status = player.user.Quests().GetQuestStatus(quest);
    return std::to_string(status->GetPercentageProgress()) + (status->CanComplete() ? "!" : "");
  };
  player.user.Stats().SetStat("battles", 1);
  EXPECT_EQ(describe("one-battle"), "100!");
  EXPECT_EQ(describe("ten-battles"), "10");
  // One of the two parts holds, but a combination gets no share for that: it stays at 0 until both
  // hold at three battles.
  EXPECT_EQ(describe("both"), "0");
  EXPECT_EQ(describe("any-troop"), "0");
  // A requirement the config does not know counts as fulfilled, so the quest can be completed and
  // does not stay stuck.
  EXPECT_EQ(describe("no-such-thing"), "100!");
  player.user.Stats().SetStat("battles", 3);
  EXPECT_EQ(describe("both"), "100!");
}

TEST(UserQuests, AreShownToWhomTheyConcern) {
  Game game;
  game.AddQuest("plain", "never");
  game.AddQuest("hidden", "never").hidden = true;
  game.AddQuest("of-group-2", "never").abGroups = {1, 2};
  game.AddQuest("of-group-3", "never").abGroups = {3};
  game.AddQuest("switched-on", "never").showSwitch_id = "alliancejoined";
  game.AddQuest("switched-off", "never").showSwitch_id = "other";
  game.AddQuest("after-a-battle", "never").showRequirement_id = "one-battle";
  game.AddQuest("after-ten", "never").showRequirement_id = "ten-battles";
  const GameData data(std::move(game.config));
  DemoPlayer player(data);
  // The player is in group 2, so a quest for groups 1 and 2 is shown and one for group 3 is not. A
  // quest without groups is open to everyone.
  player.user.profileExtra.tutorialGroup = 2;
  player.user.Info().SetSwitch("alliancejoined", true, false);
  player.user.Stats().SetStat("battles", 1);
  EXPECT_EQ(Ids(player.user.Quests().FindAllVisibleQuests()),
            "plain of-group-2 switched-on after-a-battle");
}

TEST(UserQuests, CanDependOnEachOther) {
  Game game;
  game.AddQuest("first", "one-battle");
  game.AddQuest("second", "three-battles").showRequirement_id = "first-claimed";
  game.AddQuest("surprise", "three-battles").showRequirement_id = "surprise-done";
  game.AddQuest("beside-first", "never").showRequirement_id = "first-active";
  // These two wait for each other to be active. Working that out must come to an end, and the
  // answer is that neither is shown.
  game.AddQuest("chicken", "never").showRequirement_id = "egg-active";
  game.AddQuest("egg", "never").showRequirement_id = "chicken-active";
  // The quest asks for its own completion, which must not run on without end either. It is shown
  // all the same, since only its requirement is circular.
  game.AddQuest("itself", "itself-done");
  game.AddQuest("witness", "first-active");
  game.Require("first-claimed", State("first", QuestStates::Claimed));
  game.Require("first-active", State("first", QuestStates::Active));
  game.Require("surprise-done", State("surprise", QuestStates::Completed));
  game.Require("egg-active", State("egg", QuestStates::Active));
  game.Require("chicken-active", State("chicken", QuestStates::Active));
  game.Require("itself-done", State("itself", QuestStates::Completed));
  const GameData data(std::move(game.config));
  DemoPlayer player(data);
  UserQuests& quests = player.user.Quests();

  EXPECT_EQ(Ids(quests.FindAllVisibleQuests()), "first beside-first itself witness");
  EXPECT_TRUE(quests.GetQuestStatus("witness")->CanComplete());
  player.user.Stats().SetStat("battles", 3);
  // At three battles first is done and no longer active, so beside-first goes, while surprise
  // appears because its own completion is what shows it.
  EXPECT_EQ(Ids(quests.FindAllVisibleQuests()), "first surprise itself witness");
  quests.GetQuestStatus("first")->Complete();
  // Being done was not enough for second. It needs first to be claimed, which Complete brings
  // about, and first stays visible even then.
  EXPECT_EQ(Ids(quests.FindAllVisibleQuests()), "first second surprise itself witness");
}

TEST(UserQuests, HaveOneStateAtATime) {
  Game game;
  game.AddQuest("claimed", "one-battle");
  game.AddQuest("done", "one-battle").hidden = true;
  game.AddQuest("active", "never").sortOrder = 2;
  // Both open quests have the same empty tag and one place is free. The higher sortOrder takes it,
  // so 2 is active and 1 counts as hidden.
  game.AddQuest("not-suggested", "never").sortOrder = 1;
  const GameData data(std::move(game.config));
  DemoPlayer player(data);
  player.user.Stats().SetStat("battles", 1);
  const UserQuests& quests = player.user.Quests();
  quests.GetQuestStatus("claimed")->Complete();

  const std::pair<std::string, QuestStates> cases[] = {
      {"claimed", QuestStates::Claimed},      {"done", QuestStates::Completed},
      {"active", QuestStates::Active},        {"not-suggested", QuestStates::Hidden},
      {"no-such-quest", QuestStates::Hidden},
  };
  for (const auto& [quest, is] : cases) {
    // Asking for all four states shows that the right one holds and that the other three do not.
    for (const QuestStates state :
         {QuestStates::Hidden, QuestStates::Active, QuestStates::Completed, QuestStates::Claimed}) {
      EXPECT_EQ(quests.IsInState(quest, state), state == is) << quest << " " << Name(state);
    }
  }
}

TEST(UserQuests, SuggestWhatIsDoneAndAFewOthersOfEachTag) {
  Game game;
  const auto add = [&](std::string id, std::string requirement, std::string tag, int32_t order) {
    auto& quest = game.AddQuest(std::move(id), std::move(requirement));
    quest.tag = std::move(tag);
    quest.sortOrder = order;
  };
  add("a1", "never", "a", 1);
  add("a9", "never", "a", 9);
  add("a-done", "one-battle", "a", 0);
  add("b5", "never", "b", 5);
  add("b-done", "one-battle", "b", 2);
  add("a-claimed", "one-battle", "a", 7);
  const GameData data(std::move(game.config));
  DemoPlayer player(data);
  player.user.Stats().SetStat("battles", 1);
  player.user.Quests().GetQuestStatus("a-claimed")->Complete();
  // Quests that are done come first and take no place from the open ones: b-done with order 2,
  // then a-done with 0. Then each tag adds its open quest with the highest order, so a9 beats a1
  // and b5 stands alone. The claimed one is left out in spite of its order of 7.
  EXPECT_EQ(Ids(player.user.Quests().GetSuggestedQuests()), "b-done a-done a9 b5");
  EXPECT_EQ(player.user.Quests().GetNumberOfClaimableQuests(), 2);
}

TEST(UserQuests, ReportProgressOnceInAWhile) {
  struct Ui : PlayerUi {
    explicit Ui(std::string& to) : log(to) {}
    void ShowQuestProgress(const config::QuestTemplate& quest) override { log += quest.id + "; "; }
    std::string& log;
  };
  Game game;
  config::RequirementQuest& unlisted = game.AddQuest("unlisted", "three-battles");
  unlisted.tag = "battle";
  // A negative order keeps the quest out of the progress shown to the player, though analytics
  // still hears of it.
  unlisted.sortOrder = -1;
  game.AddQuest("three", "three-battles").tag = "battle";
  game.AddQuest("ten", "ten-battles").tag = "battle";
  game.AddQuest("ten-more", "ten-battles").tag = "battle";
  const GameData data(std::move(game.config));
  DemoPlayer player(data);
  std::string log;
  // The interface, analytics and the changed event write into the same log, so the expected texts
  // also fix the order among them.
  player.context.ports.ui = std::make_unique<Ui>(log);
  const auto tracked = player.context.events.analytics.Subscribe(
      [&](const std::string& event, const std::map<std::string, std::string>& parameters) {
        // The first nine characters of the event name are cut off, which leaves "progress" or
        // "complete".
        log += event.substr(9) + " " + parameters.at("ig_item");
        if (parameters.contains("ig_progress")) log += " " + parameters.at("ig_progress") + "%";
        log += "; ";
      });
  const auto changed = player.user.Quests().changed.Subscribe([&] { log += "changed"; });
  // Empties the log and lets the given time pass, so each check sees just what was reported in
  // that span.
  const auto wait = [&](double seconds) {
    log.clear();
    player.context.delayed.Advance(seconds);
    return log;
  };

  // Two changes in one go are one step. Of the listed quests of a tag, the furthest is shown.
  player.user.Stats().SetStat("battles", 1);
  player.user.Stats().SetStat("battles", 2);
  // Two of three battles is 67% and two of ten is 20%. No report for one battle appears, because
  // the work waits until time advances. On screen three stands for the whole tag, since unlisted
  // is as far but is not listed.
  EXPECT_EQ(wait(0.1),
            "progress unlisted 67%; progress three 67%; progress ten 20%; progress ten-more 20%; "
            "three; changed");

  // The next report has to wait. One that is done is shown for itself.
  player.user.Stats().SetStat("battles", 3);
  EXPECT_EQ(wait(4.9), "");
  // Together with the 4.9 seconds before, this makes 5 since the last report. Both finished quests
  // are shown, even unlisted, and then the furthest of the open ones. Ten and ten-more are level
  // at 30%, and the first of them is taken.
  EXPECT_EQ(wait(0.1),
            "complete unlisted; progress unlisted 100%; complete three; progress three 100%; "
            "progress ten 30%; progress ten-more 30%; unlisted; three; ten; changed");

  // A step back is none.
  player.user.Stats().SetStat("battles", 2);
  // Not even the changed event comes when progress falls from 3 to 2 battles.
  EXPECT_EQ(wait(10), "");
}

TEST(UserQuests, KeepWhatWasClaimed) {
  Game game;
  game.AddQuest("one", "one-battle");
  const GameData data(std::move(game.config));
  DemoPlayer player(data);
  std::string achievements;
  // The subscription has to be in place before the profile is read, because reading it is what
  // raises the event.
  const auto earned = player.context.events.achievementEarned.Subscribe(
      [&](const config::QuestTemplate& quest) { achievements += quest.id; });

  model::PlayerTO to;
  to.completedQuests = {{"of-older-config", 5}, {"one", 6}};
  player.user.PopulateFromTO(to, false);
  EXPECT_TRUE(player.user.Quests().IsQuestCompleted("one"));
  // The quest unknown to this config earns nothing, as there is no template to pass along.
  EXPECT_EQ(achievements, "one");
  const auto written = player.user.PopulateToTO().completedQuests;
  // The unknown quest is still written back, with its data and place unchanged, so a save under
  // this config does not lose it.
  ASSERT_EQ(written.size(), 2u);
  EXPECT_TRUE(veskel::Equal(written[0], to.completedQuests[0]));
  EXPECT_TRUE(veskel::Equal(written[1], to.completedQuests[1]));
}

TEST(UserQuests, ListTheFurthestOfEachUpgradePath) {
  Game game;
  // Upgrade path and tag together make a group, so "path" with a tag and "path" without one are
  // two groups. At one battle a goal of three stands at 33% and a goal of ten at 10%.
  const struct {
    const char *id, *requirement, *upgradePath, *tag;
  } quests[] = {
      {"behind", "ten-battles", "path", "tag"}, {"ahead", "three-battles", "path", "tag"},
      {"level", "three-battles", "path", ""},   {"tagged", "ten-battles", "", "tag"},
      {"claimable", "one-battle", "path", ""},  {"claimed", "one-battle", "path", ""},
      {"single", "ten-battles", "", ""},
  };
  for (const auto& [id, requirement, upgradePath, tag] : quests) {
    config::RequirementQuest& quest = game.AddQuest(id, requirement);
    quest.upgradePath = upgradePath;
    quest.tag = tag;
  }
  const GameData data(std::move(game.config));
  DemoPlayer player(data);
  player.user.Stats().SetStat("battles", 1);
  model::CompletedQuestTO claimed;
  claimed.id = "claimed";
  player.user.Quests().AddCompletedQuest(claimed);

  // Ahead beats behind with 33% to 10%, and claimable beats level with 100% to 33%. Claimed has
  // also reached its goal, but gives way to the one that can still be claimed. Single and tagged
  // are alone in their groups.
  EXPECT_EQ(Ids(player.user.Quests().FindAllVisibleQuestsPerUpgradePath()),
            "claimable single ahead tagged");
}

}  // namespace
}  // namespace vorn
