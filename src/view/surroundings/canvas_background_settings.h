// On the top object of a base's scenery: it fits the scenery's light to the device, and adds
// ambient effects that are drawn from the canvas config.
#pragma once

#include <span>
#include <vector>

#include "engine/templates/object_template.h"
#include "foundation/math/geometry.h"
#include "records/forward.h"

namespace vorn {

class CanvasBackgroundSettings : public Component {
 public:
  // For IsoCamera::SetHardBounds, if it is wide and high.
  BoundingBox CameraBounds() const {
    return BoundingBox::Around(boundsCenter_, boundsExtents_ * 2);
  }

  // One effect for each level of the config's tree, unless there are some already.
  void Setup(const config::CanvasConfig& canvas);
  // These in the place of all so far.
  void SpawnEnvironmentalEffects(std::span<const config::MavelAsset* const> assets);

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void SpawnEnvironmentalEffect(const config::MavelAsset* asset);

  Vector3 boundsCenter_, boundsExtents_;
  Handle<const ObjectTemplate> spawnPrefab_;
  std::vector<Handle<SceneObject>> effects_;
};

}  // namespace vorn
