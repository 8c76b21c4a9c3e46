/*
 * Builds the network call for one batch of requests and deals with its reply. The envelope reports
 * the client's versions, clock and last news; the ticket and requests are added before the whole
 * is turned into bytes. When a payload arrives, it is decoded, the clock is checked and config is
 * taken in, then the listener runs, and notifications are handed on last. A listener that finds
 * the batch failed can have ThrowForFailedBatch choose the error to show.
 */
#include "net/client/batch_call.h"

#include <algorithm>
#include <utility>

#include "config/access/config.h"
#include "config/environment/app_config.h"
#include "config/settings/device_settings.h"
#include "foundation/text/lang.h"
#include "foundation/time/server_time.h"
#include "model/chat/chats_manager.h"
#include "model/notifications/notifications_manager.h"
#include "model/rewards/user_records.h"
#include "net/client/refusal.h"
#include "net/client/service_call.h"
#include "net/online_state.h"
#include "records/record_values.h"

namespace vorn {
namespace {

using commands::BatchReq;
using commands::BatchResp;

constexpr int32_t kBatchFailed = 11;
constexpr int32_t kOnAnotherDevice = 1033;

BatchReq MakeEnvelope(OnlineState& online) {
  ClientProcess& process = online.Process();
  BatchReq batch;
  // Counted up before use, so two batches of one process don't share an id.
  batch.id = ++process.lastBatchId;
  batch.timestamp = online.NowMs();
  // Each measured response time is reported once: the exchange leaves 0 for the next batch unless
  // another reply comes in between.
  batch.previousResponseTime = std::exchange(process.lastResponseTimeMs, 0);

  batch.cmsVersion = process.config.gameHandle.Version();
  batch.cmsLangVersion = process.config.langHandle.Version();
  batch.cmsNewsVersion = process.config.newsHandle.Version();
  batch.cmsLiveConfigVersion = process.config.liveHandle.VersionForServer();
  batch.supportsCMSViaHTTP = true;

  batch.language = process.settings.Language();
  batch.environmentClassifier = process.app.Selected().group;
  batch.registrationTimestamp = process.settings.registrationTimestamp.Get();

  const bool hasPlayer = online.HasProfile() && online.User().IsFilled();
  // Before the profile is filled, the time kept with the login stands in for it. A negative time
  // is sent as 0.
  batch.lastNotificationsTime = std::max<int64_t>(
      hasPlayer ? online.User().Records().lastPollTime : process.authSettings.NewsHeardTime(), 0);
  batch.handshakes.Ensure().lastGlobalChatId = online.Context().Chat().LastGlobalChatId();
  return batch;
}

void TakeLiveConfig(OnlineState& online, BatchResp& reply) {
  if (reply.liveConfig) {
    online.Live().ReceiveUpdate(std::move(*reply.liveConfig));
  } else if (!reply.liveConfigVersion.empty()) {
    // The reply named a version without its content, so the content is fetched separately, and the
    // outcome is ignored here.
    online.ports.requestCMSUpdate(online.Live(), reply.liveConfigVersion, reply.configBaseUrl,
                                  [](bool) {});
  }
}

void HandOnNotifications(OnlineState& online, BatchResp& reply) {
  if (reply.onlineNotifications.empty() || reply.lastNotificationTime <= 0) return;
  // The next envelope sends this time back, so the server can tell what has been heard.
  if (online.HasProfile()) online.User().Records().lastPollTime = reply.lastNotificationTime;
  online.Context().Notifications().Add(std::move(reply.onlineNotifications),
                                       NotificationPeriod::Live);
}

// The device's clock may be slow, or the machine may have slept. A reply that was lost and has been
// repeated is from any moment since the batch was sent.
void KeepClockRight(const OnlineState& online, int64_t sentAt, int64_t serverTime) {
  constexpr int64_t kToleratedMs = 5000;
  if (serverTime <= 0) return;
  // Sent at 100000 and received at 103000, a server time from 95000 to 108000 leaves the clock
  // alone; 94999 or 108001 sets it.
  if (serverTime < sentAt - kToleratedMs || serverTime > online.NowMs() + kToleratedMs) {
    ServerTime::Instance().SetCurrentTime(serverTime);
  }
}

void Receive(OnlineState& online, int64_t sentAt, std::string_view payload,
             const std::function<void(BatchResp*)>& listener) {
  std::optional<BatchResp> reply = DecodeReply<BatchResp>(payload);
  // A payload that can't be decoded still reaches the listener, as null, and nothing else is
  // touched.
  if (!reply) return listener(nullptr);
  veskel::MakeFinite(*reply);
  KeepClockRight(online, sentAt, reply->serverTime);
  // Must precede the listener, which may follow references into the config.
  veskel::Link(*reply, online.Data().Root());
  TakeLiveConfig(online, *reply);
  listener(&*reply);
  HandOnNotifications(online, *reply);
}

}  // namespace

NetworkCall MakeBatchCall(OnlineState& online, const std::string& ticket,
                          std::vector<commands::VornServiceReq> requests,
                          std::function<void(BatchResp*)> listener) {
  BatchReq batch = MakeEnvelope(online);
  batch.authenticationTicket = ticket;
  batch.requests = std::move(requests);

  auto receive = [&online, sentAt = batch.timestamp, listener](std::string_view payload) {
    // Measured before Receive, which may set the clock and so spoil the difference.
    online.Process().lastResponseTimeMs = online.NowMs() - sentAt;
    Receive(online, sentAt, payload, listener);
  };
  // `online` is captured by reference in the handler, so it must live until the call is over. The
  // batch's own id is used for the call too.
  NetworkCall call = MakeServiceCall(online, "gameservice", "BatchReq", batch.id,
                                     veskel::ToBytes(batch), std::move(receive));
  call.header.authentication = ticket;
  return call;
}

void ThrowForFailedBatch(ErrorIncidents& errors, const BatchResp* reply) {
  using commands::RespStatus;
  // Either the status or the code is enough, and this is tested before RELOAD: a RELOAD reply with
  // code 1033 still gets the message about the other device.
  const bool isOnAnotherDevice = reply && (reply->status == RespStatus::PLAYING_ON_ANOTHER_DEVICE ||
                                           reply->errorCode == kOnAnotherDevice);
  const ServerFailure failure = isOnAnotherDevice || (reply && SaysWhy(reply->status))
                                    ? ServerFailure::Explained
                                    : ServerFailure::Unexplained;
  if (!reply) {
    errors.Throw({.errorCode = kBatchFailed,
                  .debugMessage = "BLANK RPC RESPONSE",
                  .serverFailure = failure});
  } else if (isOnAnotherDevice) {
    errors.ThrowNonCritical(
        Lang::Tran("logged-in-another", "You have logged in on another device. Please reload."),
        Lang::Tran("logged-in-another-reload", "Reload"), failure);
  } else if (reply->status == RespStatus::RELOAD) {
    errors.ThrowNonCritical(
        Lang::Tran("server-reload-desc", "We have improved the game please reload."),
        Lang::Tran("server-reload", "Reload"), failure);
  } else {
    // An error code of 0 says nothing, so 11 takes its place; a code of 42 would stay 42.
    errors.Throw({.errorCode = reply->errorCode != 0 ? reply->errorCode : kBatchFailed,
                  .debugMessage = "RPC ERROR: " + reply->errorMessage,
                  .serverFailure = failure});
  }
}

}  // namespace vorn
