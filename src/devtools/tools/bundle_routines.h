// The developers' entries for asset bundles.
#pragma once

#include <string>

namespace vorn {

std::string MenuPathOfBundle(std::string name);  // "troop/lum-mote"
void LoadAllBundles();                           // of this device's level of detail
void LoadOneBundle(const std::string& name);
void ClearBundleCache();  // and restarts, since the assets in use go with it

}  // namespace vorn
