/*
 * Sets up a scene with the unpacked assets, a screen of fixed size and a UI root, and finds
 * widgets below that root by name. Lookups go through Object, which throws with the missing name,
 * so a misspelt one is easy to tell.
 */
#include "engine/support/widget_scene.h"

#include <stdexcept>

#include "engine/drawing/screen.h"
#include "engine/widgets/bounds.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

// Looks at the object itself, then through each child's whole branch before the next child. Of two
// with the same name, the one in the earlier branch wins.
SceneObject* FindBelow(SceneObject& object, std::string_view name) {
  if (object.name == name) return &object;
  for (const auto& child : object.Children()) {
    if (SceneObject* found = FindBelow(*child, name)) return found;
  }
  return nullptr;
}

}  // namespace

WidgetScene::WidgetScene() {
  Service<Assets>().Mount(std::make_unique<AssetFolder>(UnpackedAssets()));
  SetScreen(1280, 720);
  root = Make("<root/>").Get<UiRoot>();
}

void WidgetFinder::SetScreen(int width, int height) {
  Service<Screen>().Resize(width, height);
}

SceneObject& WidgetFinder::Object(std::string_view name) const {
  if (SceneObject* found = FindBelow(root->Object(), name)) return *found;
  throw std::logic_error("There is no object " + std::string(name));
}

Rect WidgetFinder::RectOf(std::string_view name) const {
  const Rect rect = Get(name).LocalRect();
  return Transformed(rect, SpaceBetween(Object(name), &root->Object()));
}

// GoogleTest calls this to show a Rect in a failed expectation.
void PrintTo(const Rect& rect, std::ostream* out) {
  *out << '(' << rect.x << ", " << rect.y << ", " << rect.width << " by " << rect.height << ')';
}

}  // namespace vorn
