// Fewer calls of the Gpu for models that move: many skins as a few, which follow the same bones.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class SkinnedRenderer;

class MeshBaker {
 public:
  using Batch = std::vector<SkinnedRenderer*>;
  static constexpr size_t kVertexLimitPerBatch = 65'000;

  // What is kept besides positions, triangles and bones.
  struct Attributes {
    bool color = false;
    bool normal = false;
    bool uv[3] = {};
  } attributesToBake;

  // Merges the visible skins on and below these objects, and disables them. Gives a new root for
  // each batch, which is the caller's.
  std::vector<SceneObject*> Bake(std::span<SceneObject* const> objects) const;

  // Those of one material, up to the limit; a larger one stands alone. None is empty.
  static std::vector<Batch> SplitIntoBatches(const Batch& skins);

 private:
  SceneObject& BakeToBatch(const Batch& batch) const;
};

namespace BatchingUtils {
// Those whose material has the keyword BATCHED: they go to the theme's layer "foreground".
void TakeParticleSystemsToForeground(SceneObject& root);
}  // namespace BatchingUtils

}  // namespace vorn
