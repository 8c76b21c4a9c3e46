/*
 * Lists the available services while it has none, sets them up for a player, and passes calls on
 * to those that are ready. Init can be repeated, since the id that it keeps tells whether a ready
 * service still has the right player.
 */
#include "platform/analytics/analytics_sdks.h"

#include <exception>

#include "config/environment/app_config.h"
#include "foundation/logging/logger.h"
#include "platform/analytics/stand_in_analytics_sdk.h"
#include "platform/analytics/standard_parameters.h"

namespace vorn {

void AnalyticsSdks::Init(const std::string& clide) {
  const AppConfig& app = AppConfig::Instance();
  if (!app.analyticsEnabled) return Logger::InfoCh(LogChannels::Analytics, "Analytics Disabled");
  if (sdks_.empty()) {
    if (AnalyticsSdk* sdk = IfLocal<StandInAnalyticsSdk>()) sdks_.push_back(sdk);
  }
  for (AnalyticsSdk* sdk : sdks_) {
    if (sdk->IsInitialised() && clide == clide_) continue;
    Logger::InfoCh(LogChannels::Analytics, "Analytics of game", app.analyticsGameID, "for user",
                   clide);
    sdk->Init({.gameId = AnalyticsInteger(app.analyticsGameID),
               .apiKey = app.analyticsKey,
               .userId = clide,
               .appVersion = app.appVersion});
  }
  // Set after the loop, which compares the new id with the former one.
  clide_ = clide;
}

void AnalyticsSdks::ForEachSdk(const std::function<void(AnalyticsSdk&)>& call) const {
  constexpr int32_t kAnalyticsError = 79;
  try {
    for (AnalyticsSdk* sdk : sdks_) {
      if (sdk->IsInitialised()) call(*sdk);
    }
  } catch (const std::exception& failure) {
    Logger::Error(kAnalyticsError, "Analytics error:", failure.what());
    // The throw has ended the loop, so the services after the failing one have missed this call.
    throw;
  }
}

}  // namespace vorn
