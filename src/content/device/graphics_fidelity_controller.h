// In a world's scene: tells all shaders the device's levels of lighting and water, and tints the
// overlay that sets the scene's mood.
#pragma once

#include "engine/scene/component.h"
#include "foundation/math/color.h"

namespace vorn {

class Renderer;
class TileWorld;

class GraphicsFidelityController : public Component {
 public:
  void UpdateShading();
  void UpdateMoodVisuals(const TileWorld& shown);

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override { UpdateShading(); }

  Handle<Renderer> moodMesh_;
  Color moodColorEdit_ = kWhite;    // at home
  Color moodColorAttack_ = kWhite;  // everywhere else
};

}  // namespace vorn
