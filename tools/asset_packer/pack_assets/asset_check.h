// Loads assets as the game would, so that a mistake in one fails the build with its file and line.
#pragma once

#include <map>
#include <set>
#include <string>

#include "asset_packer/make_assets/output_folder.h"

namespace vorn {

using Mistakes = std::set<std::string>;  // many assets may stumble over the same one

// Loads each of `files`; what they refer to may also be among the `others`. Gives those of the
// others that were needed, each with the first asset that needed it. It has a scene of its own.
std::map<std::string, std::string> CheckAssets(const Files& files, const Files& others,
                                               Mistakes& mistakes);

}  // namespace vorn
