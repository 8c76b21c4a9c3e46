#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <nlohmann/json.hpp>

#include "foundation/collections/lists.h"
#include "gateway/game/served_client.h"
#include "gateway/support/test_store.h"
#include "gateway/testing/player_differences.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/offers/time_limited_bundles.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_stats.h"
#include "model/rewards/user_inventory.h"
#include "model/rewards/user_records.h"
#include "model/shop/chest_purchase.h"
#include "net/commands/rewards/promo_codes.h"
#include "net/commands/rewards/reward_commands.h"
#include "net/commands/shop/chest_commands.h"
#include "sim/home/home_base.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using config::ResourceType;

// Gives how many there were.
int TakeAllRewards(ServedClient& client) {
  client.Flush();
  int taken = 0;
  for (const GrantedReward& reward : std::vector(client.User().Records().recentRewards)) {
    if (reward->claimed) continue;
    ++taken;
    if (veskel::As<config::ChestReward>(reward->rewardTemplate.get())) {
      StashRewardCommand::CreateAndEnqueue(client.Online(), *reward);
    } else {
      ClaimRewardCommand::CreateAndEnqueue(client.Online(), *reward);
    }
  }
  client.Flush();
  return taken;
}

void BuyAndOpen(ServedClient& client, std::string_view offerId) {
  BuyChestCommand::Request(client.Online(), {.chest = *client.Data().GetShopChestById(offerId),
                                             .cost = {ResourceType::Premium, 0}});
  ASSERT_EQ(TakeAllRewards(client), 1);
  ConsumeChestCommand::CreateAndExecute(client.Online(),
                                        client.User().Inventory().Items().at(0).reward, false);
  client.Flush();
}

const std::string kCrate = R"(
    clientChests { id: "crate" chest: "crate" }
    shopChests { id: "crate" chestIds: "crate" })";

TEST(Chests, EveryOneOfTheDemoOpensForBothFactions) {
  std::set<std::string> factions;
  for (uint32_t seed = 1; factions.size() < 2; ++seed) {
    ServedClient client({}, seed);
    if (!factions.insert(client.User().Faction().Faction()->id).second) continue;
    for (const config::ShopChestItem& offer : client.Data().shopChests) {
      const size_t before = client.User().Records().recentRewards.size();
      BuyAndOpen(client, offer.id);
      // The crystal and what was in it, for the show is for one; and what a troop that he has
      // turns into.
      const size_t rewards = client.User().Records().recentRewards.size() - before;
      EXPECT_TRUE(rewards == 2 || rewards == 3) << offer.id << ": " << rewards;
      while (TakeAllRewards(client) > 0) continue;
    }
    EXPECT_EQ(client.TakeComplaints(), "");
  }
}

TEST(Chests, DropByWeight) {
  ServedClient client({.moreConfig = kCrate}, 1, R"(dropTables { chest: "crate" draws: 1000
      drops { weight: 3 message: "often" } drops { weight: 1 message: "seldom" }
      drops { message: "never" } })");
  BuyAndOpen(client, "crate");
  std::map<std::string, int> counts;
  for (const auto& open : client.account.openRewards)
    ++counts[open.reward->rewardTemplate->message];
  EXPECT_NEAR(counts["often"], 750, 50);
  EXPECT_EQ(counts["often"] + counts["seldom"], 1000);
}

TEST(Chests, OneWithAFixedSetGivesEachCoreOnce) {
  ServedClient client;
  for (int i = 0; i < 9; ++i) {
    BuyAndOpen(client, "buy-core-crystal");
    TakeAllRewards(client);
  }
  std::set<std::string> kinds;
  for (const auto& core : client.User().PowerCores().Cores()) kinds.insert(core->Template()->id);
  EXPECT_EQ(kinds.size(), 8u);
  EXPECT_EQ(client.User().PowerCores().Cores().size(), 8u);
}

TEST(Rewards, ATroopThatHeHasBringsSparksInstead) {
  ServedClient client({.moreConfig = kCrate}, 1, R"(dropTables { chest: "crate"
      always { [com.tavrin.vorn.config.troopUnlockReward] { troopUpgradePath_id: "lum-kestrel" } } })");
  for (const int32_t sparks : {20, 20 + 150}) {
    BuyAndOpen(client, "crate");
    while (TakeAllRewards(client) > 0) continue;
    EXPECT_EQ(client.User().resources.Get(ResourceType::Spark), sparks);
  }
}

