// A scene with the demo's theme, fonts and sprites, and a root to put widgets under.
#pragma once

#include <ostream>
#include <string>
#include <string_view>

#include "engine/support/test_scene.h"
#include "engine/widgets/ui_root.h"

namespace vorn {

// Finds what is below a root.
class WidgetFinder {
 public:
  static void SetScreen(int width, int height);

  // Of the first object with that id or name, anywhere below the root.
  SceneObject& Object(std::string_view name) const;
  template <class T = Widget>
  T& Get(std::string_view name) const {
    return *Handle<T>(Object(name).Get<T>());
  }
  Rect RectOf(std::string_view name) const;  // of its widget, in the root's space

  UiRoot* root = nullptr;
};

class WidgetScene : public TestScene, public WidgetFinder {
 public:
  WidgetScene();  // 1280 by 720 pixels

  SceneObject& Show(std::string xml) { return Make(std::move(xml), &root->Object()); }
};

void PrintTo(const Rect& rect, std::ostream* out);

}  // namespace vorn
