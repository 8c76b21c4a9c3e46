// The arrow that shows the player where to tap. For one over the world see view/highlights.
#pragma once

#include <functional>
#include <optional>

#include "engine/scene/scene_object.h"
#include "foundation/math/vector2.h"

namespace vorn {

class ActionHighlightOverlay : public Component {
 public:
  // Asked in every late frame for the arrow's Position(). No answer ends it.
  using Locate = std::function<std::optional<Vector3>(const SceneObject& arrow)>;

  // Each null if there is no template. One that is not `atTop` lies below every HUD.
  static ActionHighlightOverlay* Create(bool atTop, Locate locate);
  static ActionHighlightOverlay* CreateForUi(SceneObject& target, Vector2 offset);

  bool canRotate = false;  // it points away from the screen's middle
  float lifeLeft = 0;      // [s]; 0 for as long as its target is there

  void Hide() { Object().Destroy(); }
  bool IsHitAt(Vector2 pixel) const;  // it leaves the touch to what it shows

  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;

  Locate locate_;
  Vector2 uiOffset_;
  // Of one that isn't `atTop`.
  int32_t worldDepth_ = -20;
  Vector2 worldOffset_;
};

}  // namespace vorn