TEST(Rewards, AQuestBringsSparksInsteadOfATroopThatHeHas) {
  ServedClient client({.moreConfig = R"(
      quests { id: "quest-troop"
        rewards { [com.tavrin.vorn.config.troopUnlockReward] { troopUpgradePath_id: "lum-kestrel" } } }
      quests { id: "quest-troop-again"
        rewards { [com.tavrin.vorn.config.troopUnlockReward] { troopUpgradePath_id: "lum-kestrel" } } })"});
  int32_t sparks = 20;
  for (const char* id : {"quest-troop", "quest-troop-again"}) {
    CompleteQuestCommand::CreateAndEnqueue(client.Online(), *client.Data().GetQuestById(id));
    while (TakeAllRewards(client) > 0) continue;
    EXPECT_EQ(client.User().resources.Get(ResourceType::Spark), sparks) << id;
    sparks += 150;
  }
}

TEST(Rewards, ABuildingKeepsTheIdThatTheClientGaveIt) {
  ServedClient client({.moreConfig = kCrate}, 1, R"(dropTables { chest: "crate"
      always { [com.tavrin.vorn.config.buildingReward] { building_id: "mortar-1" } } })");
  client.Home().Factory().ReserveId(70);
  BuyAndOpen(client, "crate");
  TakeAllRewards(client);
  client.LogInAgain();
  EXPECT_TRUE(FindHomeBuilding(client.User(), 71));
}

TEST(Rewards, TheServerGivesTheChestsAndCoresThatTheClientCannotApply) {
  ServedClient client({.moreConfig = R"(
      quests { id: "quest-crystal"
        rewards { [com.tavrin.vorn.config.currencyReward] {
          resource { type: ResourceType_Premium amount: 20 } } }
        rewards { [com.tavrin.vorn.config.chestReward] { chestId_id: "copper-crystal" } } }
      quests { id: "quest-core"
        rewards { [com.tavrin.vorn.config.powerCoreReward] { powerCoreTemplate_id: "mentor" } } }
      quests { id: "quest-troop"
        rewards { [com.tavrin.vorn.config.troopUnlockReward] { troopUpgradePath_id: "lum-kestrel" } } }
      tutorialGifts { id: "gift-core"
        rewards { [com.tavrin.vorn.config.powerCoreReward] { powerCoreTemplate_id: "mentor" } } })",
                       .editConfig = [](config::GameConfig& game) {
                         config::ChestReward crystal;
                         crystal.chestId_id = "silver-crystal";
                         Find(game.troops, [](const auto& troop) {
                           return troop.id == "lum-kestrel-1";
                         })->upgradeRewards.emplace_back(crystal);
                       }});
  for (const char* quest : {"quest-crystal", "quest-core", "quest-troop"}) {
    CompleteQuestCommand::CreateAndEnqueue(client.Online(), *client.Data().GetQuestById(quest));
  }
  ClaimTutorialGiftCommand::CreateAndEnqueue(client.Online(),
                                             *client.Data().GetTutorialGiftById("gift-core"));
  EXPECT_EQ(TakeAllRewards(client), 4);
  EXPECT_EQ(client.User().Inventory().Items().size(), 2u);
  EXPECT_EQ(client.User().PowerCores().Cores().size(), 2u);
  EXPECT_EQ(client.User().resources.Get(ResourceType::Premium), 120);
}

TEST(PromoCode, CountsOnce) {
  using Result = commands::RespRedeemPromoCode::RedeemPromoCodeResult;
  ServedClient client;
  const std::pair<std::string, Result> tries[] = {{"ostvale!", Result::InvalidCode},
                                                  {" Ostvale ", Result::Ok},
                                                  {"OSTVALE", Result::CodeAlreadyRedeemed}};
  for (const auto& [code, result] : tries) {
    const auto response =
        client.Ask("type: ReqRepType_RedeemPromoCode redeemPromoCode { code: '" + code + "' }");
    EXPECT_EQ(response.redeemPromoCode->result, result) << code;
  }
  EXPECT_EQ(client.account.openRewards.size(), 2u);
}

