// Short texts that stand over the world.
#pragma once

#include <string>

#include "engine/scene/scene_object.h"
#include "engine/tweens/tween.h"
#include "foundation/math/color.h"
#include "foundation/math/vector2.h"

namespace vorn {

class Label;

// Follows an object, and ends with it.
class FloatingTooltipOverlay : public Component {
 public:
  // Null without a template or a world view.
  static FloatingTooltipOverlay* Show(SceneObject& followed, std::string text);
  void Set(SceneObject& followed, std::string text);

  Vector3 offset;  // [tiles] from that object

  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;

  Handle<Label> label_;
  Handle<SceneObject> followed_;
};

// Stays at a place for a while, in real time, fades and hides. It can be used again. Beside the
// screen's edge it moves in, so that it can be read.
class GenericTextOverlay : public Component {
 public:
  static GenericTextOverlay* Create();  // null without a template or a world view

  void ShowText(std::string text, Vector3 viewPosition, Vector2 screenOffset, Color color,
                float holdSeconds, float fadeSeconds);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnLateFrame() override;
  void KeepOnScreen();

  Handle<Label> label_;
  Vector3 viewPosition_;
  Vector3 labelPosition_;  // as in the template
  float labelAlpha_ = 1;
  Tween fade_;
};

}  // namespace vorn
