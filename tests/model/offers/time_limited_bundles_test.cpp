/*
 * Checks which limited offers a player gets to see, how often they can be bought and which texts
 * they show. Each test writes one offer named "summer" into the live configuration, with the rules
 * under test added to it. An offer may list alternatives, and a variant is the offer together with
 * the index of one of them, or without an index for the offer itself.
 */
#include "model/offers/time_limited_bundles.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/context/live_fixture.h"
#include "model/offers/bundle_view_data.h"
#include "model/offers/honoured_purchase.h"
#include "model/profile/player_stats.h"
#include "records/net/base_ops.h"

namespace vorn {
namespace {

struct TimeLimitedBundlesTest : testing::Test, DemoPlayer {
  // The clock stands at 1000 and the offers end at 2000, so they are running unless a test adds a
  // later start.
  TimeLimitedBundlesTest() {
    now = UnixMsToDateTime(1000);
    context.device.country = "GB";
  }
  const liveconfig::TimeLimitedBundle& SetOffer(const std::string& more) {
    return SetLive(context, R"(timeLimitedBundles { id: "summer" liveStatus: LiveStatus_Live
                                 endTime: 2000 )" +
                                more + "}")
        .timeLimitedBundles.front();
  }
  std::string Shown() {
    std::string ids;
    for (const BundleVariant variant : GetBundlesToShow(context)) ids += variant.BundleId() + " ";
    return ids;
  }
};

TEST_F(TimeLimitedBundlesTest, AreOnlyForThoseWhomTheyName) {
  // The start itself is included. Country codes are compared without regard to case and blanks,
  // and "row" covers countries that aren't listed: with "gb" listed but not enabled, it no longer
  // helps a player there. Of the platform requirements one that is met suffices, and an unknown
  // one isn't met.
  const std::pair<std::string, bool> cases[] = {
      {"startTime: 1000", true},
      {"startTime: 1001", false},
      {R"(countries { code: " gb" enabled: true })", true},
      {R"(countries { code: "us" enabled: true })", false},
      {R"(countries { code: "row" enabled: true })", true},
      {R"(countries { code: "row" enabled: true } countries { code: "gb" })", false},
      {R"(abTestGroup: "B")", false},
      {R"(platformRequirements: ["never", "castle-level-2"])", true},
      {R"(platformRequirements: ["never", "unknown"])", false}};
  // Meets "castle-level-2", on which one of the cases depends.
  World().Build(*context.Data().GetBuildingById("castle-2"));
  for (const auto& [rules, shown] : cases) {
    SetOffer(R"(bundle: "newcomer" )" + rules);
    EXPECT_EQ(GetBundleToShowOnHud(context).has_value(), shown) << rules;
  }

  // Both codes are empty here, and a plain comparison would take them for equal.
  SetOffer(R"(bundle: "newcomer" countries { code: "" enabled: true })");
  context.device.country = "";
  EXPECT_EQ(Shown(), "") << "an entry without a code isn't for an unknown country";
  // The castle is now too low for "builder", and the other two names lead to no bundle.
  World().castleLevel = 2;
  for (const std::string bundle : {"builder", "unknown", ""}) {
    SetOffer("bundle: '" + bundle + "'");
    EXPECT_EQ(Shown(), "") << bundle;
  }
}

TEST_F(TimeLimitedBundlesTest, OfferEachAlternativeUntilItIsBoughtUp) {
  const auto& offer = SetOffer(R"(bundle: "newcomer" numberOfPurchasesAllowed: 2
      requirementOverrides { bundle: "lum-muster" showRequirements: "unknown" }
      requirementOverrides { bundle: "market-basket" showRequirements: "never" }
      requirementOverrides { }
      requirementOverrides { bundle: "vor-muster" })");
  // Once there are alternatives, the offer's own "newcomer" isn't shown. The entry without a
  // bundle and the one with "never" drop out, while an unknown requirement doesn't hide its entry.
  EXPECT_EQ(Shown(), "lum-muster vor-muster ");

  // Purchases are counted per offer and bundle under this name. With two allowed, five leave 0 and
  // not -3, and one leaves the other alternative on show.
  user.Stats().SetStat("buy-timed-bundle-summer-lum-muster", 5);
  user.Stats().SetStat("buy-timed-bundle-summer-vor-muster", 1);
  EXPECT_EQ(Shown(), "vor-muster ");
  EXPECT_EQ(GetNumTimeLimitedBundlePurchasesRemaining(context, {&offer, 0}), 0);
}

TEST_F(TimeLimitedBundlesTest, CountAPurchaseAlsoIfTheServerNamesOnlyTheProduct) {
  SetOffer(R"(bundle: "newcomer" numberOfPurchasesAllowed: 1)");
  // The bundle isn't named, so the purchase has to be matched by the product "handful", which
  // "newcomer" sells.
  CountHonouredPurchase(user, {.sku = "handful", .timeLimitedBundleId = "summer"});
  EXPECT_EQ(Shown(), "") << "he could pay for it again";
}

TEST_F(TimeLimitedBundlesTest, TakeFromTheBundleTheTextsThatTheyLack) {
  const auto& offer = SetOffer(R"(
      bundle: "market-basket" descriptionOverride: "hot" shopImage { sprite: "sun" }
      requirementOverrides { bundle: "builder" }
      requirementOverrides { bundle: "unknown" nameOverride: "cool" })");

  const BundleViewData own = GetViewData(context.Data(), {&offer});
  EXPECT_EQ(own.dialogTitle, "bundle-market-basket");
  EXPECT_EQ(own.description, "hot");
  EXPECT_EQ(own.hudText, "");
  EXPECT_EQ(own.shopImage->sprite, "sun");

  // The alternative doesn't inherit the description or the picture of the offer. Its texts come
  // from its own bundle "builder".
  const BundleViewData alternative = GetViewData(context.Data(), {&offer, 0});
  EXPECT_EQ(alternative.description, "bundle-builder_desc");
  EXPECT_EQ(alternative.hudText, "bundle-builder-callout");
  EXPECT_EQ(alternative.shopImage, nullptr);

  // The bundle of this entry doesn't exist, so the id falls back to that of the offer, but the
  // entry's own name still counts.
  const BundleViewData withoutBundle = GetViewData(context.Data(), {&offer, 1});
  EXPECT_EQ(withoutBundle.bundleId, "market-basket");
  EXPECT_EQ(withoutBundle.dialogTitle, "cool");
}

}  // namespace
}  // namespace vorn
