/*
 * Follows the remedies for missing resources: buying with premium currency, opening the premium
 * shop, getting more storage, refilling stones or merely explaining. The fixture gives each test a
 * player with storage limits and an interface that answers at once. Pay sends costs through the
 * same entry point as the game and reports how it ended, after which the tests compare balances,
 * dialogs and events. A second interface holds its answer back, to show what happens when the
 * player's state changes while a question is open.
 */
#include "model/requirements/resource_predicate.h"

#include <gtest/gtest.h>

#include <functional>
#include <utility>

#include "config/operations/resource_cost.h"
#include "model/context/demo_player.h"
#include "model/requirements/recording_ui.h"
#include "model/requirements/requirements.h"

namespace vorn {
namespace {

using config::Resource;
using config::ResourceType;
using Events = std::vector<std::string>;

class ResourceRemedy : public testing::Test {
 protected:
  ResourceRemedy() {
    // The limits must lie above the amounts that the purchase tests ask for. Otherwise the remedy
    // would be more storage, as it is for 9000 gold below.
    player.World().caps = {{ResourceType::Gold, 5000}, {ResourceType::Alloy, 5000}};
  }

  void Own(ResourceType type, int32_t amount) { player.user.resources.Set(type, amount); }
  int32_t Owned(ResourceType type) const { return player.user.resources.Get(type); }

  // The costs are only made affordable, not deducted: after a success with a cost of 1000 gold the
  // player still owns 1000. The text stays "open" if no answer has come.
  std::string Pay(const std::vector<Resource>& costs) {
    Outcome outcome;
    Requirements::Act(nullptr, costs, {player.user}, outcome.Done());
    return outcome.text;
  }

