// The last battle whose end the servers couldn't stand, or didn't want. It is over all the same:
// who was led back there would have to end it again and again. If they haven't even looked at its
// end, he may go on with it, once.
#pragma once

#include "records/net/envelope.h"

namespace vorn {

class DeviceSettings;

// If that step tells how a battle has ended.
void NoteUnsavableBattle(DeviceSettings& settings, const commands::VornServiceReq& step,
                         commands::RespStatus why);

bool IsUnsavable(const DeviceSettings& settings, const commands::PlayerToAttackTO& battle);

}  // namespace vorn
