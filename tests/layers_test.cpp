// No include may point from a layer to one above it.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

namespace {

// Lowest first.
const std::vector<std::string> kLayers = {
    "foundation", "engine", "records", "config",   "model",    "sim",    "net",     "content",
    "app",        "view",   "ui",      "platform", "contests", "social", "devtools"};

// A path without a slash counts whole as its layer name. "records/record.h" gives 2; a first part
// that is no layer gives kLayers.size().
size_t PlaceOf(const std::string& path) {
  const std::string layer = path.substr(0, path.find('/'));
  return static_cast<size_t>(std::ranges::find(kLayers, layer) - kLayers.begin());
}

TEST(Layers, IncludesPointDownwards) {
  const std::filesystem::path source = std::filesystem::path(SOURCE_DIR) / "src";
  for (const auto& entry : std::filesystem::recursive_directory_iterator(source)) {
    if (!entry.is_regular_file()) continue;
    const std::string name = entry.path().lexically_relative(source).generic_string();
    const size_t place = PlaceOf(name);
    // Without this stop, files in an unlisted folder would get the highest place and could include
    // anything.
    ASSERT_LT(place, kLayers.size()) << name << " is in no layer";
    std::ifstream file(entry.path());
    for (std::string line; std::getline(file, line);) {
      if (!line.starts_with("#include \"")) continue;
      // The prefix is 10 characters long, so the search for the closing quote starts behind the
      // opening one.
      const std::string included = line.substr(10, line.find('"', 10) - 10);
      // Equal places pass, so a layer may include itself; an unknown layer fails.
      EXPECT_LE(PlaceOf(included), place) << name << " includes " << included;
    }
  }
}

}  // namespace
