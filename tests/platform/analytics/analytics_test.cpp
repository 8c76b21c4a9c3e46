#include "platform/analytics/analytics.h"

#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "model/profile/user_profile.h"
#include "platform/analytics/stand_in_analytics_sdk.h"
#include "records/config/live.h"
#include "session/support/session_scene.h"

namespace vorn {
namespace {

using nlohmann::json;
using namespace std::chrono_literals;

// Starts with the consent given and a known player, both set before Analytics is connected.
class AnalyticsTest : public testing::Test, public SessionScene {
 protected:
  AnalyticsTest() {
    client.settings.gdprDialogCompleted.Set(true);
    User().clide = "player-1";
    analytics.Connect(*session);
  }

  // The records of that type that the service has, after the next upload.
  std::vector<json> Uploaded(const std::string& type) {
    // Slightly more than ten seconds, so that an upload falls within them. The file is read from
    // its start each time, so the result holds all records so far and not just the new ones.
    RunSeconds(10.2f);
    std::vector<json> records;
    std::ifstream file(service.File());
    for (std::string line; std::getline(file, line);) {
      if (json record = json::parse(line); record["type"] == type) records.push_back(record);
    }
    return records;
  }

  Analytics& analytics = Service<Analytics>();
  StandInAnalyticsSdk& service = Service<StandInAnalyticsSdk>();
};

TEST_F(AnalyticsTest, AnEventGetsTheStandardParametersAndKeepsItsOwn) {
  analytics.EnsureInit();
  User().resources.Set(config::ResourceType::Premium, 77);
  TrackEvent(Online().Context(), "app.view", {{"player_level", "mine"}});

  const std::vector<json> events = Uploaded("event");
  ASSERT_EQ(events.size(), 1u);
  const json& parameters = events[0]["parameters"];
  EXPECT_EQ(events[0]["user"], "player-1");
  // The event's own value wins over the standard parameter of the same name.
  EXPECT_EQ(parameters.at("player_level"), "mine");
  EXPECT_EQ(parameters.at("ig_zuver_coin_balance"), "77");
  EXPECT_EQ(parameters.at("player_faction"), "lumarch");
  EXPECT_FALSE(parameters.contains("alliance_id"));
  EXPECT_FALSE(parameters.contains("dvce_ressik_id"));
}

TEST_F(AnalyticsTest, WhatIsTrackedBetweenTheConsentAndTheFirstSessionWaits) {
  analytics.TrackEvent("early");
  analytics.EnsureInit();
  analytics.TrackEvent("later");
  std::string names;
  for (const json& event : Uploaded("event")) names += event["name"].get<std::string>() + " ";
  // The early event is neither lost nor overtaken by the one tracked after the start.
  EXPECT_EQ(names, "early later ");
}

TEST_F(AnalyticsTest, SpendingGivesPurchaseRecords) {
  analytics.EnsureInit();
  // The quantity is 5 for all four, yet pvp.deploy is recorded with 1. A price that isn't a number
  // becomes 0, and ig.collect gives no purchase although it names a price.
  for (const auto& [event, price] : {std::pair("ig.buy", "40"),
                                     {"pvp.deploy", "30"},
                                     {"ig.skip", "plenty"},
                                     {"ig.collect", "20"}}) {
    analytics.TrackEvent(
        event,
        {{"ig_item", event}, {"ig_currency_quantity_spend", price}, {"ig_item_quantity", "5"}});
  }
  analytics.TrackEvent("iap.consume", {{"iap_sku", "pack"}, {"iap_usd_cents", "199"}});
  // Without a price there is no record of either type, only a line in the log.
  analytics.TrackEvent("iap.consume", {{"iap_sku", "priceless"}});
  EXPECT_TRUE(Logged("iap_sku present iap_usd_cents missing"));
  // Forced only now, so "pack" still goes out both ways, while "withheld" gives a purchase record
  // but none of type "iap".
  Online().Context().clientFeatures.DebugForceFeatureEnabled(
      ClientFeatureType::DontSendIapsToAnalytics, true);
  analytics.TrackEvent("iap.consume", {{"iap_sku", "withheld"}, {"iap_usd_cents", "99"}});

  json purchases;
  for (json& each : Uploaded("purchase")) {
    purchases.push_back({each["item"], each["price"], each["quantity"]});
  }
  EXPECT_EQ(purchases, json::parse(R"([["ig.buy", 40, 5], ["pvp.deploy", 30, 1], ["ig.skip", 0, 5],
                                       ["pack", 199, 1], ["withheld", 99, 1]])"));
  const std::vector<json> paid = Uploaded("iap");
  ASSERT_EQ(paid.size(), 1u);
  // The 199 cents arrive here as 1.99, whereas the purchase record above keeps the cents.
  EXPECT_EQ(paid[0]["price"], 1.99);
}

TEST_F(AnalyticsTest, AFailedUploadKeepsItsEvents) {
  analytics.EnsureInit();
  analytics.TrackEvent("first");
  // Only the next upload fails. The one after it has to bring both events, and the third reading
  // shows that neither is sent twice.
  service.faults.failures = 1;
  EXPECT_EQ(Uploaded("event").size(), 0u);
  analytics.TrackEvent("second");
  EXPECT_EQ(Uploaded("event").size(), 2u);
  EXPECT_EQ(Uploaded("event").size(), 2u);
}

TEST_F(AnalyticsTest, ThePlayerIsDescribedEveryFiveMinutesAtMost) {
  analytics.TrackEvent("too.early");
  analytics.EnsureInit();
  Pass(4min);
  analytics.TrackEvent("soon");
  // The event at four minutes adds no second description. The ten seconds of this upload and the
  // minute below then bring the time to 5:10, which is past the interval.
  EXPECT_EQ(Uploaded("user").size(), 1u);
  Pass(1min);
  analytics.TrackEvent("later");
  EXPECT_EQ(Uploaded("user").size(), 2u);
}

TEST_F(AnalyticsTest, OnlyTheLocalEnvironmentHasTheStandIn) {
  // The environment has to change before EnsureInit, which is when Analytics begins.
  client.app.SetEnvironment("live");
  analytics.EnsureInit();
  analytics.TrackEvent("app.view");
  EXPECT_EQ(Uploaded("event").size(), 0u);
}

TEST_F(AnalyticsTest, AnOfferThatHasEndedHasNoTimeLeft) {
  // The driven clock stands still between setting the end and measuring what remains, so 1500 ms
  // come back exactly. An end 1 ms ago gives "0" and not "-1".
  for (const auto& [offset, remaining] : {std::pair(1500, "1500"), {-1, "0"}}) {
    liveconfig::TimeLimitedBundle offer;
    offer.endTime = DateTimeToUnixMs(Online().Context().Now()) + offset;
    AnalyticsParameters parameters;
    AddTimeLimitedBundleParameters(parameters, &offer);
    EXPECT_EQ(parameters["pv_timelimited_remaining"], remaining);
  }
}

}  // namespace
}  // namespace vorn
