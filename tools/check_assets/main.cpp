// Loads every asset of the demo, so that a mistake in one fails the build with its file and line.

#include <fmt/format.h>

#include <filesystem>
#include <set>
#include <string>

#include "engine/assets/assets.h"
#include "engine/scene/stepped_scene.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

// A <part> is only parsed: it is whole where it is used, and is checked there.
void Check(const std::string& name) {
  const Element* xml = Service<Assets>().FindXml(name);
  if (!xml || xml->name != "part") Service<Assets>().LoadAny(name);
}

// Many assets may stumble over the same one.
std::set<std::string> FindMistakes(const std::filesystem::path& folder) {
  const SteppedScene stepped;
  Service<Assets>().Mount(std::make_unique<AssetFolder>(Folder(folder)));
  std::set<std::string> names, mistakes;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    const std::filesystem::path file = entry.path().lexically_relative(folder);
    if (file.extension() != ".xml" && !AssetKind::Find(file.extension().string())) continue;
    const std::string name = (file.parent_path() / file.stem()).generic_string();
    try {
      if (!names.insert(name).second) throw AssetError(name + ": two files have this name");
      Check(name);
    } catch (const std::exception& error) {
      mistakes.insert(error.what());
    }
  }
  return mistakes;
}

}  // namespace
}  // namespace vorn

// The folder is the packaged one, unless another is named.
int main(int argc, char** argv) {
  const auto mistakes =
      vorn::FindMistakes(argc > 1 ? argv[1] : vorn::PackagedResourcesPath() / "assets");
  for (const std::string& mistake : mistakes) fmt::print(stderr, "error: {}\n", mistake);
  return mistakes.empty() ? 0 : 1;
}
