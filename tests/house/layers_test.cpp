// Who may include whom.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "source_tree.h"

namespace vorn {
namespace {

// Lowest first.
const std::vector<std::string> kLayers = {"foundation", "system",   "records", "config", "model",
                                          "sim",        "net",      "gateway", "engine", "content",
                                          "session",    "platform", "ui",      "view",   "screens",
                                          "devtools",   "app"};

// The folders of the libraries that draw or sound.
const std::vector<std::string> kMediaLibraries = {"SDL", "EGL/", "GLES", "freetype/", "ft2build"};

// A path such as sim/battle/x.h gives sim. Without a slash the whole path is returned, which is
// then in no layer.
std::string LayerOf(const std::string& path) {
  return path.substr(0, path.find('/'));
}

// An unknown layer gets 17, the number of layers. That is below no other place, so MayInclude
// refuses it as a target.
size_t PlaceOf(const std::string& layer) {
  return static_cast<size_t>(std::ranges::find(kLayers, layer) - kLayers.begin());
}

// The exceptions have to come before the comparison of places. By that alone net, at 6, may
// include model, at 4, but not content, at 9.
bool MayInclude(const std::string& layer, const std::string& included) {
  if (included == layer) return true;
  if (included == "gateway") return false;  // only programs and tests know of the stand-in
  if (layer == "engine") return included == "foundation" || included == "system";
  return PlaceOf(included) < PlaceOf(layer);
}

bool IsMediaLibrary(const std::string& header) {
  return std::ranges::any_of(kMediaLibraries, [&](auto& name) { return header.starts_with(name); });
}

TEST(Layers, IncludesPointDownwardsAndOnlyTheEngineDrawsOrSounds) {
  const std::filesystem::path source = SourceTree() / "src";
  for (const auto& entry : std::filesystem::recursive_directory_iterator(source)) {
    if (!entry.is_regular_file() || entry.path().extension() == ".md") continue;
    const std::string name = entry.path().lexically_relative(source).generic_string();
    const std::string layer = LayerOf(name);
    ASSERT_LT(PlaceOf(layer), kLayers.size()) << name << " is in no layer";
    std::ifstream file(entry.path());
    for (std::string line; std::getline(file, line);) {
      if (!line.starts_with("#include ")) continue;
      // The quote or bracket is at index 9, right after the directive and its space, and the name
      // runs from index 10 to the closing sign. Quoted headers are held to the layers, bracketed
      // ones to the media libraries.
      const std::string header = line.substr(10, line.find_first_of("\">", 10) - 10);
      const bool allowed = line[9] == '"' ? MayInclude(layer, LayerOf(header))
                                          : layer == "engine" || !IsMediaLibrary(header);
      EXPECT_TRUE(allowed) << name << " includes " << header;
      // The layer rule can't see this case, as both files are in screens. The shared ones may not
      // depend on the screens built from them.
      EXPECT_FALSE(name.starts_with("screens/shared/") && header.starts_with("screens/") &&
                   !header.starts_with("screens/shared/"))
          << name << " includes " << header << ", which is made of it";
    }
  }
}

}  // namespace
}  // namespace vorn
