/*
 * Stores what it is told as members of one JSON state, and passes delivered data to the callback
 * from Init.
 */
#include "platform/attribution/stand_in_attribution_sdk.h"

#include <nlohmann/json.hpp>

namespace vorn {

void StandInAttributionSdk::Init(const std::string& appId, OnData onData) {
  onData_ = std::move(onData);
  deviceId_ = LastingId("deviceId");
  Note("appId", appId);
}

void StandInAttributionSdk::Deliver(std::string data) {
  Answer([this, data = std::move(data)](bool succeeded) {
    if (!succeeded) return;
    // Stored before the callback runs, so AttributionData gives the same text there.
    data_ = data;
    if (onData_) onData_(data_);
  });
}

void StandInAttributionSdk::Note(const std::string& member, const std::string& value) {
  nlohmann::json state = Load();
  // Skips the write when the state holds the value already.
  if (state[member] == value) return;
  state[member] = value;
  Save(state);
}

}  // namespace vorn
