// Gives a whole model another look: a power core's material, a hologram's shader. It reaches all
// meshes on and below an object, the hidden ones too.
#pragma once

#include <vector>

#include "engine/drawing/renderers/mesh_renderer.h"
#include "records/forward.h"

namespace vorn::MaterialUtils {

// With `justShader` each keeps its colours, and takes only the textures _Base and _Stripe as well.
void ReplaceMaterials(SceneObject& root, Material& replacement, bool justShader);
// Nothing without a root, or if the asset is no material that loads.
void SetReplacementMaterial(SceneObject* root, const config::MavelAsset* material, bool justShader);
// The look of what is locked or far away, for the user's faction.
void SetRemoteShader(SceneObject* root);

// To undo a replacement. Meshes that come later aren't in it, and so keep what they wear.
struct MeshMaterials {
  Handle<MeshRenderer> mesh;
  std::vector<Handle<Material>> slots;
};
using SavedMaterials = std::vector<MeshMaterials>;
SavedMaterials GetMaterials(const SceneObject& root);
void SetMaterials(const SavedMaterials& materials);
// Only on those meshes.
void SetReplacementMaterial(const SavedMaterials& meshes, const config::MavelAsset* material);

}  // namespace vorn::MaterialUtils
