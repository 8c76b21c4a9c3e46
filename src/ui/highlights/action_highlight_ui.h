// Makes a control something that scripts can point at, show and hide by a key. Without a key of its
// own it goes by "parent/name".
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"
#include "foundation/math/vector2.h"

namespace vorn {

class ActionHighlightOverlay;
class Widget;

enum class ActionHighlightType { Disabled, DownArrow, RotatingArrow };
constexpr std::string_view NamesOf(ActionHighlightType) {
  return "disabled downArrow rotatingArrow";
}

class ActionHighlightUi : public Component {
 public:
  const std::string& HighlightKey() const { return key_; }
  void SetHighlightKey(std::string key);
  bool allowOverride = true;  // a later control with its key takes its place in the registry

  Vector3 GetWorldPosition() const;  // where the arrow points

  void Declare(Settings& settings) override;

 protected:
  // Who overrides one calls it too.
  void OnCreated() override;
  void OnFirstFrame() override;
  void OnEnabled() override { UpdateHighlight(); }
  void OnDisabled() override { SetHighlighted(false); }

 private:
  void UpdateHighlight();
  void SetHighlighted(bool highlighted);

  std::string key_;
  SceneObject& Target() const;

  Handle<SceneObject> target_;  // the part of the control that is to be tapped; null for all of it
  Vector2 offset_;              // [units] of the arrow
  float turn_ = 0;              // [degrees] by which an arrow from above comes from the right
  ActionHighlightType type_ = ActionHighlightType::RotatingArrow;
  bool started_ = false;
  bool highlighted_ = false;
  Handle<ActionHighlightOverlay> arrow_;
};

// A button's.
class VornButton : public ActionHighlightUi {
 public:
  Handle<Widget> background;

  void Declare(Settings& settings) override;
};

}  // namespace vorn
