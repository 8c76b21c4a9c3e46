/*
 * Checks that a shop item with a cooldown is ready at first, locked after a purchase and ready
 * again when its hours are over.
 */
#include "model/offers/user_scheduled_items.h"

#include <gtest/gtest.h>

#include <chrono>

#include "model/context/demo_player.h"

namespace vorn {
namespace {

TEST(UserScheduledItems, ComeBackAfterAWhile) {
  DemoPlayer player;
  UserScheduledItems& items = player.user.ScheduledItems();
  config::ShopCategoryItem daily;
  daily.itemId = "daily-supply-drop";
  daily.scheduledCoolDownInHours = 24;
  EXPECT_TRUE(items.IsItemReady(daily));

  items.PurchaseItem(daily.itemId, DateTimeToUnixMs(player.now));
  // One tick short of the 24 hours the item is still locked; at the full span it is ready.
  player.now += std::chrono::hours(24) - TimeSpan(1);
  EXPECT_FALSE(items.IsItemReady(daily));
  player.now += TimeSpan(1);
  EXPECT_TRUE(items.IsItemReady(daily));

  items.PurchaseItem(daily.itemId, DateTimeToUnixMs(player.now));
  EXPECT_FALSE(items.IsItemReady(daily));
  // The second purchase replaces the entry of the first instead of adding another.
  EXPECT_EQ(player.user.profileExtra.claimedItems.size(), 1u);
}

}  // namespace
}  // namespace vorn
