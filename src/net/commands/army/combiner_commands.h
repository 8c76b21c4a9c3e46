// The player unlocks, raises and activates a combiner. The commands that finish a step also skip
// it: they pay for whatever time is left.
#pragma once

#include "records/forward.h"

namespace vorn {

class Combiner;
class OnlineState;

namespace StartUnlockCombinerCommand {
void CreateAndEnqueue(OnlineState& online, const Combiner& combiner);
}
// Nothing is queued for one whose unlock has never begun.
namespace PayToSkipUnlockCombinerCommand {
void CreateAndEnqueue(OnlineState& online, const Combiner& combiner);
}

// Nothing is queued at the last level.
namespace LevelUpCombinerCommand {
void CreateAndEnqueue(OnlineState& online, const Combiner& combiner);
}
namespace FinishLevelUpCombinerCommand {
void CreateAndEnqueue(OnlineState& online, const Combiner& combiner);
}

// Nothing is queued at the last rank.
namespace RankUpCombinerCommand {
void CreateAndEnqueue(OnlineState& online, const Combiner& combiner);
}
namespace FinishRankUpCombinerCommand {
void CreateAndEnqueue(OnlineState& online, const Combiner& combiner);
}

// `combiner` may be null.
namespace ActivateCombinerLabCommand {
void CreateAndEnqueue(OnlineState& online, const config::CombinerActivationTemplate& activation,
                      const Combiner* combiner);
}

}  // namespace vorn
