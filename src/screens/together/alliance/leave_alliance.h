// The player leaves his alliance. A king who leaves others behind names one of them first.
#pragma once

#include "system/routines/frame_routine.h"

namespace vorn {

void AskToLeaveAlliance();

// Without asking. At its end he may still be a member: if he has named nobody. Outside an alliance
// it does nothing.
FrameRoutine LeaveAlliance();

}  // namespace vorn
