// The scene's service through which all reports reach the analytics services. Most come by way of
// the session's context (model/context/analytics.h). What is tracked between the player's consent
// and the first session's start waits for the services.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/context/analytics.h"
#include "platform/analytics/analytics_sdks.h"
#include "records/forward.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class Session;

class Analytics {
 public:
  Analytics();

  void Connect(Session& session);  // it hears that session's events from now on
  void EnsureInit();               // nothing until the player has consented, and has an id

  // The caller's parameters receive the standard ones.
  void TrackEvent(const std::string& event, AnalyticsParameters& parameters);
  void TrackEvent(const std::string& event, AnalyticsParameters&& parameters = {}) {
    TrackEvent(event, parameters);
  }
  void RegisterDeviceToken(const std::string& deviceToken);

  // ---- For the social network instead ----
  static void TrackFBEvent(const std::string& event, const AnalyticsParameters& parameters = {},
                           std::optional<float> valueToSum = {});
  static void TrackFBPurchase(float amountUsd, const AnalyticsParameters& parameters = {});

  AnalyticsSdks sdks;

 private:
  void TrackPurchaseRecords(const std::string& event, const AnalyticsParameters& parameters);
  void SendUserProperties();
  void HandOverEarlyEvents();
  void OnPauseChanged(bool paused);
  FrameRoutine SendLoop();

  std::vector<std::pair<std::string, AnalyticsParameters>> earlyEvents_;
  DateTime nextUserPropsSendTime_ = kMinDateTime;
  Subscription onPause_;
  RoutineHandle sendLoop_;
  RoutineOwner routines_;
};

// What events say of an offer of the live config. Null adds nothing.
void AddTimeLimitedBundleParameters(AnalyticsParameters& parameters,
                                    const liveconfig::TimeLimitedBundle* bundle);

}  // namespace vorn
