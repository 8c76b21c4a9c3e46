/*
 * Covers the search for an opponent, from the request to the battle that is set up from the reply.
 * Execute() sends the search and gives a result that finishes later; MakeWorldSetup() then turns
 * this result into a battle, and it is at that point that the player pays and the start is
 * tracked. If there is no opponent or no connection, no setup is made and nothing is charged.
 * Mocked play invents the opponent on the client, and a guard keeps searches from following each
 * other too quickly.
 */
#include "net/commands/battle/attack_player_command.h"

#include <gtest/gtest.h>

#include "model/profile/player_stats.h"
#include "model/rewards/user_records.h"
#include "net/commands/battle/battle_client.h"
#include "net/commands/battle/offline_attack.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"

namespace vorn {
namespace {

using config::BattleType;
using config::ResourceType;

TEST(FindPlayerToAttack, AsksWithTheSquadAndPaysOnlyForAnOpponent) {
  BattleClient client;
  // The streak shows up again as the battle stage in the request and as the node in analytics.
  client.User().Records().battleStreak = 2;
  const int32_t stones = client.Stock(ResourceType::Stones);
  FindPlayerToAttackPvPCommand command(client.Online(), client.Zone());
  EXPECT_EQ(command.RecommendedPower(), 250);

  const VornServiceResult result = command.Execute();
  EXPECT_TRUE(client.LastIsRemoteCall());
  const auto search = *client.Last().findPlayerToAttack;
  EXPECT_EQ(search.battleStage, 2);
  EXPECT_EQ(search.battleZoneId, "tills");
  EXPECT_EQ(search.clientFindTime, client.Online().NowMs());
  EXPECT_EQ(search.battleSetup->troops.size(), 3u);
  client.Answer("findPlayerToAttack { playerToAttack {" + kTillOwner + "} }");
  // An opponent has been found, but the stones are not touched until the setup is made.
  EXPECT_EQ(client.Stock(ResourceType::Stones), stones);

  // Builds the battle and also queues the payment, so calling it is more than reading the result.
  const auto setup = command.MakeWorldSetup(result);
  ASSERT_TRUE(setup);
  EXPECT_EQ(setup->Defender()->name, "Ada");
  EXPECT_EQ(setup->rewards.winningRewards.size(), 1u);
  EXPECT_EQ(client.Last().payForBattle->battleId, "b7");
  EXPECT_EQ(client.Last().payForBattle->stoneHarvestTime, client.Online().NowMs())
      << "the stock was full until now";
  const AnalyticsParameters start = client.Tracked("pvp.start").at(0);
  EXPECT_EQ(start.at("defender_troops"), "[vor-cinder-1]");
  EXPECT_EQ(start.at("pv_node"), "2");
  // The defender has no alliance, so the parameter is left out instead of being sent empty.
  EXPECT_FALSE(start.contains("pv_defender_alliance_id"));
}

TEST(FindPlayerToAttack, CostsWhatItsZoneOrElseTheGameSays) {
  // "tills" and "fair" have prices of their own, 2 and 3, while "NA" falls back to the game's 1.
  // With battle stones switched off the cost is 0 in either case.
  const struct {
    std::string zone;
    bool stonesOn;
    int32_t cost;
    BattleType type;
    const char* stat;
  } cases[] = {{"tills", true, 2, BattleType::BTPvP, "pvp-start"},
               {"fair", true, 3, BattleType::BTPointEvent, "point-event-start"},
               {"NA", true, 1, BattleType::BTPvP, "pvp-start"},
               {"tills", false, 0, BattleType::BTPvP, "pvp-start"},
               {"NA", false, 0, BattleType::BTPvP, "pvp-start"}};
  for (const auto& test : cases) {
    SCOPED_TRACE(test.zone + (test.stonesOn ? "" : ", free"));
    BattleClient client(
        {.editConfig = [&](auto& game) { game.featureFlags->battleStones = test.stonesOn; }});
    const GameData& data = client.Data();
    // An event zone is passed by reference and an ordinary one as the lookup returns it, which
    // selects different constructors.
    auto command = test.zone == "fair"
                       ? FindPlayerToAttackPvPCommand(client.Online(),
                                                      *data.GetEventBattleZoneConfigById("fair"))
                       : FindPlayerToAttackPvPCommand(client.Online(),
                                                      data.GetBattleZoneConfigById(test.zone));
    EXPECT_EQ(command.GetBattleZoneId(), test.zone);
    // A free search has no cost object at all, so the pointer is checked first.
    EXPECT_EQ(command.Cost() ? command.Cost()->amount : 0, test.cost);

    const int32_t stones = client.Stock(ResourceType::Stones);
    // The command is moved into the search, so everything asked of it has to come before this.
    ASSERT_TRUE(client.Search(std::move(command)));
    // The search has already reached the server, whereas the payment is still the last request in
    // the queue.
    EXPECT_EQ(client.server.Received().back().findPlayerToAttack->battleType, test.type);
    EXPECT_EQ(client.Last().payForBattle->battleType, test.type);
    // A free battle is reported as well, with nothing in its list of spent resources.
    EXPECT_EQ(client.Last().payForBattle->spendResource.size(), test.cost > 0 ? 1u : 0u);
    EXPECT_EQ(client.Stock(ResourceType::Stones), stones - test.cost);
    EXPECT_EQ(client.User().Stats().GetStat(test.stat), 1);
  }
}

TEST(FindPlayerToAttack, ComesToNothingWithoutAnOpponentOrAConnection) {
  // The null stands for a lost connection. The cast is needed because the list must have a single
  // element type.
  for (const char* reply : {"", "findPlayerToAttack {}", static_cast<const char*>(nullptr)}) {
    BattleClient client;
    FindPlayerToAttackPvPCommand command(client.Online(), client.Zone());
    const VornServiceResult result = command.Execute();
    reply ? client.Answer(reply) : client.GoOffline();
    // The result finishes in all three cases, so whoever waits for it is not left hanging.
    ASSERT_TRUE(result.Finished());
    EXPECT_EQ(result.Offline(), !reply);
    EXPECT_FALSE(command.MakeWorldSetup(result));
    EXPECT_TRUE(client.Queued().empty());
  }
}

TEST(FindPlayerToAttack, MockedItIsAgainstTheSavedLevelOrOnesOwnBase) {
  // No campaign level is called "default", so the player attacks a copy of his own base;
  // "ridge-camp" is looked up and supplies the layout and loot.
  for (const std::string level : {"default", "ridge-camp"}) {
    BattleClient client({.start = Start::Mocked});
    client.settings.savedVillageName.Set(level);
    const int32_t stones = client.Stock(ResourceType::Stones);
    client.Enter(client.Search(FindPlayerToAttackPvPCommand(client.Online(), client.Zone())));

    const WorldSetup& setup = client.world->Setup();
    const config::CampaignLevel* saved = client.Data().GetCampaignLevelById(level);
    EXPECT_TRUE(veskel::Equal(
        setup.layout, saved ? *saved->layout : *client.User().PopulateToTO().villageLayout));
    EXPECT_EQ(setup.FindTotalResourceGivenToRaid(ResourceType::Gold),
              saved ? saved->loot.at(0).amount : 100);
    // Mocked battles cost the zone's 2 stones as well.
    EXPECT_EQ(client.Stock(ResourceType::Stones), stones - 2);
    EXPECT_TRUE(client.Director().UserOnAttack());
    EXPECT_FALSE(client.Director().UserOnDefense());

    client.Deploy();
    // Retreating ends the battle, which puts it among the recent attacks read next.
    client.Retreat();
    const model::BattleResultTO& attack = client.User().Records().recentAttacks.at(0);
    EXPECT_EQ(attack.defenderClide, "FAKE FAKE");
    client.Pass(std::chrono::seconds(1));
    EXPECT_NE(MakeOfflineBattle(client.Online())->battleId, attack.battleId)
        << "the battle log tells them apart by it";
  }
}

// 2.9 is 1.9 seconds after the allowed start at 1 and is refused; 3 is exactly two seconds after
// it and passes. The refused try does not start the wait again, or 3 would be too soon.
TEST(SearchGuard, RefusesAStartWithinTwoSecondsOfTheLastThatItAllowed) {
  const CapturedLog log;
  SearchGuard guard;
  EXPECT_TRUE(guard.MayStart(1));
  EXPECT_FALSE(guard.MayStart(2.9f));
  EXPECT_TRUE(guard.MayStart(3));
}

}  // namespace
}  // namespace vorn
