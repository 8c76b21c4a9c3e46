// How the worlds' time goes: by ticks.
#pragma once

namespace vorn::Constants {

inline constexpr float WORLD_DELTA_TIME = 0.1f;      // [s] in a tick
inline constexpr float ONE_OVER_DELTA_TIME = 10.0f;  // ticks in a second

}  // namespace vorn::Constants
