// Finds the assets that the game config names, and writes the resource links to them.
#pragma once

#include <string>
#include <vector>

#include "asset_packer/pack_assets/asset_check.h"

namespace vorn {

class GameData;
struct AssetList;

struct AssetLink {
  // The link as the asset `linkName`, with the JPEG data that it carries.
  Files FilesAs(const std::string& linkName, const Files& assets) const;
  // For a built-in asset, whose low variant keeps its own name.
  AssetLink ToLowVariant(const Files& assets) const;

  std::string id;
  bool hasLODs = false;
  std::string file;    // among the assets; the link goes where this goes
  std::string sprite;  // of the atlas in that file
};

// One for each MavelAsset. It is a mistake when the config names an asset or a scene that doesn't
// exist, or is left out of the game.
std::vector<AssetLink> FindLinks(const GameData& config, const AssetList& list, const Files& assets,
                                 Mistakes& mistakes);

}  // namespace vorn