  DemoPlayer player;
  // Declared after the player because it is installed into the player's context. A test that
  // installs a SlowUi replaces this interface and must not use the reference any more.
  RecordingUi& ui = RecordUi(player.context);
};

TEST_F(ResourceRemedy, BuysExactlyWhatIsMissing) {
  Own(ResourceType::Gold, 900);
  Own(ResourceType::Premium, 1000);
  // Only the missing part is priced: 1000 needed less 900 owned.
  const int32_t price = GetCostToBuyResource(DemoGame(), ResourceType::Gold, 100);
  const std::vector<Resource> cost = {{ResourceType::Gold, 1000}};

  ui.agrees = false;
  EXPECT_EQ(Pay(cost), "cancelled");
  EXPECT_EQ(Owned(ResourceType::Gold), 900);

  ui.agrees = true;
  EXPECT_EQ(Pay(cost), "success");
  EXPECT_EQ(ui.dialogs.back().resourceCost.amount, price);
  EXPECT_EQ(Owned(ResourceType::Gold), 1000);
  EXPECT_EQ(Owned(ResourceType::Premium), 1000 - price);

  // The gold now covers the cost, so no question is asked. The two dialogs are the refused one and
  // the accepted one.
  EXPECT_EQ(Pay(cost), "success");
  EXPECT_EQ(ui.dialogs.size(), 2u) << "nothing was missing";
}

TEST_F(ResourceRemedy, BuysAllThatIsMissingAtOnce) {
  Own(ResourceType::Premium, 100'000);
  const std::vector<Resource> costs = {
      {ResourceType::Gold, 1000}, {ResourceType::Alloy, 500}, {ResourceType::Spark, 100}};
  EXPECT_EQ(Pay(costs), "success");
  EXPECT_EQ(ui.dialogs.size(), 1u);
  EXPECT_TRUE(player.user.resources.CanAfford(costs));
  // One dialog names the price for all three resources together, and exactly that sum is taken.
  EXPECT_EQ(Owned(ResourceType::Premium), 100'000 - ui.dialogs[0].resourceCost.amount);
}

TEST_F(ResourceRemedy, LeadsToTheShopWhenPremiumCurrencyIsMissing) {
  Own(ResourceType::Premium, 1);
  // The player agrees to buy the gold but cannot pay for it. Nothing may be bought in part, so
  // both balances stay as they were.
  EXPECT_EQ(Pay({{ResourceType::Gold, 1000}}), "unmet");
  EXPECT_EQ(Owned(ResourceType::Gold), 0);
  EXPECT_EQ(Owned(ResourceType::Premium), 1);
  EXPECT_EQ(ui.events, Events{"premium shop"});

  EXPECT_EQ(Pay({{ResourceType::Premium, 50}}), "unmet");
  EXPECT_EQ(ui.events, (Events{"premium shop", "premium shop"}));

  player.context.device.resolve = [](const auto&) { return true; };  // nothing is for sale
  EXPECT_EQ(Pay({{ResourceType::Premium, 50}}), "unmet");
  EXPECT_EQ(ui.events.size(), 2u);
}

TEST_F(ResourceRemedy, LeadsToMoreStorage) {
  Own(ResourceType::Premium, 1000);
  player.World().Build(*DemoGame().GetBuildingById("vault-2"));
  const int32_t vault = player.World().Build(*DemoGame().GetBuildingById("vault-1"));
  // The alloy fits into the storage, but 9000 gold exceed the limit of 5000. No purchase could
  // make it fit, so the 1000 premium do not help.
  const std::vector<Resource> costs = {{ResourceType::Alloy, 10}, {ResourceType::Gold, 9000}};

  player.World().castleLevel = 5;
  EXPECT_EQ(Pay(costs), "unmet");
  EXPECT_EQ(ui.dialogs.back().building->id, "vault-1");

  player.World().castleLevel = 1;  // which allows no more vaults
  EXPECT_EQ(Pay(costs), "unmet");
  // At level 5 a further vault could be bought. At level 1 the player is led to one that stands
  // already: vault-1, although vault-2 was built before it.
  EXPECT_EQ(ui.events, (Events{"buy vault-1", "point to " + std::to_string(vault)}));
}

TEST_F(ResourceRemedy, RefillsStonesForFreeAsLongAsItCan) {
  player.World().caps[ResourceType::Stones] = 3;
  Own(ResourceType::Premium, 100);
  player.user.profileExtra.freeBattleStoneTopups = 1;
  const std::vector<Resource> cost = {{ResourceType::Stones, 1}};

  EXPECT_EQ(Pay(cost), "success");
  EXPECT_TRUE(ui.dialogs.back().freeTopup);
  // The free refill goes beyond the limit of 3 and uses up the only free one. The paid refill
  // below stops at 3.
  EXPECT_EQ(Owned(ResourceType::Stones), 10);
  EXPECT_EQ(Owned(ResourceType::Premium), 100);

  Own(ResourceType::Stones, 0);
  EXPECT_EQ(Pay(cost), "success");
  EXPECT_FALSE(ui.dialogs.back().freeTopup);
  EXPECT_EQ(Owned(ResourceType::Stones), 3);
  EXPECT_LT(Owned(ResourceType::Premium), 100);
}

TEST_F(ResourceRemedy, ExplainsWhatMoneyCannotBuy) {
  Own(ResourceType::Premium, 1000);
  // The player agrees to everything here, so the different endings come from the kind of resource.
  // In neither case is premium currency spent.
  EXPECT_EQ(Pay({{ResourceType::Shard3Star, 5}}), "unmet");
  EXPECT_EQ(Pay({{ResourceType::AllianceRaidToken, 1}}), "cancelled");
  EXPECT_EQ(Owned(ResourceType::Premium), 1000);
}

// The player thinks about it.
class SlowUi : public PlayerUi {
 public:
  int32_t price = 0;  // in the open question
  void ShowRequirement(const RequirementDialogData& dialog,
                       std::function<void(bool)> later) override {
    price = dialog.resourceCost.amount;
    answer_ = std::move(later);
  }
  // The stored answer is taken out before it is called, because it may ask the next question at
  // once and store a new answer. Clearing it afterwards would lose that one. A question must be
  // open, or the empty function throws.
  void Agree() { std::exchange(answer_, {})(true); }

  static SlowUi& Install(ModelContext& context) {
    auto slow = std::make_unique<SlowUi>();
    SlowUi& ui = *slow;
    context.ports.ui = std::move(slow);
    return ui;
  }

 private:
  std::function<void(bool)> answer_;
};

TEST_F(ResourceRemedy, AsksAgainWhenHeWasRobbedMeanwhile) {
  SlowUi& slowUi = SlowUi::Install(player.context);
  Own(ResourceType::Premium, 1000);
  Own(ResourceType::Gold, 990);
  Outcome outcome;
  Requirements::Act({ResourceType::Gold, 1000}, {player.user}, outcome.Done());
  // This is the price for the 10 gold that are missing now. After the loss 900 are missing, so the
  // first consent buys nothing and a dearer question follows; only the second consent pays.
  const int32_t price = slowUi.price;
  Own(ResourceType::Gold, 100);
  slowUi.Agree();
  EXPECT_EQ(Owned(ResourceType::Premium), 1000) << "he has agreed to another price";
  EXPECT_GT(slowUi.price, price);
  slowUi.Agree();
  EXPECT_EQ(outcome.text, "success");
  EXPECT_EQ(Owned(ResourceType::Gold), 1000);
  EXPECT_EQ(Owned(ResourceType::Premium), 1000 - slowUi.price);
}

// Whoever asked has forgotten the predicate by the time that the player answers.
TEST_F(ResourceRemedy, MayOutliveItsPredicate) {
  SlowUi& slowUi = SlowUi::Install(player.context);
  Own(ResourceType::Premium, 1000);

  Outcome outcome;
  Requirements::Act({ResourceType::Gold, 100}, {player.user}, outcome.Done());
  // The call has returned while the question is still open, so the stored answer must carry all
  // that it needs to finish the purchase.
  EXPECT_EQ(outcome.text, "open");
  slowUi.Agree();
  EXPECT_EQ(outcome.text, "success");
  EXPECT_EQ(Owned(ResourceType::Gold), 100);
}

TEST_F(ResourceRemedy, TellsAnalyticsWhatTheIncidentWasAbout) {
  std::vector<std::map<std::string, std::string>> events;
  const Subscription subscription = player.context.events.analytics.Subscribe(
      [&](const std::string&, const auto& parameters) { events.push_back(parameters); });
  player.user.clide = "ada";
  Own(ResourceType::Premium, 1000);
  const config::BuildingTemplate* building = DemoGame().GetBuildingById("mortar-1");
  // The building in the context is what the gold is meant for, and it becomes the item of the
  // incident. The empty callback shows that nobody has to wait for the ending.
  Requirements::Act({ResourceType::Gold, 100}, {player.user, building}, {});

  ASSERT_EQ(events.size(), 2u);  // something was missing, and it was bought
  EXPECT_EQ(events[0]["ig_item"], "mortar-1");
  EXPECT_EQ(events[0]["ig_item_group"], "building");
  EXPECT_EQ(events[0]["transaction_id"], "ada-133444736000000000");
  // A shared id ties the purchase to the shortage that led to it.
  EXPECT_EQ(events[1]["transaction_id"], events[0]["transaction_id"]);
}

}  // namespace
}  // namespace vorn
