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
namespace {

// The player himself, and the rules: without a building of his the client would give its id to the
// next one, and without a quest it would bring its prize again. Others have a part in the rest.
bool IsNeeded(std::string_view place) {
  constexpr std::string_view kPlayer = "responses.respSync.player.";
  if (kPlayer.starts_with(place) || place == "responses.respSync.gameConfig.") return true;
  if (!place.starts_with(kPlayer)) return false;
  constexpr std::string_view kOfOthers[] = {"alliance.", "donatedTroops.", "membershipRequest.",
                                            "inventory.items.reward.giftTag."};
  return std::ranges::none_of(kOfOthers, [part = place.substr(kPlayer.size())](auto each) {
    return part.starts_with(each);
  });
}

}  // namespace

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
  try {
    const std::set<std::string> leftOut = veskel::ReadRecordInPart(type, reply, payload, IsNeeded);
    Logger::WarnCh(LogChannels::Comms, "Left out:", fmt::format("{}", fmt::join(leftOut, " ")));
    return std::ranges::none_of(leftOut, IsNeeded);
  } catch (const veskel::WireError&) {
    return false;
  }
}

}  // namespace vorn
