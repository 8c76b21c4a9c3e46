/*
 * Tests two actions that change a player's resources: settling the attacks suffered while away and
 * buying one resource with another. Each test sets the amounts, runs the action through the
 * context and compares what is left.
 */
#include "model/context/player_actions.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/profile/player_stats.h"
#include "model/rewards/user_records.h"

namespace vorn {
namespace {

using config::ResourceType;

TEST(PlayerActions, SettleEachAttackOnce) {
  DemoPlayer player;
  UserProfile& user = player.user;
  user.resources.Set(ResourceType::Gold, 100);
  user.resources.Set(ResourceType::Honour, 50);
  model::BattleResultTO lost;
  lost.attackerWon = true;
  lost.defenderHonourChange = -20;
  // More gold than the 100 the player has. The balance must stop at 0 and not turn negative.
  lost.raided.Ensure().resources = {{ResourceType::Gold, 300, 40}, {ResourceType::Alloy, 5, 0}};
  model::BattleResultTO won;
  won.defenderHonourChange = 7;
  user.Records().recentDefences = {lost, won};

  // The second round must change nothing. Honour goes from 50 to 50 - 20 + 7 = 37 once, and the
  // one successful defence is counted once.
  for (int i = 0; i < 2; ++i) {
    player.context.Actions().ReconcileAttacks(user);
    EXPECT_EQ(user.resources.Get(ResourceType::Gold), 0);
    EXPECT_EQ(user.resources.Get(ResourceType::Honour), 37);
    EXPECT_EQ(user.Stats().GetStat("defence-won"), 1);
  }
}

TEST(PlayerActions, ExchangeResources) {
  DemoPlayer player;
  UserProfile& user = player.user;
  std::map<std::string, std::string> event;
  // Keeps the parameters of the latest analytics event, to check that the purchase was reported
  // with the item and the transaction id passed in.
  const Subscription subscription = player.context.events.analytics.Subscribe(
      [&](const std::string&, const auto& parameters) { event = parameters; });
  user.resources.Set(ResourceType::Premium, 30);
  player.context.Actions().BuyResource(user, {ResourceType::Gold, 500}, {ResourceType::Premium, 10},
                                       "ada-1", "");
  EXPECT_EQ(user.resources.Get(ResourceType::Premium), 20);
  EXPECT_EQ(user.resources.Get(ResourceType::Gold), 500);
  EXPECT_EQ(event["ig_item"], "Gold");
  EXPECT_EQ(event["transaction_id"], "ada-1");
}

}  // namespace
}  // namespace vorn
