#include "net/client/service_call.h"

#include <fmt/format.h>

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

}  // namespace vorn
