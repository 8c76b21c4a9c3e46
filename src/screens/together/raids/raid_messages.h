// Why something can't be done to a raid base, which the alliance attacks one by one.
#pragma once

#include "records/net/battle_ops.h"

namespace vorn {

class BasicDialog;

// The server didn't let the user lock a base or attack it, or didn't take his battle's result. Null
// for OK.
BasicDialog* ShowRaidRefused(commands::LockAttemptStatus status);

}  // namespace vorn
