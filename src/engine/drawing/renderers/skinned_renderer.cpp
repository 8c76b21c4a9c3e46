/*
 * Moves each vertex of a mesh by the one bone it names, and draws the result. BakedPose() serves
 * both the bounds and the drawing, and bakes again only when HasChanged() finds another version of
 * the mesh, this object or a bone.
 */
#include "engine/drawing/renderers/skinned_renderer.h"

#include "engine/templates/settings.h"

namespace vorn {

REGISTER_ELEMENT(SkinnedRenderer, "skin");

bool SkinnedRenderer::HasChanged() {
  versions_.assign({mesh ? mesh->serial : 0, mesh ? mesh->Version() : 0, Object().PoseVersion()});
  for (const SceneObject* bone : bones) versions_.push_back(bone ? bone->PoseVersion() : 0);
  // The new list is kept at once, so a change is reported once and the caller must bake then.
  std::swap(versions_, bakedAt_);
  return versions_ != bakedAt_;
}

const Mesh& SkinnedRenderer::BakedPose() {
  if (!HasChanged()) return baked_;
  baked_.Clear();
  if (mesh) static_cast<MeshData&>(baked_) = *mesh;

  const Matrix4 worldToLocal = Object().WorldToLocal();
  moves_.assign(bones.size(), Matrix4());
  normalMoves_.assign(bones.size(), Matrix4());
  for (size_t i = 0; i < bones.size(); ++i) {
    if (!bones[i]) continue;
    // Read from the right: the bind pose, then the bone to the world, then the world to this
    // object.
    moves_[i] = worldToLocal * bones[i]->LocalToWorld();
    if (i < baked_.bindPoses.size()) moves_[i] = moves_[i] * baked_.bindPoses[i];
    normalMoves_[i] = PoseOfNormals(moves_[i]);
  }
  for (size_t i = 0; i < baked_.bones.size(); ++i) {
    const size_t bone = baked_.bones[i];
    if (bone >= bones.size()) continue;
    baked_.positions[i] = moves_[bone].TransformPoint(baked_.positions[i]);
    if (baked_.normals.empty()) continue;
    baked_.normals[i] = Normalized(normalMoves_[bone].TransformVector(baked_.normals[i]));
  }
  baked_.Changed();
  return baked_;
}

void SkinnedRenderer::TakeBones(const std::vector<SceneObject*>& named) {
  bones.assign(named.begin(), named.end());
}

void SkinnedRenderer::Declare(Settings& settings) {
  MeshRenderer::Declare(settings);
  settings.Add("bones", bones);
}

}  // namespace vorn
