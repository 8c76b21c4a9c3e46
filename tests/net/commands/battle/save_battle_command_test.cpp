/*
 * Follows a PvP battle into its save: what the player wins or loses, what the request carries, and
 * how the server's answer is taken. BattleClient supplies the opponent and the world; a landing
 * queues the payment, and the end of the fight or a retreat applies the outcome to the user and
 * queues the save. Wars and tournaments change what a result costs or scores. The last test
 * applies the queued requests to a second player and expects the same profile.
 */
#include "net/commands/battle/save_battle_command.h"

#include <gtest/gtest.h>

#include "config/operations/battle_results.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/battle/battle_outcome.h"
#include "model/battle/battle_payments.h"
#include "model/contests/contest_fixture.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/war_stages.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_stats.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_records.h"
#include "net/commands/battle/battle_client.h"

namespace vorn {
namespace {

using config::ResourceType;

// With a boost, and a streak of 2 before it.
void WinWithABoost(BattleClient& client) {
  client.User().Records().battleStreak = 2;
  // Two are owned and one is used below, so a count of 1 must remain.
  client.User().Boosts().AddBoost("sunfall", 2);
  client.Attack();
  client.Deploy();
  // No tick of its own is needed: the first one of FightToTheEnd takes the input up.
  client.world->InputProvider()->AddBoostDeploy(10, 10, *client.Data().GetBoostById("sunfall"));
  client.FightToTheEnd();
}

TEST(SaveBattleCommand, AWinBringsLootHonourRewardsAndExperience) {
  BattleClient client;
  UserProfile& user = client.User();
  const int32_t premium = client.Stock(ResourceType::Premium);
  WinWithABoost(client);

  // The start stock, the 300 raided from the till and the 50 of the opponent's winResources.
  EXPECT_EQ(client.Stock(ResourceType::Gold), 100 + 300 + 50);
  EXPECT_EQ(client.Stock(ResourceType::Honour), 20 + 10);
  // The 7 come from the rewards of the battle zone, and are the one entry in the saved rewards
  // below.
  EXPECT_EQ(client.Stock(ResourceType::Premium), premium + 7);
  EXPECT_EQ(user.Boosts().GetOwnedBoosts().at(0).count, 1);
  EXPECT_EQ(user.Records().battleStreak, 3);
  EXPECT_EQ(user.Stats().GetStat("battle-best-streak"), 3);
  EXPECT_EQ(user.Stats().GetStat("offence-won"), 1);
  // Counts the raided gold alone, without the 50 that were won.
  EXPECT_EQ(user.Stats().GetStat("gold-raided"), 300);
  // 30 for the keep and 4 for the till, at the zone's multiplier of 1.
  EXPECT_EQ(user.Troops().GetTroopLevelByUpgradePathId("lum-vanguard")->xp, 34);
  EXPECT_FALSE(
      CanTroopBeUsed(user.Troops(), client.Data().GetTroopUpgradePathById("lum-vanguard")));

  const auto saved = *client.Last().reqSaveBattle;
  EXPECT_EQ(saved.rewards.size(), 1u);
  // Taken over from the opponent's villageSnapshotTimestamp.
  EXPECT_EQ(saved.battleResult->snapshotTimestamp, 77);
  EXPECT_TRUE(veskel::Equal(user.Records().recentAttacks.at(0), *saved.battleResult));

  const AnalyticsParameters victory = client.Tracked("pvp.victory").at(0);
  EXPECT_EQ(victory.at("pv_node"), "2");
  // The level of the keep, the base's castle, in the config.
  EXPECT_EQ(victory.at("pv_defender_hq_level"), "4");
  EXPECT_EQ(victory.at("pv_contest_type"), "PvP");
  EXPECT_EQ(client.Tracked("boost.use").at(0).at("ig_item"), "sunfall");
  std::string collected;
  for (const AnalyticsParameters& event : client.Tracked("ig.collect")) {
    collected += event.at("ig_item_currency_type") + " " + event.at("ig_item_quantity") + ", ";
  }
  // Matched as a beginning only, so the amount of mana and anything after it are left open.
  EXPECT_TRUE(collected.starts_with("Honour 10, Gold 350, Gold 300, Alloy 0, Mana ")) << collected;
}

TEST(SaveBattleCommand, ADefeatCostsHonourAndOutsideAWarTheStreak) {
  for (const bool war : {false, true}) {
    BattleClient client;
    client.User().Records().battleStreak = 2;
    // Made by hand rather than through Search, because it must be set up either for a war or for
    // the zone before the world takes it.
    auto setup = PVPWorldSetup::Create(client.Online().Host(),
                                       FromText<commands::PlayerToAttackTO>(kTillOwner));
    war ? setup->SetUpForWar("n1") : setup->PrepRewards(client.Zone());
    client.Enter(std::move(setup));
    client.Deploy();
    client.Retreat();

    const auto saved = *client.Last().reqSaveBattle;
    EXPECT_TRUE(saved.rewards.empty());
    // The opponent's lossResources apply outside a war, where 20 - 3 = 17 honour remain and the
    // streak falls from 2 to 0. In a war both stay as they were.
    EXPECT_EQ(saved.battleResult->attackerHonourChange, war ? 0 : -3);
    EXPECT_EQ(client.Stock(ResourceType::Honour), war ? 20 : 17);
    EXPECT_EQ(client.User().Records().battleStreak, war ? 2 : 0);
    EXPECT_EQ(client.Tracked("pvp.lost").at(0).at("pv_contest_type"),
              war ? "KingdomLeague" : "PvP");
  }
}

TEST(SaveBattleCommand, AWinOnAWarsNodeScores) {
  BattleClient client({.moreConfig = std::string(kContestsConfig)});
  UserProfile& user = client.User();
  user.clide = "me";
  user.JoinAlliance(client.Context().Alliances().GetOrCreate("amber", "Amber"), nullptr);
  user.Contests().PopulateFromTOs(
      {ContestState("war", "fight", client.Context().Now(), kWarProgress)});
  auto setup = PVPWorldSetup::Create(client.Online().Host(),
                                     FromText<commands::PlayerToAttackTO>(kTillOwner));
  setup->SetUpForWar("gate");
  // The setup is made by hand, so the war has to be told of the attack as well, with the same node
  // id and before the fight can score.
  user.Contests().War().OnPlayerStartAttackNode("gate");
  client.Enter(std::move(setup));
  client.Deploy();
  client.FightToTheEnd();
  EXPECT_EQ(user.Contests().War().FindPlayerProgress()->points, 3 * 5) << "at the first strike";
}

TEST(SaveBattleCommand, TheLastFightOfATournamentStillCountsAsOne) {
  BattleClient client({.moreConfig = std::string(kContestsConfig)});
  UserProfile& user = client.User();
  // The user's own clide is spliced into the progress, so that the one remaining fight belongs to
  // this player.
  user.Contests().PopulateFromTOs({ContestState(
      "cup", "fight", client.Context().Now(),
      "ptProgress { ptProgressItems { fightsRemaining: 1 player { profile { clide: '" + user.clide +
          "' } } } }")});
  client.Attack();
  client.Deploy();
  client.Retreat();
  // The battle has used up the last fight, and still its event below must name the tournament. The
  // label can't depend on fights being left afterwards.
  EXPECT_EQ(user.Contests().PersonalTournament().Progresses().at(0).fightsRemaining, 0);
  const AnalyticsParameters lost = client.Tracked("pvp.lost").at(0);
  EXPECT_EQ(lost.at("pv_contest_type"), "PersonalTournament");
  EXPECT_EQ(lost.at("pv_contest"), "cup");
}

TEST(ApplyAttackOutcome, AddsTheEventPointsOfTheRecord) {
  TestClient client;
  client.User().EventPoints().SetPoints(5);
  // Called without a battle, and with empty gains, so the record's own delta is all that counts: 5
  // + 7 = 12.
  ApplyAttackOutcome(client.User(), FromText<model::BattleResultTO>("deltaEventPoints: 7"), {});
  EXPECT_EQ(client.User().EventPoints().EventPoints(), 12);
}

TEST(SaveBattleCommand, GoesOutAtOnceAndIsConfirmedAlsoWhenItsWorldIsGone) {
  for (const bool gone : {false, true}) {
    BattleClient client;
    client.Attack();
    // Clears the queue before the landing, so what is left at the end is the payment and the save.
    client.Flush();
    client.Deploy();
    client.Retreat();
    EXPECT_EQ(client.Director().saveState, BattleSaveState::Saving);
    // Destroys the director while its save is still on the way; the answer must then be handled
    // without it.
    if (gone) client.world.reset();

    // From here on the server answers by itself as the frames run, without a Flush.
    client.server.answering = true;
    client.RunFrames(20);  // a third of the time that other commands wait
    EXPECT_TRUE(client.Queued().empty());
    // The test for gone comes first, as Director() would otherwise dereference the null world.
    EXPECT_TRUE(gone || client.Director().saveState == BattleSaveState::Saved);
  }
}

TEST(SaveBattleCommand, ItsRequestsAloneMakeTheSamePlayerAsTheBattle) {
  std::vector<VornServiceReq> requests;
  std::string afterTheBattle;
  DateTime when;
  {
    BattleClient client;
    WinWithABoost(client);
    // Nothing was flushed since the battle began, so the payment is still at the front and the
    // save at the back.
    requests = client.Queued();
    afterTheBattle = veskel::ToJson(client.User().PopulateToTO());
    when = client.Context().Now();
  }

  BattleClient server;
  UserProfile& user = server.User();
  // The second client gets the clock of the first, since times such as those of the used troops
  // are part of the profile compared below.
  server.Context().now = [when] { return when; };
  // Streak and boosts must start as in WinWithABoost, or the two profiles would differ for that
  // reason alone.
  user.Records().battleStreak = 2;
  user.Boosts().AddBoost("sunfall", 2);
  const auto& payment = *requests.front().payForBattle;
  ApplyBattlePayment(user, payment.battleType, &payment.spendResource.at(0));
  const auto& saved = *requests.back().reqSaveBattle;
  ApplyAttackOutcome(user, *saved.battleResult,
                     {.stolen = GetRaidedResources(*saved.battleResult),
                      .resources = FromText<commands::PlayerToAttackTO>(kTillOwner).winResources,
                      .rewards = saved.rewards,
                      .advancesStreak = true});
  // Compares the whole profile as JSON, so a change that the battle makes but the requests don't
  // carry shows up here.
  EXPECT_EQ(veskel::ToJson(user.PopulateToTO()), afterTheBattle);
}

}  // namespace
}  // namespace vorn
