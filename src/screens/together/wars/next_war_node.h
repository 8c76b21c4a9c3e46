// The ways to the base that the running war has the user attack next. Each runs by itself; the
// result tells whether it is still under way, and is empty where there is no such base.
#pragma once

#include "system/routines/frame_routine.h"

namespace vorn {

// He chooses his squad, pays, and spends one of his strikes.
RoutineHandle AttackNextWarNode();

// To look only. From there he comes back to the war's screen.
RoutineHandle ScoutNextWarNode();

}  // namespace vorn
