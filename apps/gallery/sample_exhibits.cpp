// The templates that show themselves.
#include <filesystem>
#include <set>

#include "engine/assets/assets.h"
#include "engine/templates/object_template.h"
#include "gallery/gallery.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

// The set puts the names in alphabetical order, which a directory iterator doesn't promise, so the
// shots come in the same order each time. Subfolders aren't entered, and a missing folder throws.
std::set<std::string> SamplesIn(const std::string& folder) {
  std::set<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(UnpackedAssets().PathOf(folder))) {
    if (file.path().extension() == ".xml") names.insert(file.path().stem());
  }
  return names;
}

const Exhibit kWidgets("widgets", [](Gallery& gallery) {
  for (const std::string& name : SamplesIn("samples/widgets")) {
    gallery.Show("samples/widgets/" + name);
    gallery.Shot(name);
    gallery.Clear();
  }
});

// Each brings its own camera and light.
const Exhibit kModels("models", [](Gallery& gallery) {
  for (const std::string& name : SamplesIn("samples/sheets")) {
    // Instantiated here and not through Show, so the sheet is destroyed by hand below, before the
    // next one brings a second camera and light.
    SceneObject& sheet =
        Service<Assets>().Load<ObjectTemplate>("samples/sheets/" + name).Instantiate();
    gallery.Shot(name);
    sheet.DestroyNow();
  }
});

}  // namespace
}  // namespace vorn
