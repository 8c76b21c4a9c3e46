#include "net/client/service_call.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <set>

#include "config/environment/app_config.h"
#include "foundation/time/device_clock.h"
#include "net/client/gateway_response.h"
#include "net/online_state.h"

namespace vorn {

std::function<void(const NetworkResponse&)> ReceiveChecked(
    OnlineState& online, std::function<void(std::string_view payload)> listener) {
  // The transport, and the call with it, ends with the online state.
  return [&online, listener = std::move(listener)](const NetworkResponse& response) {
    ValidateGatewayResponse(online, response.header);
    listener(response.payload);
  };
}

NetworkCall MakeServiceCall(OnlineState& online, std::string_view service,
                            std::string_view requestName, int32_t requestId, std::string payload,
                            std::function<void(std::string_view payload)> listener) {
  const DateTime now = DeviceClock::Now();
  const std::chrono::hh_mm_ss time(now - std::chrono::floor<std::chrono::days>(now));

  NetworkCall call{.payload = std::move(payload), .timeout = std::chrono::seconds(30)};
  call.header.tokenid = fmt::format("{}-{}-{}{}{}", requestName, requestId, time.minutes().count(),
                                    time.seconds().count(), time.subseconds().count());
  call.header.version = online.Process().app.appVersion;
  call.header.service = service;
  call.header.platform = network::Platform::ANDROID;
  call.onResponse = ReceiveChecked(online, std::move(listener));
  return call;
}

bool ReadDamagedReply(const veskel::RecordType& type, void* reply, std::string_view payload) {
  // His own profile, since the client sends its stock back as the truth, and what it stands in.
  static constexpr std::string_view kNeeded = "responses.respSync.player.profile.";
  try {
    const std::set<std::string> leftOut = veskel::ReadRecordInPart(type, reply, payload);
    Logger::WarnCh(LogChannels::Comms, "Left out:", fmt::format("{}", fmt::join(leftOut, " ")));
    return std::ranges::none_of(leftOut, [](const std::string& place) {
      return place.starts_with(kNeeded) || kNeeded.starts_with(place);
    });
  } catch (const veskel::WireError&) {
    return false;
  }
}

}  // namespace vorn
