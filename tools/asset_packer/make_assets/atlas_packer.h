// Draws SVG files onto one sheet and describes them as an atlas. A file's width and height are its
// size in interface units; data-border="12" (or "left top right bottom") on its <svg> slices it.
#pragma once

#include <string>
#include <vector>

namespace vorn {

struct SvgFile {
  std::string name;  // of the sprite
  std::string text;
};

struct PackedAtlas {
  std::string xml;
  std::string png;
};

// `textureName` is the asset that the sheet will be. With 4 texels for a unit it is sharp in a
// window 2880 high, and its smaller copies in the smaller ones. Throws for a file that is wrong.
PackedAtlas PackAtlas(const std::vector<SvgFile>& files, const std::string& textureName,
                      int texelsPerUnit);

}  // namespace vorn
