/*
 * Sends batches of requests to the game service and checks its replies, the stored account and
 * what the client then shows. Some tests let the client's own commands fill a batch and flush it,
 * others write the requests as text or apply them to the service directly. The account lives on
 * the server side and the client has its own copy of the player, so the two can be made to differ
 * on purpose; a new login brings the client back to the stored state. Later tests add a second
 * stored player for names, leaderboards and visits.
 */
#include "gateway/game/game_service.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "gateway/game/request_limits.h"
#include "gateway/game/served_client.h"
#include "model/context/player_actions.h"
#include "model/rewards/user_records.h"
#include "net/commands/home/resource_commands.h"
#include "net/commands/profile/player_commands.h"
#include "net/commands/rewards/promo_codes.h"
#include "net/commands/session/sync_commands.h"

namespace vorn {
namespace {

using commands::RespStatus;
using config::ResourceType;
using namespace std::chrono_literals;

// A batch is kept as a whole or not at all. The promo code in front is valid by itself, so an
// account with unchanged bytes shows that steps taken before the failing one are undone too.
TEST(GameService, ABatchWithARequestThatCannotBeKeptChangesNothing) {
  ServedClient client;
  const std::string before = veskel::ToBytes(client.account);
  const char* const misfits[] = {
      "type: ReqRepType_BuyBuilding",  // without its body
      "type: ReqRepType_FinishBuilding finishBuilding { buildingId: 1 }",
      "type: ReqRepType_UpgradeTroop upgradeTroop { troopIdBefore: 'nobody' }",
      "type: ReqRepType_FinishTroopStage finishTroopStage { troopIdBefore: 'lum-beacon-1' }",
      "type: ReqRepType_FinishRankUpCombiner finishRankUpCombiner { combinerId: 'lum-zenith' }",
      "type: ReqRepType_FinishRankUpCombiner finishRankUpCombiner { combinerId: 'vor-nadir' }",
      "type: ReqRepType_FuseCores fuseCores { targetPowerCoreId: 'none' }",
      "type: ReqRepType_PlayerLevelUp playerLevelUp { levelAfter: 5 }",
      "type: ReqRepType_NameVillage reqNameVillage { villageName: 'Ada' }",  // he has no change
      "type: ReqRepType_ClaimReward claimReward { rewardId: 'none' }",
      ("type: ReqRepType_ConsumeInventoryChest consumeInventoryChest { reward {"
       "  [com.tavrin.vorn.config.chestReward] { chestId_id: 'copper-crystal' } } }"),
      "type: ReqRepType_PayForBattle payForBattle { battleId: 'none' }",
      "type: ReqRepType_SaveBattle reqSaveBattle { battleResult { attackerWon: true } }",
  };
  // Made a std::string here, since the text in front of it is a literal and two C strings can't be
  // joined with +.
  for (const std::string misfit : misfits) {
    const commands::BatchResp reply = client.Send(
        "requests { type: ReqRepType_RedeemPromoCode redeemPromoCode { code: 'OSTVALE' } }"
        "requests {" +
        misfit + "}");
    EXPECT_EQ(reply.status, RespStatus::SERVER_ERROR) << misfit;
    EXPECT_NE(reply.errorMessage, "");
    EXPECT_TRUE(reply.responses.empty());
    EXPECT_EQ(veskel::ToBytes(client.account), before) << misfit;
  }
}

TEST(GameService, WhoHasScoredInAnEventIsNotShutOutWhenItsRequirementsRise) {
  ServedClient client;
  // The request names no config version, so the reply carries the live config, made out for this
  // player.
  const auto requirements = [&] {
    const auto reply = client.Send("requests { type: ReqRepType_Poll poll {} }");
    return reply.liveConfig->pointsEvents.at(0).participationRequirements.size();
  };
  EXPECT_EQ(requirements(), 1u);
  // Points in the event are enough to lift its requirement for this player: one before, none
  // after.
  client.account.eventPoints = {{"ember-hunt", 58}};
  EXPECT_EQ(requirements(), 0u);
}

// Sent with an empty request. Only steps that name something of the player's own fail their batch:
// the client has taken them already, and he can't have.
TEST(GameService, OnlyAnImpossibleStepFailsItsBatch) {
  // In the ascending order of the type numbers, with a space after each name, as the loop below
  // puts the refused ones together. A new step has to be entered at its place in that order.
  const std::string steps =
      "SaveBattle BuyBuilding UpgradeBuilding FinishBuilding PayToSkipBuilding BuyResource "
      "HarvestResource ClaimReward SetPersonalFlag NameVillage CompleteQuest PayForBattle "
      "ChargeBuilding StartCampaignBattle SaveCampaignBattle StashReward ConsumeInventory "
      "RecordOngoingBattleStart RecordOngoingBattleInput SelectFaction UpgradeTroop "
      "UpgradeTroopStage FinishTroopStage PayToSkipTroopStage PlayerLevelUp AssignTroopToBuilding "
      "SwitchBuildingVariant UpgradeTechnique ClaimTutorialGift PayToSkipTroopReturnTime "
      "ConsumeInventoryChest UnlockCombiner PayToSkipUnlockCombiner LevelUpCombiner RankUpCombiner "
      "FinishRankUpCombiner FinishLevelUpCombiner ActivateCombinerLab AssignPowerCoreToBuilding "
      "AssignPowerCoreToTroop FuseCores RemoveExpiredPowerCore SaveRaid ";
  ServedClient client;
  std::string emptyBodies;
  // Writes an empty body for each field from 50 to 249 in the protobuf wire format: the tag, then
  // a length of zero. The tag is the field number shifted by three, with wire type 2 for
  // length-delimited values. These tags lie between 402 and 1994 and so take two varint bytes, the
  // first with its high bit set. Field 50 gives 402, written as 0x92 0x03.
  for (uint32_t field = 50; field < 250; ++field) {
    const uint32_t tag = field << 3 | 2;
    emptyBodies += {static_cast<char>(tag | 0x80), static_cast<char>(tag >> 7), '\0'};
  }
  auto request = veskel::FromBytes<VornServiceReq>(emptyBodies);
  // Makes sure that the bodies have really been read. Without them the requests would be refused
  // for lacking a body, and the list would say nothing about the steps.
  ASSERT_TRUE(request.reqGetCMS && request.assignCombinerToBuilding);
  std::string refused;
  for (int type = 0; type < 250; ++type) {
    request.type = static_cast<ReqRepType>(type);
    // Numbers without a name are gaps in the enum.
    if (Name(request.type).empty()) continue;
    request.timestamp = client.Online().NowMs();
    // Fresh copies for each type, so that no request meets what an earlier one has left behind.
    gateway::Account account = client.account;
    gateway::Society society = client.society;
    const auto reply = client.service.Apply(account, society, {.requests = {request}});
    if (reply.status != RespStatus::OK) refused += std::string(Name(request.type)) + " ";
  }
  EXPECT_EQ(refused, steps);
}

TEST(GameService, KeepsItsOwnStockAndLogsWhereTheClientsDiffers) {
  ServedClient client;
  // Changed at the client only, so the two sides disagree before the purchase. Both then add the 7
  // bought: 5007 at the client and 1007 on the server, which logs the difference and keeps its own
  // number.
  client.User().resources.Set(ResourceType::Gold, 5000);
  BuyResourceCommand::CreateAndEnqueue(client.Online(), {ResourceType::Gold, 7},
                                       {ResourceType::Premium, 1}, "", "");
  client.Flush();
  EXPECT_EQ(client.TakeComplaints(),
            "Warn game: Stocks differ after BuyResource of player-1: Gold is 1007 here and 5007 at "
            "the client\n");
  // The login replaces the client's stock with the server's.
  client.LogInAgain();
  EXPECT_EQ(client.User().resources.Get(ResourceType::Gold), 1007);
}

TEST(GameService, OfTwoCombinerLabsTheOneThatWasPaidCounts) {
  ServedClient client;
  model::PlayerTO& player = *client.account.player;
  // Two labs stand in the village, and the request doesn't say which one it means. Only its cost
  // can tell them apart.
  player.villageLayout->entities.at(4).entityId = "combiner-lab-1";
  player.villageLayout->entities.at(5).entityId = "combiner-lab-2";
  player.combinerLevels.Ensure().levels = {
      {.combinerId = "lum-zenith", .playerHasUnlocked = true, .starRank = 2}};
  client.Ask(R"(type: ReqRepType_ActivateCombinerLab activateCombinerLab {
      combinerId: "lum-zenith" activationTime: 1000 cost { type: ResourceType_Kelmite amount: 80 } })");
  // The activation time of 1000 ms plus twenty minutes, 1,201,000 ms in all.
  EXPECT_EQ(client.account.player->combinerLevels->activationEndTime, 1000 + 20 * 60'000);
}

TEST(GameService, TellsOfARewardOnceInASessionAndInEachUntilItIsTaken) {
  ServedClient client;
  // Polls, then applies the batch just sent a second time, directly at the service, to read the
  // notifications in its reply.
  const auto toldAtNextPoll = [&] {
    PollCommand::Request(client.Online());
    client.Flush();
    return client.service.Apply(client.account, client.society, client.server.batches.back())
        .onlineNotifications;
  };
  RedeemPromoCode::Send(client.Online(), "OSTVALE");
  client.Flush();
  EXPECT_EQ(client.User().Records().recentRewards.size(), 2u);
  // The client already knows of both rewards from the flush that redeemed the code, so this
  // session isn't told again.
  EXPECT_TRUE(toldAtNextPoll().empty());

  client.Context().Actions().ClaimReward(client.User(), client.User().Records().recentRewards[0],
                                         {});
  client.Flush();
  client.LogInAgain();
  // Of the two rewards one was claimed. The new session is told of the other, and again only once.
  EXPECT_EQ(client.User().Records().recentRewards.size(), 1u);
  EXPECT_EQ(client.User().resources.Get(ResourceType::Premium), 150);
  EXPECT_TRUE(toldAtNextPoll().empty());
}

TEST(GameService, SendsTheLiveConfigToAClientThatHasAnother) {
  ServedClient client;
  const auto firstOfferEnds = [&] {
    return static_cast<int64_t>(client.Context().Live().timeLimitedBundles.at(0).endTime);
  };
  // In milliseconds, with five seconds of tolerance for the time between setting up the service
  // and asking.
  EXPECT_NEAR(firstOfferEnds() - client.Online().NowMs(), TimeSpan(48h).count(), 5000);
  const std::string version = client.service.Live().version;
  // A client that names the current version gets no config back.
  EXPECT_FALSE(client.Send("cmsLiveConfigVersion: '" + version + "'").liveConfig);

  client.Pass(1s);
  liveconfig::LiveConfig withoutOffers;
  withoutOffers.version = "without offers";
  client.service.PublishLive(std::move(withoutOffers));
  // The client still has the old version when it polls, so the reply brings the new config, and
  // with it the offers are gone.
  PollCommand::Request(client.Online());
  client.Flush();
  EXPECT_TRUE(client.Context().Live().timeLimitedBundles.empty());
}

TEST(GameService, TellsBeforeTheSyncWhatToLoad) {
  ServedClient client;
  const auto reply = *client.Ask("type: ReqRepType_PreSync reqPreSync {}").respPreSync;
  ASSERT_EQ(reply.troopUpgradePathIds.size(), 3u);
  // Compares only the first three letters, by which the ids of a faction's troops begin: the paths
  // of the player's own faction come first.
  EXPECT_EQ(reply.troopUpgradePathIds[0].substr(0, 3), reply.faction.substr(0, 3));
}

// Or what goes by the time would be over for everybody else.
TEST(GameService, NoRequestIsOfAFarFuture) {
  ServedClient client;
  const int64_t now = client.Online().NowMs();
  // A time twice as far from the epoch as now. Taken at its word, it would move the told time of
  // the contests far ahead; it has to stay within two minutes of now.
  client.service.Apply(client.account, client.society,
                       {.requests = {{.type = ReqRepType::GetChat, .timestamp = now * 2}}});
  EXPECT_LT(client.account.contestsToldTime, now + 120'000);
}

// A mine that was emptied tomorrow would stand still for a day, and so would all else that waits.
TEST(GameService, WhatHasHappenedIsNotOfTomorrow) {
  ServedClient client;
  // In milliseconds: the latest time let through is a minute after now, and tomorrow is a full day
  // after it.
  constexpr int64_t kNow = 1'000'000'000, kLatest = kNow + 60'000, kTomorrow = kNow + 86'400'000;
  // Builds the same batch for any two times: the first for what has already happened, such as a
  // harvest, a start or a troop's last use, the second for an expiry, which may well lie ahead.
  // Doubled braces are literal ones for fmt.
  const auto batch = [](int64_t before, int64_t ahead) {
    return FromText<commands::BatchReq>(fmt::format(
        R"(requests {{ harvestResource {{ harvestTime: {0} }} }}
           requests {{ harvestResource {{ harvestTime: 5000 }} }}
           requests {{ claimReward {{ data {{ startTime: {0} }} harvestTime: {0} }} }}
           requests {{ saveCampaignBattle {{ battleLog {{
             troopLastUsedTimes {{ troopId: "lum-beacon-1" lastUsedTime: {0} }}
             powerCores {{ levels {{ expirationTime: {1} }} }} }} }} }})",
        before, ahead));
  };
  commands::BatchReq sent = batch(kTomorrow, kTomorrow);
  LimitRequests(client.Data(), kNow, sent);
  // The limit works on the batch in place. Times of past events are cut from tomorrow to a minute
  // after now, the harvest at 5000 stays as it is, and the expiry keeps its day ahead.
  EXPECT_EQ(veskel::ToBytes(sent), veskel::ToBytes(batch(kLatest, kTomorrow)));
}

// ---- Among others ----

struct AmongOthers : testing::Test {
  // Ada is stored on the server without a client. Her name number, honour, single building and
  // inventory are what the tests below rely on.
  AmongOthers() {
    client.others.push_back({.player = FromText<model::PlayerTO>(R"(
        profile { clide: "ada" name: "Ada" nameId: 4 resources { type: ResourceType_Honour amount: 2000 } }
        villageLayout { entities { id: 1 } } inventory { items {} })")});
  }
  // The board in the middle isn't enabled. It has to be left out of the dashboard, where the
  // alliances therefore come second and not third.
  ServedClient client{{.editConfig = [](config::GameConfig& game) {
    game.leaderboardConfig->leaderboards = {
        {.type = config::LeaderboardType::PlayerHonour, .enabled = true},
        {.type = config::LeaderboardType::CollectionPointsLeaderboard},
        {.type = config::LeaderboardType::AllianceRank, .enabled = true}};
  }}};
};

TEST_F(AmongOthers, ANameThatIsTakenGetsTheNextNumber) {
  NamePlayerCommand::CreateAndEnqueue(client.Online(), "Ada", /*autoGenerated=*/true);
  client.Flush();
  // Ada has number 4, so the next player of that name gets 5.
  EXPECT_EQ(client.User().UniqueName(), "Ada#5");
}

TEST_F(AmongOthers, LeaderboardsRankOpponentsAndStoredPlayersAlike) {
  // The offset counts from zero: skipping one and taking two gives the positions 2 and 3. The
  // first of them is an opponent and the second the stored player, in one common ranking.
  const auto board = *client
                          .Ask(R"(type: ReqRepType_Leaderboard
      leaderboard { type: LeaderboardType_PlayerHonour offset: 1 count: 2 })")
                          .leaderboard->leaderboard;
  ASSERT_EQ(board.items.size(), 2u);
  EXPECT_EQ(board.items[0].playerName, "Maribel");
  EXPECT_EQ(board.items[0].position, 2);
  EXPECT_EQ(board.items[0].alliance->name, "The Regent's Table");
  EXPECT_EQ(board.items[1].playerName, "Ada");
  EXPECT_EQ(board.myPosition, 46);

  const auto tiles = client.Ask("type: ReqRepType_LeaderboardDashboard leaderboardDashboard {}")
                         .leaderboardDashboard->leaderboards;
  EXPECT_EQ(tiles.at(0).items.size(), 3u);
  // Alliance boards fill a list of their own and not the one for players.
  ASSERT_EQ(tiles.at(1).allianceItems.size(), 3u);
  EXPECT_EQ(tiles.at(1).allianceItems[0].alliance->name, "The Regent's Table");

  const auto overview = *client.Ask("type: ReqRepType_CollectionsOverview collectionsOverview {}")
                             .collectionsOverview->collectionsOverview;
  EXPECT_GT(overview.points, 0);
  EXPECT_LT(overview.worldRank, 46) << "ahead of Ada, who has collected nothing";
}

TEST_F(AmongOthers, AVisitShowsTheBaseAndNothingPrivate) {
  const auto visit = [&](const std::string& clide) {
    return client.Ask("type: ReqRepType_VisitPlayer visitPlayer { clide: '" + clide + "' }")
        .visitPlayer->player;
  };
  EXPECT_EQ(visit("opponent-wick")->profile->name, "Wick");
  EXPECT_EQ(visit("ada")->villageLayout->entities.size(), 1u);
  // She does have an inventory in her account, so its absence shows that the visit leaves it out.
  EXPECT_FALSE(visit("ada")->inventory);
  // An unknown player gives a reply without a player, and the batch doesn't fail.
  EXPECT_FALSE(visit("nobody"));
}

}  // namespace
}  // namespace vorn
