/*
 * Checks how donations and server statuses move alliance projects along, and what a finished
 * project gives. The projects all belong to the one upgrade path "hall" from AllianceGame, whose
 * levels 1 to 3 follow each other. Statuses come in through PopulateFromTO or UpdateFromTO, and
 * the tests read back the level reached, the next one, perks, fame and the user's cooldown. Tests
 * that need a fresh or altered game build their own AlliancePlayer in place of the fixture.
 */
#include "model/alliance/alliance_projects.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_player.h"
#include "model/alliance/role_bonus.h"
#include "model/profile/player_perks.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

class AllianceProjectsTest : public testing::Test, public AlliancePlayer {
 protected:
  AllianceProjects& projects = alliance.Projects();
};

TEST(AllianceProjects, PairsTheLevelReachedWithTheNext) {
  // An empty id stands for a null status: nothing reached yet, or no level left to reach.
  struct Case {
    std::vector<model::AllianceProjectStatusTO> statuses;
    std::string current, next;
  };
  // An unfinished "hall-3" implies that "hall-2" was reached, even if the list does not say so.
  // Unknown templates are ignored.
  const Case cases[] = {
      {{}, "", "hall-1"},
      {{{.projectTemplateId = "hall-1"}, {.projectTemplateId = "unknown"}}, "", "hall-1"},
      {{{.projectTemplateId = "hall-1", .completed = true}}, "hall-1", "hall-2"},
      {{{.projectTemplateId = "hall-3"}, {.projectTemplateId = "hall-1"}}, "hall-2", "hall-3"},
      {{{.projectTemplateId = "hall-3", .completed = true}}, "hall-3", ""},
  };
  const auto id = [](const AllianceProjectStatus* status) {
    return status ? status->Template().id : "";
  };
  for (const Case& test : cases) {
    // A new player for each case keeps the statuses of one case out of the next.
    AlliancePlayer player;
    AllianceProjects& projects = player.alliance.Projects();
    projects.PopulateFromTO(test.statuses);
    // The three projects share an upgrade path, so there is one pair, at index 0.
    const auto pair = projects.GetProjectStatusPairs().at(0);
    EXPECT_EQ(id(pair.current), test.current);
    EXPECT_EQ(id(pair.next), test.next);
    // The path's current status is the level to work on next; once the top level is complete, it
    // is that one.
    EXPECT_EQ(projects.FindOrCreateCurrentStatusByUpgradePath("hall"),
              pair.next ? pair.next : pair.current);
  }
}

TEST_F(AllianceProjectsTest, OnlyALiveCompletionGivesPerksAndFame) {
  alliance.Perks().Add(Data(), {"hall-1"});
  const model::AllianceProjectStatusTO done = {.projectTemplateId = "hall-2", .completed = true};
  projects.UpdateFromTO(done, NotificationPeriod::AtSync);
  EXPECT_EQ(alliance.info.level, 1);
  projects.UpdateFromTO(done, NotificationPeriod::Live);
  // The project's 10 fame points are added to the starting level: 1 + 10 = 11. The sync before it
  // added nothing.
  EXPECT_EQ(alliance.info.level, 11);
  // The new level's perk takes the place of "hall-1" and is not added beside it.
  EXPECT_EQ(user.Perks().GetIds(), std::vector<std::string>{"hall-2"});
}

TEST(AllianceProjects, AFinishedOneTellsWhatItGivesARole) {
  config::GameConfig game = AllianceGame();
  config::RequirementCombinator officersOfRank;
  officersOfRank.id = "ranked-officers";
  officersOfRank.requirements_id = {"is-officer", "rank"};
  game.requirements.emplace_back(officersOfRank);
  config::ValueModifierPerk perk;
  perk.id = "tithe";
  perk.requirement_id = "ranked-officers";
  perk.perkType = config::PerkModifierType::OffensiveGoldBonus;
  perk.value = 0.05f;
  game.perks.emplace_back(perk);
  // Index 1 is "hall-2", since the levels are added in order from 1.
  game.allianceProjects[1].perks_id = {"hall-2", "tithe"};
  // Declared before the player, so that it outlives him.
  const GameData data(std::move(game));
  AlliancePlayer player(data);
  const auto bonus = [&](const char* role) {
    return GetRoleBonusDescription(player.alliance, *GetRole(data, role));
  };
  player.alliance.Projects().PopulateFromTO({{.projectTemplateId = "hall-2"}});
  EXPECT_EQ(bonus("officer"), "");
  player.alliance.Projects().PopulateFromTO({{.projectTemplateId = "hall-2", .completed = true}});
  // The value 0.05 is shown as +5%. The perk "hall-2", which has no role requirement, does not
  // appear in the text.
  EXPECT_EQ(bonus("officer"), "offensivegoldbonus +5%");
  EXPECT_EQ(bonus("king"), "");
}

TEST_F(AllianceProjectsTest, TheUserGivesWaitsAndCompletes) {
  context.device.resolve = [](const auto&) { return true; };  // the cooldown is on
  projects.PopulateFromTO(
      {{.projectTemplateId = "hall-1",
        .totalDonated = 40,
        .donations = {{.clide = "bo", .donated = 40, .lastDonationTimestamp = 1}}}});
  AllianceProjectStatus& hall = *projects.FindStateByTemplateId("hall-1");
  int completions = 0;
  const Subscription subscription = hall.completed.Subscribe([&] { ++completions; });
  // Only bo has given so far, and his donation does not start the user's cooldown.
  EXPECT_TRUE(projects.IsReadyForDonation(hall.Template()));

  hall.AddMyDonation(40);
  // 40 from bo and 40 from ada make 80 of 100.
  EXPECT_FLOAT_EQ(hall.Progress(), 0.8f);
  EXPECT_EQ(hall.GetSortedDonations().at(1).clide, "ada");  // as much, but later
  now += 60s;
  // The wait is 60 seconds inclusive; donating is possible again only after that.
  EXPECT_FALSE(projects.IsReadyForDonation(hall.Template()));
  now += 1ms;
  EXPECT_TRUE(projects.IsReadyForDonation(hall.Template()));

  // The first 20 reaches 100 and completes the hall. The second goes beyond the goal and must not
  // announce completion again.
  hall.AddMyDonation(20);
  hall.AddMyDonation(20);
  EXPECT_TRUE(projects.IsComplete(hall.Template()));
  EXPECT_EQ(completions, 1);
}

}  // namespace
}  // namespace vorn
