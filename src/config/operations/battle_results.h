// What a stored battle tells about itself.
#pragma once

#include <string_view>
#include <vector>

#include "foundation/time/date_time.h"
#include "records/config/meta.h"
#include "records/forward.h"

namespace vorn {

class GameData;

DateTime GetTimestamp(const model::BattleResultTO& result);

// Until the last recorded input, which is the battle's end; from its start, or without the stage
// before the battle from the first input on. Zero without a recording.
TimeSpan GetTimeTaken(const model::BattleResultTO& result, bool ignorePreBattleStage);

// The zone that a battle of that type names by this id; null for none.
const config::BattleZoneTemplate* FindBattleZone(const GameData& data, std::string_view id,
                                                 config::BattleType type);

// One entry for each type, from storages and mines together.
std::vector<config::Resource> GetRaidedResources(const model::BattleResultTO& result);

}  // namespace vorn
