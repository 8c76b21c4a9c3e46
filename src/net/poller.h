// Keeps the server's news coming while the player does nothing that would ask for them.
#pragma once

#include "system/routines/frame_routine.h"

namespace vorn {

class OnlineState;

// Polls at the configured interval whenever the client is online and idle, but neither on the way
// somewhere nor in a battle: maintenance would throw the player out of it. It runs until it is
// stopped, or the session's routines are.
RoutineHandle StartPoll(OnlineState& online);

}  // namespace vorn
