// The tags that the config gives buildings. Their case matters.
#pragma once

#include <string_view>

namespace vorn::BuildingTags {

inline constexpr std::string_view Castle = "castle";
inline constexpr std::string_view Wall = "wall";
inline constexpr std::string_view NotMovable = "notMovable";
inline constexpr std::string_view FallbackManaSink = "fallbackManaSink";  // changes nothing yet
inline constexpr std::string_view NotSelectableByAttacker = "notSelectableByAttacker";
inline constexpr std::string_view WallMiddle = "wallmiddle";  // a segment between two walls
inline constexpr std::string_view Mine = "mine";
inline constexpr std::string_view Outpost = "outpost";

}  // namespace vorn::BuildingTags
