// The packer's first step: every asset as the engine reads it, unpacked in one folder. A folder of
// SVG files becomes an atlas, a recipe becomes a sound, a script becomes a folder of spoken lines,
// and all else is linked to as it is.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace vorn {

struct AssetList;

struct MakeFolders {
  std::filesystem::path sources;
  std::filesystem::path assets;
  std::filesystem::path made;  // atlases and sounds, under the digests of their sources
};

struct MadeAssets {
  std::string digest;               // of all that went in
  std::vector<std::string> remade;  // the atlases and sounds that weren't there from last time
};

// Throws for the first source that is wrong.
MadeAssets MakeAssets(const AssetList& list, const MakeFolders& folders);

}  // namespace vorn
