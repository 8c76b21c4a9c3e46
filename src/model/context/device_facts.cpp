/*
 * Picks from a list of settings the one that applies everywhere.
 */
#include "model/context/device_facts.h"

#include "foundation/collections/lists.h"
#include "records/config/values.h"

namespace vorn {

int32_t SecondsOnAnyServer(const std::vector<config::EnvironmentSeconds>& entries) {
  const auto* everywhere = Find(entries, [](const config::EnvironmentSeconds& entry) {
    // An entry counts only if all four conditions are open; a single named platform rules it out.
    return entry.environment.empty() && entry.buildEnv.empty() && entry.envGroup.empty() &&
           entry.platform == config::DevicePlatform::UnknownPlatform;
  });
  return everywhere ? everywhere->value : 0;
}

}  // namespace vorn
