/*
 * Copies settings and device data into requests and enqueues them. The profile is left alone, and
 * no handler is attached. Calls that return a result let the caller follow the answer; the others
 * let it go. The builders capture their arguments by reference, so Enqueue has to run them before
 * the caller's values are gone.
 */
#include "net/commands/session/settings_commands.h"

#include "config/environment/app_config.h"
#include "net/commands/session/sync_commands.h"
#include "net/online_state.h"

namespace vorn {

void UpdateDisabledNotificationsCommand::CreateAndEnqueue(
    OnlineState& online, const std::vector<config::NotificationPref>& disabled) {
  online.Enqueue(ReqRepType::UpdateDisabledNotifications, [&](VornServiceReq& req) {
    // The full list goes out, not the change, so an empty one is a message too: nothing is
    // disabled.
    req.updateDisabledNotifications.Ensure().disabledNotifications = disabled;
  });
}

void UpdatePushNotificationTimesCommand::CreateAndEnqueue(OnlineState& online,
                                                          int64_t confirmedTime,
                                                          int64_t dismissedTime) {
  online.Enqueue(ReqRepType::UpdatePushNotificationTimes, [&](VornServiceReq& req) {
    // Both times go out together, so a caller that changes one has to pass the other as well.
    auto& body = req.updatePushNotificationTimes.Ensure();
    body.pushNotificationConfirmedTime = confirmedTime;
    body.pushNotificationDismissedTime = dismissedTime;
  });
}

void UpdateRateGameCommand::CreateAndEnqueue(OnlineState& online, int64_t confirmedTime,
                                             int64_t dismissedTime,
                                             const std::string& clientVersion) {
  online.Enqueue(ReqRepType::UpdateRateGame, [&](VornServiceReq& req) {
    auto& body = req.updateRateGame.Ensure();
    body.rateGameConfirmedTime = confirmedTime;
    body.rateGameDismissedTime = dismissedTime;
    // Sent along with both times, whichever of them prompted the call.
    body.rateGameClientVersion = clientVersion;
  });
}

void UpdateSwitchesCommand::CreateAndEnqueue(OnlineState& online,
                                             const std::vector<std::string>& switches) {
  // As with the notifications, the list is sent whole.
  online.Enqueue(ReqRepType::UpdateSwitches,
                 [&](VornServiceReq& req) { req.updateSwitches.Ensure().switches = switches; });
}

void UpdateRoostersCommand::CreateAndEnqueue(OnlineState& online,
                                             const std::vector<model::RoosterDataTO>& roosters) {
  online.Enqueue(ReqRepType::UpdateRoosters,
                 [&](VornServiceReq& req) { req.updateRoosters.Ensure().roosters = roosters; });
}

void UpdateKochavaAttributionCommand::CreateAndEnqueue(OnlineState& online,
                                                       const std::string& jsonPayload) {
  // Unlike the other calls here, this one is dropped, not queued for later, while there is no
  // profile.
  if (!online.HasProfile()) return;
  online.Enqueue(ReqRepType::UpdateKochavaAttribution, [&](VornServiceReq& req) {
    auto& body = req.updateKochavaAttribution.Ensure();
    // Read from the device when the body is built, and sent even if its id is empty;
    // SyncCommand::Request leaves an empty one out.
    body.trackingId = SyncCommand::CreateAdsTrackingId(online);
    body.jsonPayload = jsonPayload;
  });
}

VornServiceResult RegisterDeviceCommand::CreateAndEnqueue(OnlineState& online,
                                                          const std::string& deviceToken) {
  return online.Enqueue(ReqRepType::RegisterDevice, [&](VornServiceReq& req) {
    auto& body = req.registerDevice.Ensure();
    body.deviceToken = deviceToken;
    // The type comes from the app, so callers supply just the token.
    body.deviceType = online.Process().app.DeviceType();
  });
}

VornServiceResult GetCMSCommand::CreateAndEnqueue(OnlineState& online,
                                                  commands::ReqGetCMS::CMSType cmsType,
                                                  const std::string& version) {
  online.FlushASAP();
  return online.Enqueue(ReqRepType::GetCMS, [&](VornServiceReq& req) {
    auto& body = req.reqGetCMS.Ensure();
    body.configType = cmsType;
    body.version = version;
  });
}

}  // namespace vorn
