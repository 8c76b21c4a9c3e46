/*
 * Checks what resources cost to buy, by curve, by lookup table and as bundles, and the small
 * predicates on resource templates and costs. The builders make a config with a single template,
 * so that each price follows from a base, a factor and an amount. Prices are rounded to two
 * leading digits and are at least 1, which the expected numbers take into account.
 */
#include "config/operations/resource_cost.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "config/operations/resources.h"
#include "foundation/logging/captured_log.h"

namespace vorn {
namespace {

using config::ResourceType;

config::GameConfig ConfigWith(config::ResourceTemplate resource) {
  config::GameConfig config;
  config.resourceTemplates.push_back(std::move(resource));
  return config;
}

config::ResourceTemplate Curve(ResourceType type, float base, float factor) {
  config::ResourceTemplate resource;
  resource.type = type;
  resource.costToBuyBase = base;
  resource.costToBuyCo = factor;
  return resource;
}

// With these settings 1234 gold come to 123.4, kept as 120, and 5 gold to 0.5, raised to 1. Stones
// are priced by the piece: 7 * 15 = 105 becomes 110. Zero and negative amounts still cost 1.
TEST(ResourceCost, FollowsTheCurveOfTheType) {
  struct Case {
    ResourceType type;
    float base, factor;
    int32_t amount, cost;
  };
  for (const Case& c :
       {Case{ResourceType::Gold, 10, 1, 1234, 120}, Case{ResourceType::Gold, 10, 1, 25000, 2500},
        Case{ResourceType::Gold, 10, 1, 5, 1}, Case{ResourceType::Alloy, 5, 3, 10000, 380},
        Case{ResourceType::Platinum, 10, 1, 7, 700},
        Case{ResourceType::Platinum, 10, 1, 123, 12000}, Case{ResourceType::Stones, 15, 0, 3, 45},
        Case{ResourceType::Stones, 15, 0, 7, 110}, Case{ResourceType::Gold, 10, 1, 0, 1},
        Case{ResourceType::Stones, 15, 0, -3, 1}}) {
    SCOPED_TRACE(std::string(Name(c.type)) + " " + std::to_string(c.amount));
    const GameData data(ConfigWith(Curve(c.type, c.base, c.factor)));
    EXPECT_EQ(GetCostToBuyResource(data, c.type, c.amount), c.cost);
  }
}

// One stone with factor 0 costs just the base, so the base is the raw cost and the rounding shows
// alone. Halves go up: 105 becomes 110 and 1250 becomes 1300, where rounding to even would give
// 100 and 1200. What doesn't fit an int32_t ends at its maximum.
TEST(ResourceCost, KeepsTwoDigits) {
  const std::pair<float, int32_t> cases[] = {
      {0.5f, 1},     {1.49f, 1},     {12.5f, 13},      {99.4f, 99}, {99.5f, 100},
      {100.4f, 100}, {105, 110},     {104.9f, 100},    {125, 130},  {1249.9f, 1200},
      {1250, 1300},  {98765, 99000}, {3e9f, INT32_MAX}};
  for (const auto& [rawCost, cost] : cases) {
    const GameData data(ConfigWith(Curve(ResourceType::Stones, rawCost, 0)));
    EXPECT_EQ(GetCostToBuyResource(data, ResourceType::Stones, 1), cost) << rawCost;
  }
}

// Between two entries the cost runs in a straight line: 550 is midway from 100 to 1000, so 50 +
// 350 / 2 = 225, kept as 230. Below the first entry the line starts at cost 1 for nothing, which
// makes 25.5 and so 26 for 50. Beyond the last entry the cost stays at 2500.
TEST(ResourceCost, LookupsReplaceTheCurve) {
  config::ResourceTemplate resource = Curve(ResourceType::Premium, 10, 1);
  resource.costLookups = {{10000, 2500}, {100, 50}, {1000, 400}};  // in any order
  const GameData data(ConfigWith(std::move(resource)));
  const std::pair<int32_t, int32_t> cases[] = {{-5, 1},      {0, 1},        {50, 26},
                                               {100, 50},    {550, 230},    {1000, 400},
                                               {5500, 1500}, {10000, 2500}, {INT32_MAX, 2500}};
  for (const auto& [amount, cost] : cases) {
    EXPECT_EQ(GetCostToBuyResource(data, ResourceType::Premium, amount), cost) << amount;
  }
}

// Honour has a template and Gold has none here; both give the lowest price and a warning rather
// than a failure.
TEST(ResourceCost, WarnsOfWhatIsNotForSale) {
  CapturedLog log;
  const GameData data(ConfigWith(Curve(ResourceType::Honour, 10, 1)));
  EXPECT_EQ(GetCostToBuyResource(data, ResourceType::Honour, 5000), 1);
  EXPECT_EQ(GetCostToBuyResource(data, ResourceType::Gold, 5000), 1);
  EXPECT_EQ(log.Lines(),
            (std::vector<std::string>{"Warn: Cannot buy Honour", "Warn: Cannot buy Gold"}));
}

TEST(ResourceCost, PricesBundlesByWhatTheyHold) {
  const GameData data(ConfigWith(Curve(ResourceType::Gold, 10, 1)));
  config::ResourceBundle bundle;
  bundle.type = ResourceType::Gold;
  bundle.absoluteAmount = 500;
  // It captures the bundle by reference, so each call sees the changes made to it just before.
  const auto expect = [&](int32_t storageCap, int32_t amount, ResourceType currency, int32_t cost) {
    const config::Resource purchase = GetPurchaseResource(bundle, storageCap);
    EXPECT_EQ(purchase.type, ResourceType::Gold);
    EXPECT_EQ(purchase.amount, amount);
    const config::Resource spend = GetSpendResource(data, bundle, storageCap);
    EXPECT_EQ(spend.type, currency);
    EXPECT_EQ(spend.amount, cost);
  };
  expect(9000, 500, ResourceType::Premium, 50);
  // A percentage takes the place of the absolute amount: half of 9000 is 4500, whatever the 500
  // set above.
  bundle.percentageFill = 50;
  expect(9000, 4500, ResourceType::Premium, 450);
  expect(9001, 4500, ResourceType::Premium, 450);  // halves go to the even number
  expect(9003, 4502, ResourceType::Premium, 450);
  bundle.percentageFill = 500;
  expect(-1, 0, ResourceType::Premium, 1);  // no cap to fill
  // A price of its own replaces the one in Premium and isn't touched by the amount, which may
  // exceed the cap: 500% of 9000 is 45000.
  bundle.cost = config::Resource{ResourceType::Kelmite, 7};
  expect(9000, 45000, ResourceType::Kelmite, 7);
}

// The second template of the type is capped, yet HasCap says no, because the search ends at the
// first. A type without a template answers no as well.
TEST(Resources, TakesTheFirstTemplateOfAType) {
  config::GameConfig config;
  config.resourceTemplates.resize(2);
  for (auto& resource : config.resourceTemplates) resource.type = ResourceType::Spark;
  config.resourceTemplates[0].isShard = true;
  config.resourceTemplates[1].capped = true;
  const GameData data(std::move(config));
  EXPECT_TRUE(IsShard(data, ResourceType::Spark));
  EXPECT_FALSE(HasCap(data, ResourceType::Spark));
  EXPECT_FALSE(CanBeTransferedFromPremium(data, ResourceType::Gold));
}

TEST(Resources, CostNeedsTypeAndAmount) {
  const config::Resource costs[] = {{ResourceType::NA, 5}, {ResourceType::Gold, 0}};
  EXPECT_FALSE(HasCost(nullptr));
  for (const config::Resource& cost : costs) EXPECT_FALSE(HasCost(&cost));
  const config::Resource gold{ResourceType::Gold, 1};
  EXPECT_TRUE(HasCost(&gold));
}

}  // namespace
}  // namespace vorn
