// Which rules a battle was fought by. A recording of another version can't be played.
#pragma once

#include <cstdint>

namespace vorn::Constants {

inline constexpr int32_t BATTLE_ENGINE_VERSION = 40;

}  // namespace vorn::Constants
