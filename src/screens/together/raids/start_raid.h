// The ways to the bases that an alliance raids. Each runs by itself; the result tells whether it is
// still under way.
#pragma once

#include <string>

#include "engine/scene/component.h"
#include "records/config/live.h"
#include "system/routines/frame_routine.h"

namespace vorn {

// It still stands, nobody else is there, and the user can pay for it. His own lock, left over from
// a battle that he couldn't finish, doesn't keep him out.
bool CanRaidNow(const liveconfig::AllianceRaidBase& base);

// Locks the base for the user, has him choose his squad, and takes him there. The base is given
// back if he thinks better of it, also by leaving `asker`, where he has asked, before the answer
// comes. He is told when it isn't his turn.
RoutineHandle StartRaid(std::string eventId, const liveconfig::AllianceRaidBase& base,
                        Handle<Component> asker);

// To look only.
RoutineHandle ScoutRaidBase(std::string eventId, std::string baseId);

}  // namespace vorn
