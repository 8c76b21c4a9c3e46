/*
 * Sends the calls that fetch state through Execute, and hands its result to the caller. Sync alone
 * has something to say: tutorial group, country and advertising id. PreSync and Poll create an
 * empty body and nothing more.
 */
#include "net/commands/session/sync_commands.h"

#include "config/settings/device_settings.h"
#include "foundation/text/letter_case.h"
#include "net/online_state.h"
#include "system/device/device_info.h"

namespace vorn {

VornServiceResult SyncCommand::Request(OnlineState& online, int32_t overrideTutorialGroup) {
  return online.Execute(ReqRepType::Sync, [&](VornServiceReq& req) {
    commands::ReqSync& sync = req.reqSync.Ensure();
    sync.overrideTutorialGroup = overrideTutorialGroup;
    sync.countryCode = GetCountryCode2LetterIso3166(online.Settings(), SystemLocale());
    model::AdsTrackingId trackingId = CreateAdsTrackingId(online);
    if (!trackingId.id.empty()) sync.trackingId = std::move(trackingId);
  });
}

model::AdsTrackingId SyncCommand::CreateAdsTrackingId(OnlineState& online) {
  model::AdsTrackingId trackingId;
  trackingId.id = online.Process().device.GetAdvertisingId();
  trackingId.idType = decltype(trackingId.idType)::ADID;
  return trackingId;
}

std::string SyncCommand::GetCountryCode2LetterIso3166(DeviceSettings& settings,
                                                      const std::string& locale) {
  // A stored country wins over the locale, even if that changes later. "en_US" gives "us"; "fr"
  // has no underscore and gives "fr", since npos + 1 wraps to 0. "en_US.UTF-8" ends in a part of
  // more than two characters, so nothing is stored and the next call tries again.
  if (settings.country.Get().empty()) {
    const std::string lastPart = locale.substr(locale.rfind('_') + 1);  // all, without any
    if (!lastPart.empty() && lastPart.size() <= 2) settings.country.Set(ToLower(lastPart));
  }
  return settings.country.Get();
}

VornServiceResult PreSyncCommand::Request(OnlineState& online) {
  return online.Execute(ReqRepType::PreSync, [](VornServiceReq& req) { req.reqPreSync.Ensure(); });
}

VornServiceResult PollCommand::Request(OnlineState& online) {
  return online.Execute(ReqRepType::Poll, [](VornServiceReq& req) { req.poll.Ensure(); });
}

}  // namespace vorn
