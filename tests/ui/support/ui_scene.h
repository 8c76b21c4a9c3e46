// A SessionScene with the interface's root, its ports filled, and a hand to tap with.
#pragma once

#include "engine/support/test_hand.h"
#include "engine/support/widget_scene.h"
#include "session/support/session_scene.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

class UiScene : public SessionScene, public WidgetFinder {
 public:
  explicit UiScene(const SessionOptions& options = {},
                   const std::function<void(Session&)>& connect = {});

  // A template that has no file, as a HUD or on the stack.
  SceneObject& Show(std::string xml) { return ui.Add(WriteTemplate(std::move(xml))); }
  SceneObject& ShowDialog(std::string xml) { return ui.AddDialog(WriteTemplate(std::move(xml))); }

  void Tap(std::string_view name) { hand.Tap(Object(name)); }
  std::string TextOf(std::string_view name) const;  // of that label

  RootUI& ui = RootUI::Instance();
  TestHand hand{*this};
};

}  // namespace vorn
