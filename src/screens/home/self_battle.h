// An attack on the user's own base, which no server hears of; for developers.
#pragma once

#include "records/forward.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

// With the prototype's troops; with the user's own for null.
RoutineHandle GoToSelfBattle(const config::PrototypeConfig* prototype);

}  // namespace vorn
