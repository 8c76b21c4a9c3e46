/*
 * Names the kinds of reachability, and gives the ports a default download that logs a warning and
 * reports failure before it returns.
 */
#include "net/online_ports.h"

#include "config/access/config_handle.h"
#include "foundation/logging/logger.h"

namespace vorn {

std::string_view Name(NetworkReachability reachability) {
  // The enum's values are the index, so the order must match: ReachableViaLocalAreaNetwork is 2.
  constexpr std::string_view kNames[] = {"NotReachable", "ReachableViaCarrierDataNetwork",
                                         "ReachableViaLocalAreaNetwork"};
  return kNames[static_cast<size_t>(reachability)];
}

OnlinePorts::OnlinePorts()
    : requestCMSUpdate([](ConfigHandleBase& handle, const std::string& version, const std::string&,
                          const std::function<void(bool)>& done) {
        Logger::WarnCh(LogChannels::Config, "Nothing here downloads", handle.Name(), version);
        done(false);
      }) {}

}  // namespace vorn
