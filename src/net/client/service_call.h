// What the calls to the game service and to the user service have in common.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/codec/wire_error.h"
#include "foundation/logging/logger.h"
#include "net/transport/network.h"
#include "records/record.h"

namespace vorn {

class OnlineState;

// Gets the payload of a reply, once the gateway's own status has been checked.
std::function<void(const NetworkResponse&)> ReceiveChecked(
    OnlineState& online, std::function<void(std::string_view payload)> listener);

// Its token id is made of the name and the number of the request.
NetworkCall MakeServiceCall(OnlineState& online, std::string_view service,
                            std::string_view requestName, int32_t requestId, std::string payload,
                            std::function<void(std::string_view payload)> listener);

// Reads a reply that is damaged, without the records that have the damage. False: it needs them.
bool ReadDamagedReply(const veskel::RecordType& type, void* reply, std::string_view payload);

// None for a payload that is empty, cut off, or damaged in more than what others have sent.
template <class Reply>
std::optional<Reply> DecodeReply(std::string_view payload) {
  if (payload.empty()) return std::nullopt;
  try {
    bool truncated = false;
    Reply reply = veskel::FromBytes<Reply>(payload, &truncated);
    if (!truncated) return reply;
    Logger::WarnCh(LogChannels::Comms, "A reply is cut off");
    return std::nullopt;
  } catch (const veskel::WireError& error) {
    Logger::WarnCh(LogChannels::Comms, "A reply can't be read:", error);
  }
  Reply reply;
  if (ReadDamagedReply(Reply::kType, &reply, payload)) return reply;
  return std::nullopt;
}

}  // namespace vorn
