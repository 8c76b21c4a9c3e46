/*
 * Keeps an asset's level of detail in its name alone, as a mark before the extension, which can be
 * added, looked for and removed.
 */
#include "content/device/level_of_detail.h"

#include <filesystem>

namespace vorn {
namespace {

constexpr std::string_view kLowMark = "_low";

// A dot in a folder's name begins no extension.
std::string_view WithoutExtension(std::string_view asset) {
  return asset.substr(0, asset.size() - std::filesystem::path(asset).extension().native().size());
}

}  // namespace

std::string_view Name(ELODLevel level) {
  return level == ELODLevel::High ? "High" : "Low";
}

std::string LODUtils::FormatForLOD(std::string_view asset, ELODLevel level) {
  return std::string(asset).insert(WithoutExtension(asset).size(),
                                   level == ELODLevel::Low ? kLowMark : "");
}

ELODLevel LODUtils::GetLODLevel(std::string_view asset) {
  return WithoutExtension(asset).ends_with(kLowMark) ? ELODLevel::Low : ELODLevel::High;
}

std::string LODUtils::GetBaseAsset(std::string_view asset) {
  std::string base(asset);
  // In "tank_low.dat" the mark is found at 4 and its 4 characters go, which leaves "tank.dat". A
  // name without the mark comes back as it is.
  const size_t mark = WithoutExtension(asset).rfind(kLowMark);
  return mark == base.npos ? base : base.erase(mark, kLowMark.size());
}

}  // namespace vorn
