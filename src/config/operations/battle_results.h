// What a stored battle tells about itself.
#pragma once

#include <vector>

#include "foundation/time/date_time.h"
#include "records/config/meta.h"
#include "records/forward.h"

namespace vorn {

DateTime GetTimestamp(const model::BattleResultTO& result);

// Until the last recorded input, which is the battle's end; from its start, or without the stage
// before the battle from the first input on. Zero without a recording.
TimeSpan GetTimeTaken(const model::BattleResultTO& result, bool ignorePreBattleStage);

// One entry for each type, from storages and mines together.
std::vector<config::Resource> GetRaidedResources(const model::BattleResultTO& result);

}  // namespace vorn
