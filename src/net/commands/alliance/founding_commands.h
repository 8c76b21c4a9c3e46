// The player founds an alliance, and sends its settings and its flag. These go at once: until they
// are there, others see a flag by chance, and an alliance that is open to all.
#pragma once

#include "model/alliance/alliance_effects.h"
#include "net/client/service_command.h"

namespace vorn {

class OnlineState;

namespace CreateAllianceCommand {
// The price is spent at once, and not given back when this ends offline. The reply makes the user
// the king and sends the rest of the charter; one without an alliance is an incident.
VornServiceResult Request(OnlineState& online, const AllianceCharter& charter);
}  // namespace CreateAllianceCommand

namespace UpdateAllianceSettingsCommand {
// As the user's alliance has them now. Outside an alliance nothing is sent.
void CreateAndEnqueue(OnlineState& online);
}  // namespace UpdateAllianceSettingsCommand

namespace SetAllianceFlagCommand {
// False, and nothing is sent, unless the user's role may change the flag.
bool CreateAndEnqueue(OnlineState& online, const config::AllianceFlag& flag);
}  // namespace SetAllianceFlagCommand

}  // namespace vorn
