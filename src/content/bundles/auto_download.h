// Which bundles are downloaded in the background, before the player comes to what is in them.
#pragma once

#include <string>
#include <vector>

namespace vorn {

class BundleLoader;
class UserProfile;

// Of those that there are. `profile` may be null: then none for the player's buildings.
std::vector<std::string> AutoDownloadBundleNames(const BundleLoader& bundles,
                                                 const UserProfile* profile);

}  // namespace vorn
