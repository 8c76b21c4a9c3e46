// The top of an interface, <root>: a widget as large as the screen, with its origin at the centre,
// and a panel. It scales itself so that the screen is 2 world units high. On a screen that is too
// narrow for it, everything becomes smaller.
#pragma once

#include <cstdint>

#include "engine/widgets/widget.h"

namespace vorn {

class UiRoot : public Widget {
 public:
  static UiRoot* Of(const SceneObject& object) { return object.GetInParents<UiRoot>(); }

  int32_t ActiveHeight() const;  // [units]; the width is by the aspect
  void SetActiveHeight(int32_t height);
  float PixelsPerUnit() const;

  // Between pixels from the screen's bottom left, and the space of any object below the root.
  Vector2 FromScreen(Vector2 pixels, const SceneObject& object) const;
  Vector2 ToScreen(Vector2 point, const SceneObject& object) const;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  int32_t FixedWidth() const override;
  int32_t FixedHeight() const override { return ActiveHeight(); }
  void FitScreen();

  int32_t activeHeight_ = 720;
  int32_t leastWidth_ = 0;
};

}  // namespace vorn
