// The packer's second step: checks the assets, and deals them out as the list says, to the
// resources that come with the program and to the bundles that a server publishes.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "asset_packer/pack_assets/asset_check.h"

namespace vorn {

class GameData;
struct AssetList;

struct PackFolders {
  std::filesystem::path assets;     // of the first step. It gets the links of all asset ids
  std::filesystem::path resources;  // gets assets/, the manifest and AssetBundlesConfig
  std::filesystem::path content;    // gets AssetBundles/, as the client asks for it
};

struct PackedAssets {
  Mistakes mistakes;                  // with any, nothing is written
  std::vector<std::string> repacked;  // the bundles that have changed
};

// `environment` is the server for which the bundles are published.
PackedAssets PackAssets(const AssetList& list, const GameData& config,
                        const std::string& environment, const PackFolders& folders);

}  // namespace vorn
