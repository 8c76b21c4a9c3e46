/*
 * Events raised by a session's model are filled up with standard parameters and passed to the
 * SDKs, while those for the social network take a separate path to its own SDK. EnsureInit starts
 * the SDKs once the consent dialog is completed and the profile has a clide; events tracked
 * between the dialog and that start wait in earlyEvents_ and are then handed over. From then on a
 * routine makes the SDKs post their queues at intervals, and the user's properties follow along
 * with tracked events at a slower pace.
 */
#include "platform/analytics/analytics.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "model/profile/user_profile.h"
#include "platform/analytics/standard_parameters.h"
#include "platform/social/social_sdk.h"
#include "records/config/live.h"
#include "session/client.h"
#include "session/diagnostics/app_crash_detection.h"
#include "session/session.h"

namespace vorn {
namespace {

// Measured in unscaled scene time, whereas the interval for user properties below runs by the
// device's clock.
constexpr double POSTING_INTERVAL_SECS = 10;
constexpr std::chrono::minutes USER_PROPS_INTERVAL_MINS{5};

// A missing key gives an empty string, where at() would throw.
std::string ParameterOf(const AnalyticsParameters& parameters, const std::string& key) {
  const auto found = parameters.find(key);
  return found == parameters.end() ? std::string() : found->second;
}

// Without both the product and the price nothing is sent, and the log says which of them is
// missing.
void TrackPaidPurchase(const AnalyticsSdks& sdks, const AnalyticsParameters& parameters) {
  constexpr int32_t kIncompletePurchase = 73;
  const bool hasProduct = parameters.contains("iap_sku");
  const bool hasCents = parameters.contains("iap_usd_cents");
  if (!hasProduct || !hasCents) {
    return Logger::ErrorCh(LogChannels::Analytics, kIncompletePurchase, "iap_sku",
                           hasProduct ? "present" : "missing", "iap_usd_cents",
                           hasCents ? "present" : "missing");
  }
  const std::string& product = parameters.at("iap_sku");
  const int32_t cents = AnalyticsInteger(parameters.at("iap_usd_cents"));
  // Asks for the session first, because Online() needs one; without a session nothing is withheld.
  const bool withheld = Session::Find() && Online().Context().IsFeatureEnabled(
                                               ClientFeatureType::DontSendIapsToAnalytics);
  sdks.ForEachSdk([&](AnalyticsSdk& sdk) {
    sdk.Purchase(product, "usd_cents", cents, 1);
    // The feature holds back only this record, not the one above. That one takes whole cents and
    // this one dollars: 499 becomes 4.99.
    if (!withheld) sdk.Iap(1, product, cents / 100.0, "USD");
  });
}

// Logs what becomes of the report. Null if the social network can't take it.
SocialSdk* SocialSdkFor(const std::string& report, const AnalyticsParameters& parameters) {
  constexpr int32_t kSocialReportLost = 68;
  // Invalid UTF-8 in a parameter is replaced, since dump would throw by default and a log line
  // would then stop the event.
  const std::string line =
      report + " params=" +
      nlohmann::json(parameters).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
  SocialSdk* sdk = SocialSdk::FindReady();
  if (sdk) {
    Logger::InfoCh(LogChannels::Analytics, "Facebook", line);
  } else if (Client::Instance().settings.mockedComms.Get()) {
    Logger::InfoCh(LogChannels::Analytics, "Not tracking Facebook event in offline mode", line);
  } else {
    Logger::ErrorCh(LogChannels::Analytics, kSocialReportLost, "Failed to track Facebook event",
                    line);
  }
  return sdk;
}

}  // namespace

Analytics::Analytics()
    : onPause_(
          Scene::Current().pauseChanged.Subscribe([this](bool paused) { OnPauseChanged(paused); })),
      routines_(Scene::Current().Routines()) {}

void Analytics::Connect(Session& session) {
  ModelEvents& events = session.Online().Context().events;
  // Taken by value, because device and standard parameters are added to it and other listeners
  // must not see them.
  session.Listen(events.analytics, [this](const std::string& event, AnalyticsParameters copy) {
    if (event == "performance.track.fps" || event == "performance.track.boottime") {
      AddDeviceParams(copy);
    }
    TrackEvent(event, copy);
  });
  session.Listen(events.socialAnalytics,
                 [](const std::string& event, const AnalyticsParameters& parameters) {
                   TrackFBEvent(event, parameters);
                 });
}

void Analytics::EnsureInit() {
  if (!Client::Instance().settings.gdprDialogCompleted.Get()) return;
  if (!Session::HasProfile() || User().clide.empty()) return;
  // Has to precede the handover, which empties the list whether or not an SDK listens. The checks
  // above make sure that there is a user to name.
  sdks.Init(User().clide);
  HandOverEarlyEvents();
  Service<AppCrashDetection>().FlushAnalyticReport(Online().Context());
  // EnsureInit may run more than once, and a second loop would post twice as often.
  if (!sendLoop_.IsRunning()) sendLoop_ = routines_.Start(SendLoop());
  SendUserProperties();
}

void Analytics::TrackEvent(const std::string& event, AnalyticsParameters& parameters) {
  if (!Tunables().Features_Analytics) return;
  Logger::InfoCh(LogChannels::Analytics, "Adding event", event);
  // Changes the caller's parameters, so that the SDKs, the purchase records and the list of early
  // events all get the same completed set.
  AddStandardParams(parameters);
  TrackPurchaseRecords(event, parameters);
  // Stays false if there is no SDK to visit, which is how an early event is recognised.
  bool isHeard = false;
  sdks.ForEachSdk([&](AnalyticsSdk& sdk) {
    sdk.NamedEvent(event, parameters);
    isHeard = true;
  });
  // When the list is full the newest events are dropped and the first 100 kept. Events from before
  // the end of the consent dialog are not kept at all.
  constexpr size_t kMostEarlyEvents = 100;
  if (!isHeard && Client::Instance().settings.gdprDialogCompleted.Get() &&
      earlyEvents_.size() < kMostEarlyEvents) {
    earlyEvents_.emplace_back(event, parameters);
  }
  SendUserProperties();
}

void Analytics::HandOverEarlyEvents() {
  // The list is emptied before the first event is passed on, so the loop runs over its own copy,
  // and events can't be handed over twice.
  for (const auto& early : std::exchange(earlyEvents_, {})) {
    sdks.ForEachSdk([&](AnalyticsSdk& sdk) { sdk.NamedEvent(early.first, early.second); });
  }
}

void Analytics::TrackPurchaseRecords(const std::string& event,
                                     const AnalyticsParameters& parameters) {
  // Real money is recorded by product and cents; the three events below spend a currency of the
  // game and are recorded by item, currency and amount. Other events leave no purchase record.
  if (event == "iap.consume") return TrackPaidPurchase(sdks, parameters);
  const bool deployed = event == "pvp.deploy";
  if (!deployed && event != "ig.buy" && event != "ig.skip") return;
  sdks.ForEachSdk([&](AnalyticsSdk& sdk) {
    sdk.Purchase(ParameterOf(parameters, "ig_item"),
                 ParameterOf(parameters, "ig_currency_type_spend"),
                 AnalyticsInteger(ParameterOf(parameters, "ig_currency_quantity_spend")),
                 deployed ? 1 : AnalyticsInteger(ParameterOf(parameters, "ig_item_quantity")));
  });
}

// The interval begins only when somebody has heard them: events are tracked before the login too.
void Analytics::SendUserProperties() {
  const DateTime now = DeviceClock::Now();
  if (!Tunables().Features_Analytics || now <= nextUserPropsSendTime_) return;
  sdks.ForEachSdk([&](AnalyticsSdk& sdk) {
    // Set inside the loop on purpose: with no SDK the time stays as it was, and the next event
    // tries again.
    nextUserPropsSendTime_ = now + USER_PROPS_INTERVAL_MINS;
    AnalyticsParameters properties;
    AddStandardParams(properties);
    sdk.UserUpdate(properties);
  });
}

void Analytics::RegisterDeviceToken(const std::string& deviceToken) {
  sdks.ForEachSdk([&](AnalyticsSdk& sdk) { sdk.RegistrationIdReceived(deviceToken); });
}

void Analytics::OnPauseChanged(bool paused) {
  sdks.ForEachSdk(paused ? &AnalyticsSdk::ApplicationPaused : &AnalyticsSdk::ApplicationResumed);
  // The social network is told only of the return, and only if its SDK is ready.
  if (SocialSdk* social = paused ? nullptr : SocialSdk::FindReady()) social->ActivateApp();
}

FrameRoutine Analytics::SendLoop() {
  for (double due = SceneClock().UnscaledTime() + POSTING_INTERVAL_SECS;;) {
    co_await NextFrame();
    if (SceneClock().UnscaledTime() <= due) continue;
    // Adding to the due time, not to the present, keeps the rhythm: due at 110 and reached at
    // 110.02, the next is 120. After a stall up to 145 the loop posts on four frames in a row,
    // until the due time is 150.
    due += POSTING_INTERVAL_SECS;
    sdks.ForEachSdk(&AnalyticsSdk::SendQueuedEvents);
  }
}

void Analytics::TrackFBEvent(const std::string& event, const AnalyticsParameters& parameters,
                             std::optional<float> valueToSum) {
  // A value that is absent is left out of the log, while a value of 0 is shown.
  const std::string value = valueToSum ? fmt::format(" valueToSum={}", *valueToSum) : "";
  if (SocialSdk* sdk = SocialSdkFor("LogAppEvent " + event + value, parameters)) {
    sdk->LogAppEvent(event, valueToSum, parameters);
  }
}

void Analytics::TrackFBPurchase(float amountUsd, const AnalyticsParameters& parameters) {
  if (SocialSdk* sdk = SocialSdkFor(fmt::format("LogPurchase amount={}", amountUsd), parameters)) {
    sdk->LogPurchase(amountUsd, "USD", parameters);
  }
}

void AddTimeLimitedBundleParameters(AnalyticsParameters& parameters,
                                    const liveconfig::TimeLimitedBundle* bundle) {
  if (!bundle) return;
  // By the clock of the online context, not the device's, and unsigned like the bundle's times it
  // is compared with.
  const auto now = static_cast<uint64_t>(DateTimeToUnixMs(Online().Context().Now()));
  parameters["iap_time_limited_bundle"] = bundle->id;
  parameters["iap_bundle"] = bundle->bundle;
  parameters["iap_bundle_type"] = "timelimited";
  parameters["pv_timelimited_start_time"] = std::to_string(bundle->startTime);
  parameters["pv_timelimited_end_time"] = std::to_string(bundle->endTime);
  // Unsigned subtraction would wrap to a huge number once the bundle is over. With an end of 9000,
  // a present of 7000 gives 2000 and one of 9500 gives 0.
  parameters["pv_timelimited_remaining"] =
      std::to_string(bundle->endTime > now ? bundle->endTime - now : 0);
}

}  // namespace vorn
