/*
 * Covers what gives the player something: claimed rewards, stashed items, quests, tutorial gifts
 * and promo codes. Many tests start from the context's Actions and look at two sides, the user's
 * stock, which changes before any reply, and the request queued for the server. A reply given
 * through Answer then brings what the server alone decides, such as duplicate rewards, a refusal
 * or the result of a code.
 */
#include "net/commands/rewards/reward_commands.h"

#include <gtest/gtest.h>

#include "model/context/player_actions.h"
#include "model/profile/player_stats.h"
#include "model/rewards/user_inventory.h"
#include "model/rewards/user_records.h"
#include "net/commands/rewards/promo_codes.h"
#include "net/support/test_client.h"
#include "sim/host/battle_host.h"

namespace vorn {
namespace {

using config::ResourceType;

// The opening bracket of the extension name is written here, so kind has to go on with the rest of
// the name, the closing bracket and the whole body in braces, as kGold does. The last brace closes
// rewardTemplate, and more adds further fields to that template.
GrantedReward MakeReward(const std::string& kind, const std::string& more = "") {
  return std::make_shared<commands::RewardTO>(FromText<commands::RewardTO>(
      "id: 'r1' rewardTemplate { " + more + " [com.tavrin.vorn.config." + kind + "}"));
}

const std::string kGold = "currencyReward] { resource { type: ResourceType_Gold amount: 30 } }";
const std::string kFromChest = "sourceType: RewardSourceType_Chest";

TEST(ClaimRewardCommand, AppliesTheRewardWithWhatGoesWithItsKind) {
  TestClient client;
  UserProfile& user = client.User();
  const auto claim = [&](const GrantedReward& reward) {
    client.Context().Actions().ClaimReward(user, reward, {});
    EXPECT_TRUE(reward->claimed);
    return *client.Last().claimReward;
  };
  // Starts from zero so that the sums below are exact.
  user.resources.Set(ResourceType::Gold, 0);

  claim(MakeReward(kGold));
  claim(MakeReward(kGold, kFromChest));
  // Two claims of 30 make 60, but only the one whose source is a chest counts in the statistic.
  EXPECT_EQ(user.resources.Get(ResourceType::Gold), 60);
  EXPECT_EQ(user.Stats().GetStat("gold-from-crystals"), 30);

  // The minute sets a harvest time taken now apart from one taken at the start.
  client.Pass(std::chrono::minutes(1));
  const auto stones =
      claim(MakeReward("currencyReward] { resource { type: ResourceType_Stones amount: 1 } }"));
  EXPECT_EQ(user.profileExtra.stonesHarvestTime, stones.harvestTime);

  // A switch claimed twice is in the list once.
  for (int time = 0; time < 2; ++time)
    claim(MakeReward("switchReward] { playerSwitch_id: 'hat' }"));
  EXPECT_EQ(std::ranges::count(user.profileExtra.switches, "hat"), 1);

  EXPECT_GT(claim(MakeReward("buildingReward] { building_id: 'mortar-1' }")).data->buildingId, 0u);
  // Two claims of gold, one of stones, two of the switch and one of the building make six.
  EXPECT_EQ(client.Tracked("reward.receive").size(), 6u);
}

TEST(ClaimRewardCommand, TellsTheSenderOfDuplicatesBeforeTheirRewardsArrive) {
  TestClient client;
  // A reference to the live list, so its size can be read inside the callback and again after the
  // reply.
  const std::vector<GrantedReward>& arrived = client.User().Records().recentRewards;
  // Stays empty if the callback is never called, which a plain 0 couldn't tell from a call with an
  // empty list.
  std::optional<size_t> arrivedBefore;

  client.Context().Actions().ClaimReward(client.User(), MakeReward(kGold),
                                         [&](const auto&) { arrivedBefore = arrived.size(); });
  EXPECT_TRUE(client.LastIsRemoteCall());
  client.Answer(R"(claimReward { duplicateRewardNotifications {
      id: "n1" type: NotificationType_Reward
      reward { id: "r2" rewardTemplate { [com.tavrin.vorn.config.playerXPReward] { xp: 5 } } } } })");

  // The sender's callback ran while the list was still empty, and the duplicate's reward was added
  // after it.
  EXPECT_EQ(arrivedBefore, 0u);
  EXPECT_EQ(arrived.size(), 1u);
}

