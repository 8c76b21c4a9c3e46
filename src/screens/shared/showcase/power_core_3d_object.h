// On the root of a power core's large model, models/troops/cores/large: gives it the colours and
// the emblem of its core, and shows it grey, locked, or coming into being.
#pragma once

#include <vector>

#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/tweens/tween.h"
#include "records/forward.h"

namespace vorn {

class PowerCore3DObject : public Component {
 public:
  // A copy of the model that the config names for the core. Null if there is none.
  static PowerCore3DObject* Load(const config::PowerCoreTemplate& core, SceneObject& parent);

  void Setup(const config::PowerCoreTemplate& core);
  void GreyScale(bool on);   // nobody needs it yet: widgets grey the whole picture
  void Locked(bool locked);  // without its shell

  // From 0, a white-hot stone, to 1.
  float AppearanceProgress() const { return appearanceProgress_; }
  void SetAppearanceProgress(float progress);
  void DoAppearAnimation(float delaySeconds, float seconds);

  void Declare(Settings& settings) override;

 private:
  Handle<MeshRenderer> rendererForColoring_;
  Handle<MeshRenderer> externalRenderer_, internalRenderer_;  // its shell, and what is in that
  std::vector<Handle<Renderer>> emblems_;                     // from either side
  float appearanceProgress_ = 1;
  Tween appearing_;
};

}  // namespace vorn
