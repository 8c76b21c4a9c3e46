// What is told of a raid base, which the alliance attacks one by one.
#pragma once

#include <string>

#include "records/net/battle_ops.h"

namespace vorn {

class BasicDialog;

// The server didn't let the user lock a base or attack it, or didn't take his battle's result. OK:
// of a result, without a reason.
BasicDialog* ShowRaidRefused(commands::LockAttemptStatus status);

BasicDialog* ShowNoTimeToRaid();  // before the event ends

// A text of the chat. If it ends with the damage that a mate has done, as the game posts it for him
// in his language, that becomes a sentence in the user's.
std::string TranslateRaidDamage(std::string text);

}  // namespace vorn
