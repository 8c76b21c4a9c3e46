// The two ways from a new session into the game. Each gives the routine that ends when the player
// has arrived. A session that has a player already is refused, and the application restarts.
#pragma once

#include "app/login/login_sequence.h"
#include "records/forward.h"

namespace vorn {

// On the selected server. The login keeps the curtain of that lock down, or shows its own.
RoutineHandle StartPlayingOnline(Session& session, LoginOptions options,
                                 Transition::Lock transitionLock = {});

// With the player that the device keeps, or a new one; with a prototype, straight into its battle.
RoutineHandle StartPlayingMocked(Session& session,
                                 const config::PrototypeConfig* prototype = nullptr);

}  // namespace vorn
