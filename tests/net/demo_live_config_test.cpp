/*
 * Checks the live config baked into the client: that its offers and events come and go on time
 * once it is published, and that the ids in it lead somewhere. The first test hands a republished
 * copy to the live handle and compares what is on offer as time passes. The second walks through
 * bundles, chests and events and looks their ids up in the game data and the packaged texts. A new
 * offer therefore needs its texts and rewards packaged too.
 */
#include "config/operations/live_records.h"

#include <gtest/gtest.h>

#include "config/access/live_config_handle.h"
#include "foundation/collections/lists.h"
#include "model/events/points_event_config.h"
#include "model/offers/bundle_view_data.h"
#include "model/offers/time_limited_bundles.h"
#include "model/profile/player_info.h"
#include "net/support/test_client.h"
#include "records/config/lang.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// Republish gets a copy and the client's present time, so the config is dated from now and not
// from when it was packaged.
liveconfig::LiveConfig PublishedNow(TestClient& client) {
  liveconfig::LiveConfig live = client.config.liveHandle.BakedConfig();
  Republish(live, client.Context().Now());
  return live;
}

TEST(DemoLiveConfig, RunsItsWeekFromTheMomentOfPublication) {
  TestClient client;
  ModelContext& context = client.Context();
  LiveConfigHandle& handle = client.Online().Live();
  // Lists bundles, then chests, then the current points event in one string. Only bundles and
  // chests are followed by a space, so the result is empty when nothing is on offer.
  const auto onOffer = [&] {
    std::string ids;
    for (const BundleVariant variant : GetBundlesToShow(context)) ids += variant.BundleId() + " ";
    for (const auto* chest : handle.GetChestsToShow(nullptr)) ids += chest->id + " ";
    return ids + std::string(context.PointsEvents().GetCurrentPointsEventId());
  };
  client.User().Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
  // With all three features switched on, the empty offer below must come from the dates of the
  // packaged config and not from a feature that is off.
  EXPECT_TRUE(handle.TimeLimitedBundlesEnabled() && handle.TimeLimitedChestsEnabled() &&
              handle.PointsEventsEnabled());
  EXPECT_EQ(onOffer(), "");

  // Kept as a copy, because the handle's version changes with the update.
  const std::string packagedVersion = handle.Version();
  handle.ReceiveUpdate(PublishedNow(client));
  EXPECT_NE(handle.Version(), packagedVersion);
  EXPECT_EQ(onOffer(), "market-basket lum-muster silver-sale copper-cluster ember-hunt");
  // After 30 hours only the event has changed, from ember-hunt to banner-days. Eight days later,
  // 222 hours after publication, nothing is left.
  client.Pass(30h);
  EXPECT_EQ(onOffer(), "market-basket lum-muster silver-sale copper-cluster banner-days");
  client.Pass(8 * 24h);
  EXPECT_EQ(onOffer(), "");
}

TEST(DemoLiveConfig, NamesOnlyWhatIsThere) {
  TestClient client;
  const GameData& data = client.Data();
  // Reads the packaged texts themselves. If the resource can't be read, value() ends the test
  // here.
  const auto texts =
      veskel::FromBytes<langconfig::LangConfig>(PackagedResources().Read("langconfig").value());
  const auto expectText = [&](const std::string& key) {
    // The key is added to the message, as one lambda checks many texts and the line alone wouldn't
    // tell which one failed.
    EXPECT_TRUE(Find(texts.translations, [&](auto& text) { return text.id == key; })) << key;
  };
  const auto expectRewards = [&](const std::vector<std::string>& ids) {
    for (const std::string& id : ids) EXPECT_TRUE(data.GetEventRewardById(id)) << id;
  };
  const liveconfig::LiveConfig& live = client.config.liveHandle.BakedConfig();

  for (const auto& offer : live.timeLimitedBundles) {
    // One offer can unfold into several variants, and each needs a bundle and texts of its own.
    for (const BundleVariant variant : CreateAllVariants(offer)) {
      // ASSERT stops the test before GetViewData is asked about a variant without a bundle.
      ASSERT_TRUE(data.GetInAppPurchaseBundleById(variant.BundleId())) << offer.id;
      expectText(GetViewData(data, variant).name);
      expectText(GetViewData(data, variant).description);
    }
  }
  for (const auto& sale : live.timeLimitedChests) {
    EXPECT_TRUE(sale.shopChest->clientChest()) << sale.id;
    expectText(sale.shopChest->name);
  }
  for (const auto& event : live.pointsEvents) {
    for (const auto& key : {event.eventName, event.eventDescription, event.pointsVisual->name})
      expectText(key);
    for (const auto& step : event.totaliserRewards) expectRewards(step.eventRewardIds);
    for (const auto& zone : event.battleZones) {
      EXPECT_TRUE(Find(data.eventBattleZoneConfig,
                       [&](auto& known) { return known.id == zone.battleZone; }));
    }
    // An event may do without a leaderboard. Checks added below this line would be skipped for
    // such an event.
    if (!event.leaderboard) continue;
    for (const auto& tier : event.leaderboard->tiers) expectRewards(tier.rewards);
  }
}

}  // namespace
}  // namespace vorn
