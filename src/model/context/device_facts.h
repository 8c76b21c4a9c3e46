// What the player's rules know of the device that they run on. As it stands it describes none.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "records/config/enums.h"
#include "records/forward.h"
#include "records/item_store.h"

namespace vorn {

// That of the entry which names no server, build or platform; 0 without one.
int32_t SecondsOnAnyServer(const std::vector<config::EnvironmentSeconds>& entries);

struct DeviceFacts {
  std::string appVersion;  // "2.14.3"
  std::string country;     // two letters; empty when it is unknown
  config::DevicePlatform platform = config::DevicePlatform::UnknownPlatform;

  // Whether a switch that differs between servers and builds is on for this client.
  std::function<bool(const std::vector<config::EnvironmentBool>&)> resolve = [](const auto&) {
    return false;
  };
  // Likewise a length of time [s]; 0 when none applies.
  std::function<int32_t(const std::vector<config::EnvironmentSeconds>&)> resolveSeconds =
      SecondsOnAnyServer;

  // Where it keeps a copy of the user's profile; none: there is no copy.
  std::optional<veskel::ProtobufPersistence> userStore;
};

}  // namespace vorn
