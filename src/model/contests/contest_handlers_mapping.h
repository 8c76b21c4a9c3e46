// Which class stands for which stage of which type of contest.
#pragma once

#include <memory>

#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class ContestStageBase;
class UserContests;

// Never null, and always of the type's own family: a WarContestStage for a war, and so on. A stage
// without a class of its own gets that of the idle contest. It has no state yet.
std::unique_ptr<ContestStageBase> CreateContestStage(UserContests& contests,
                                                     config::ContestType type,
                                                     const config::ContestTemplate* contest,
                                                     const config::ContestStage& stage);

}  // namespace vorn
