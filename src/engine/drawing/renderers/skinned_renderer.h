// A model whose vertices follow other objects, one each: a <skin> of shapes that name their bone.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/drawing/renderers/mesh_renderer.h"

namespace vorn {

class SkinnedRenderer : public MeshRenderer {
 public:
  // By the mesh's numbers. For one that is missing, the vertices stay as the mesh has them.
  std::vector<Handle<SceneObject>> bones;

  // The mesh as the bones hold it just now, in this object's space.
  const Mesh& BakedPose();

  void Submit(DrawList& list) override { SubmitParts(list, BakedPose()); }
  void Declare(Settings& settings) override;

 private:
  BoundingBox LocalBounds() override { return BakedPose().bounds; }
  void TakeBones(const std::vector<SceneObject*>& named) override;
  bool HasChanged();

  Mesh baked_;
  std::vector<Matrix4> moves_, normalMoves_;  // for each bone
  std::vector<uint32_t> bakedAt_, versions_;
};

}  // namespace vorn
