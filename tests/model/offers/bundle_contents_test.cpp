/*
 * Checks how the items of a purchase bundle are grouped and turned into a description for the
 * player.
 */
#include "model/offers/bundle_contents.h"

#include <gtest/gtest.h>

#include "foundation/text/lang.h"
#include "model/context/demo_player.h"
#include "model/context/demo_with.h"
#include "model/rewards/reward_details.h"

namespace vorn {
namespace {

TEST(BundleContents, AreListedWithNeighboursMergedAndWithoutWhatCannotBeShown) {
  const auto data = DemoGameWith(R"(
      inAppPurchaseBundleItems {
        id: "rename" reward { [com.tavrin.vorn.config.playerNameChangeReward] { changes: 1 } } }
      inAppPurchaseBundles {
        id: "mixed"
        items_id: ["two-sunfalls", "two-sunfalls", "diamonds-1200", "two-sunfalls", "rename"] })");
  const DemoPlayer player(*data);
  const config::InAppPurchaseBundle& bundle = *data->GetInAppPurchaseBundleById("mixed");
  const std::string sunfall =
      RewardDetailsFactory::Create(player.user, bundle.items()[0]->reward.get())->name;

  // Only neighbours merge: the first two sunfalls become one entry, and the one behind the
  // diamonds stays apart. With the diamonds and the rename that makes four.
  EXPECT_EQ(MakeDistinctItems(bundle).size(), 4u);
  // Each item holds two sunfalls, hence x4 for the merged pair and x2 for the single one. The
  // rename has no line.
  EXPECT_EQ(AutoGenerateBundleDescription(player.user, bundle, "untranslated"),
            sunfall + " x4\n+ 1,200 " + Lang::Tran("resource-premium") + "\n+ " + sunfall + " x2");
}

}  // namespace
}  // namespace vorn
