// How many effects of one stackKey an entity carries, and what one more cast does to a full stack.
// A client feature chooses between two rules, so it is part of what makes a battle repeat.
#pragma once

#include "records/forward.h"

namespace vorn {

class EntityEffects;
struct CastData;

// True when the template's stack is full, so that the cast adds nothing. It then prolongs what
// would end soonest; what has no running time stays as it is.
bool TryRefreshStack(EntityEffects& effects, const config::EffectTemplate& effectTemplate,
                     const CastData& cast);

}  // namespace vorn