TEST(PromoCode, WhatTheDemosBringCanBeTakenByEitherSide) {
  const size_t count = ServedClient().service.Own().promoCodes.size();
  for (size_t i = 0; i < count; ++i) {
    for (const std::string faction : {"lumarch", "vorthane"}) {
      ServedClient client;
      client.Ask("type: ReqRepType_SelectFaction selectFaction { faction: '" + faction + "' }");
      client.LogInAgain();
      const std::string& code = client.service.Own().promoCodes[i].code;
      SCOPED_TRACE(code + " " + faction);
      RedeemPromoCode::Send(client.Online(), code);
      for (const commands::NotificationTO& open : client.account.openRewards) {
        const auto* experience =
            veskel::As<config::AdminTroopXpReward>(open.reward->rewardTemplate.get());
        if (!experience) continue;
        EXPECT_EQ(experience->troopUpgradePath()->troopIdentity()->faction_id, faction);
      }
      EXPECT_GT(TakeAllRewards(client), 0);
      EXPECT_FALSE(client.Incident());
      EXPECT_EQ(client.TakeComplaints(), "");
      const model::PlayerTO before = client.User().PopulateToTO();
      client.LogInAgain();
      EXPECT_EQ(PlayerDifferences(before, client.User().PopulateToTO()), "");
    }
  }
}

TEST(PromoCode, BringsNoSecondBuildingWhereOneIsAllowed) {
  ServedClient client;
  RedeemPromoCode::Send(client.Online(), "GIANT");
  TakeAllRewards(client);
  client.account.redeemedPromoCodes.clear();
  client.Ask("type: ReqRepType_RedeemPromoCode redeemPromoCode { code: 'GIANT' }");
  EXPECT_FALSE(client.account.openRewards.empty());
  for (const commands::NotificationTO& open : client.account.openRewards) {
    EXPECT_FALSE(veskel::As<config::BuildingReward>(open.reward->rewardTemplate.get()));
  }
}

TEST(Purchase, ASignedReceiptPaysOnceForWhatItsPlayerHasStarted) {
  using commands::PurchaseResult;
  ServedClient client;
  // Only the second led to an order. While that was open the store refused the third.
  client.Ask(R"(type: ReqRepType_StartPurchase
                startPurchase { bundleId: "newcomer" purchaseTime: 800 })");
  client.Ask(R"(type: ReqRepType_StartPurchase
                startPurchase { bundleId: "market-basket" timeLimitedBundleId: "market-day"
                                purchaseTime: 900 })");
  client.Ask(R"(type: ReqRepType_StartPurchase
                startPurchase { bundleId: "newcomer" purchaseTime: 1100 })");
  const std::string genuine = SignedReceipt("1", "handful", "player-1");
  const auto with = [&](const char* member, const nlohmann::json& value) {
    nlohmann::json receipt = nlohmann::json::parse(genuine);
    receipt[member] = value;
    return receipt.dump();
  };
  const auto another = nlohmann::json::parse(SignedReceipt("2", "handful", "player-1"));
  const std::pair<std::string, PurchaseResult> receipts[] = {
      {"[1, ", PurchaseResult::EMPTY_PURCHASE},
      {SignedReceipt("1", "handful", "player-1", SigningKey::Make()), PurchaseResult::REJECTED},
      {with("signature", ""), PurchaseResult::REJECTED},
      {with("originalJson", another["originalJson"]), PurchaseResult::REJECTED},
      {SignedReceipt("1", "handful", "player-2"), PurchaseResult::REJECTED},
      {SignedReceipt("1", "chestful", "player-1"), PurchaseResult::REJECTED},
      {genuine, PurchaseResult::ACCEPTED},
      {genuine, PurchaseResult::ALREADY_REDEEMED},
      {with("orderId", "3"), PurchaseResult::ALREADY_REDEEMED},  // outside of what is signed
      {another.dump(), PurchaseResult::REJECTED}};
  for (const auto& [json, result] : receipts) {
    const auto response =
        client.Ask("type: ReqRepType_ConsumePurchase consumePurchase { receiptJson: " +
                   nlohmann::json(json).dump() + " }");
    EXPECT_EQ(response.consumePurchase->result, result) << json;
  }

  client.LogInAgain();
  EXPECT_EQ(TakeAllRewards(client), 3);
  const PlayerStats& stats = client.User().Stats();
  EXPECT_EQ(stats.GetStat("iap-spend"), 199);
  EXPECT_EQ(stats.GetStat(GetTimeLimitedBundleStatName("market-day", "market-basket")), 1);
}

}  // namespace
}  // namespace vorn
