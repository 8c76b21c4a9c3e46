// Why something can't be done to a raid base, which the alliance attacks one by one.
#pragma once

#include "records/net/battle_ops.h"

namespace vorn {

class BasicDialog;

// The server didn't take a battle's result, or didn't let the user begin one. Null for OK.
BasicDialog* ShowSaveRefused(commands::LockAttemptStatus status);

}  // namespace vorn
