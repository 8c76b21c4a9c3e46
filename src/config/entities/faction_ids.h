// The names that the config has for factions. Texts of one faction have its suffix behind their
// key.
#pragma once

#include <string_view>

namespace vorn::Constants {

inline constexpr std::string_view FACTION_LUMARCH_ID = "lumarch";
inline constexpr std::string_view FACTION_VORTHANE_ID = "vorthane";
inline constexpr std::string_view FACTION_RAIDS_ID = "raid";
inline constexpr std::string_view FACTION_PROFILE_FACTION = "profileFaction";  // the player's own

inline constexpr std::string_view FACTION_LUMARCH_SUFFIX = "_L";
inline constexpr std::string_view FACTION_VORTHANE_SUFFIX = "_V";

}  // namespace vorn::Constants