TEST(ClaimRewardCommand, ARefusalIsToldOnceWhoeverSendsIt) {
  for (const bool hasSender : {false, true}) {
    TestClient client;
    int told = 0;
    const Subscription onRefusal = client.Online().stepRefused.Subscribe([&told] { ++told; });
    // Left empty, it means that nobody waits for the reply. With or without a sender, stepRefused
    // must fire exactly once.
    std::function<void(const commands::VornServiceResp&)> sender;
    if (hasSender) sender = [](const auto&) {};
    client.Context().Actions().ClaimReward(client.User(), MakeReward(kGold), sender);
    client.Answer("status: RespStatus_SERVER_ERROR");
    EXPECT_EQ(told, 1);
  }
}

TEST(ConsumeInventoryCommand, UsesOneStashedItemAlsoInMockedPlay) {
  for (const Start start : {Start::LoggedIn, Start::Mocked}) {
    TestClient client({.start = start});
    UserProfile& user = client.User();
    user.resources.Set(ResourceType::Gold, 0);
    const GrantedReward gold = MakeReward(kGold, kFromChest);
    // Stashing the same reward twice makes one item with a count of 2, and its gold isn't paid out
    // until the item is consumed.
    for (int time = 0; time < 2; ++time) client.Context().Actions().StashReward(user, gold);
    EXPECT_EQ(user.resources.Get(ResourceType::Gold), 0);

    ConsumeInventoryCommand::CreateAndEnqueue(client.Online(), gold->rewardTemplate);
    client.Flush();
    EXPECT_EQ(user.Inventory().Items().at(0).count, 1);

    ConsumeInventoryCommand::CreateAndEnqueue(client.Online(), gold->rewardTemplate);
    EXPECT_TRUE(client.Last().consumeInventory->data);
    // A third use still queues a request, but one without data, and the gold stays at 2 * 30 = 60.
    ConsumeInventoryCommand::CreateAndEnqueue(client.Online(), gold->rewardTemplate);
    EXPECT_FALSE(client.Last().consumeInventory->data) << "there was none left";
    EXPECT_EQ(user.resources.Get(ResourceType::Gold), 60);
    EXPECT_EQ(user.Stats().GetStat("gold-from-crystals"), 60);
  }
}

TEST(CompleteQuestCommand, GrantsTheRewardsOfTheQuest) {
  TestClient client;
  client.Context().Actions().CompleteQuest(client.User(),
                                           *client.Data().GetQuestById("quest-hangar"));

  EXPECT_EQ(client.Last().completeQuest->questId, "quest-hangar");
  // A TestClient starts with 100 premium, so the quest adds 15.
  EXPECT_EQ(client.User().resources.Get(ResourceType::Premium), 115);
}

TEST(ClaimTutorialGiftCommand, GivesAGiftOnceWithItsChestsInTheInventory) {
  TestClient client;
  const auto gift = FromText<config::TutorialGift>(R"(id: "hello"
      rewards { [com.tavrin.vorn.config.chestReward] { chestId_id: "copper-crystal" } }
      rewards { [com.tavrin.vorn.config.playerXPReward] { xp: 5 } })");

  // The second call queues nothing and gives nothing: there is one request, one chest and 5 XP.
  // The chest waits in the inventory, while the XP goes straight into the stock.
  for (int time = 0; time < 2; ++time) client.Online().Host().Battle().ClaimTutorialGift(gift);

  EXPECT_EQ(client.QueuedTypes(), std::vector{ReqRepType::ClaimTutorialGift});
  EXPECT_EQ(client.User().Inventory().Items().at(0).count, 1);
  EXPECT_EQ(client.User().resources.Get(ResourceType::PlayerXp), 5);
}

TEST(PromoCodes, ReportOnlyWhatTheServerHasAnswered) {
  TestClient client;
  std::vector<RedeemPromoCodeResult> results;
  const auto redeem = [&](const std::string& code) {
    return PromoCodes::Redeem(client.Online(), code,
                              [&](auto result) { results.push_back(result); });
  };

  // The subscription keeps the callback connected, so a code has to be answered before waiting is
  // given to the next one.
  Subscription waiting = redeem("GOOD");
  client.Answer("redeemPromoCode { result: RedeemPromoCodeResult_Ok }");
  waiting = redeem("BLANK");
  // An empty reply is still an answer: it is reported as Unknown and tracked as a failure.
  client.Answer("");
  waiting = redeem("LOST");
  // A lost connection is no answer, so three codes give two results and a single tracked failure.
  client.GoOffline();

  EXPECT_EQ(results, (std::vector{RedeemPromoCodeResult::Ok, RedeemPromoCodeResult::Unknown}));
  EXPECT_EQ(client.Tracked("promocode.success").at(0).at("ig_item"), "GOOD");
  EXPECT_EQ(client.Tracked("promocode.fail").size(), 1u);
  EXPECT_TRUE(client.Logged("Invalid PromoCode: BLANK"));
}

}  // namespace
}  // namespace vorn
