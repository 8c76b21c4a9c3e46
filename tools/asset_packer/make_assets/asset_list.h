// The one list that says where each asset goes: demo/bundles.xml, which explains itself.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/templates/element.h"

namespace vorn {

// "models/keep.low.xml" takes the place of "models/keep.xml" on a weak device.
inline constexpr std::string_view kLowSuffix = ".low";
// The texture of the atlas "ui/sprites" is "ui/sprites_sheet".
inline constexpr std::string_view kSheetSuffix = "_sheet";

std::string AssetNameOf(std::string_view file);  // without the extension

struct AssetPlace {
  enum class Kind { kBuiltIn, kBundle, kLeftOut };

  Kind kind;
  std::string name;  // of a bundle, without ".assetbundle"
  std::string scene;
  bool preload = false;
  bool variants = false;
  std::vector<std::string> holds;  // assets and folders; "*" for all that no other place holds
  FilePlace written;
};

struct AssetList {
  struct Copy {
    std::string file;
    std::string from;
  };

  // Throws AssetError, with the line.
  AssetList(std::string_view xml, const std::string& fileName);

  // The place that names it most closely. Throws AssetError if there is none.
  const AssetPlace& PlaceOf(std::string_view file) const;
  static bool Holds(std::string_view entry, std::string_view file);

  std::string file;
  std::vector<AssetPlace> places;
  std::vector<Copy> copies;

 private:
  void Add(const Element& element);
  void AddPlace(const Element& element, AssetPlace::Kind kind);
};

}  // namespace vorn
