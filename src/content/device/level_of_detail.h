// How much detail a device can afford, and how an asset's plainer variant is named.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace vorn {

enum class ELODLevel : uint8_t { Low, High };
std::string_view Name(ELODLevel level);

// The demo's variants are whole bundles, so nobody asks for these yet.
namespace LODUtils {

// "models/tank.dat" at Low is "models/tank_low.dat".
std::string FormatForLOD(std::string_view asset, ELODLevel level);
ELODLevel GetLODLevel(std::string_view asset);
std::string GetBaseAsset(std::string_view asset);

}  // namespace LODUtils
}  // namespace vorn
