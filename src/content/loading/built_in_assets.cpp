#include "content/loading/built_in_assets.h"

#include <algorithm>

#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"

namespace vorn {

std::optional<std::string> BuiltInAssets::Read(std::string_view file) const {
  if (Service<VornDevice>().isLowPerformance) {
    std::string plainer(file);
    plainer.insert(std::min(plainer.rfind('.'), plainer.size()), ".low");
    if (auto bytes = folder_.Read(plainer)) return bytes;
  }
  return folder_.Read(file);
}

}  // namespace vorn
