// A number of the player or of the game config, named by a path of the schema's field names:
//
//   "CONFIG.globals.maxPlayerName"   "CONFIG.troops.lum-vanguard-1.level" "PROFILE.profile.nameId"
//
// Nobody needs it yet.
#pragma once

#include <string_view>

namespace vorn {

class PlayerProfile;

// The profile is read as it is sent, a PlayerTO. A path that leads to no number is logged, and
// gives 0.
float GetValueByPath(const PlayerProfile& player, std::string_view path);

}  // namespace vorn
