// What the config says of an alliance's projects and roles.
#pragma once

#include <cstdint>
#include <optional>

#include "foundation/math/color.h"
#include "records/forward.h"

namespace vorn {

class GameData;

// The levels above and below on the same upgrade path; null when there is none.
const config::AllianceProjectTemplate* GetNextLevel(const GameData& data,
                                                    const config::AllianceProjectTemplate& project);
const config::AllianceProjectTemplate* GetPreviousLevel(
    const GameData& data, const config::AllianceProjectTemplate& project);

// How much a member gives at once. 0 for a project that takes no donations.
int32_t DonationChunkAmount(const config::AllianceProjectTemplate* project);

// Nothing for a role without a colour of its own. No screen shows it yet.
std::optional<Color> GetRoleColor(const config::AllianceRole& role);

}  // namespace vorn
