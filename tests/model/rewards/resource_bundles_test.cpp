/*
 * Checks how a bundle that fills a percentage of the storage is turned into an amount, for a plain
 * limit, for stones and for a resource without a limit.
 */
#include "model/rewards/resource_bundles.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"

namespace vorn {
namespace {

using config::ResourceType;

TEST(ResourceBundles, FillAPartOfTheStorage) {
  DemoPlayer player;
  player.World().caps = {{ResourceType::Gold, 1001}, {ResourceType::Stones, 10}};
  const auto amount = [&player](ResourceType type, float percentage) {
    config::ResourceBundle bundle;
    bundle.type = type;
    bundle.percentageFill = percentage;
    return GetPurchaseResource(player.user, bundle).amount;
  };
  // Half of 1001 is 500.5, and the fraction is dropped.
  EXPECT_EQ(amount(ResourceType::Gold, 50), 500);
  EXPECT_EQ(amount(ResourceType::Stones, 50), 5);  // although more than 10 can be had
  EXPECT_EQ(amount(ResourceType::Premium, 50), 0) << "a part of no limit";
}

}  // namespace
}  // namespace vorn
