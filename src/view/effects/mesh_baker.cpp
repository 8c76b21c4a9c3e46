/*
 * Merges skinned meshes that share a material into fewer renderers. Bake gathers the enabled
 * skins, SplitIntoBatches groups them by material and size, and BakeToBatch builds one object for
 * each group. The vertices are stored in world space as they stand at that moment, and the
 * original bones go on moving them, so the bones' objects must outlive the merge.
 */
#include "view/effects/mesh_baker.h"

#include <bit>

#include "engine/drawing/renderers/skinned_renderer.h"
#include "engine/particles/particles.h"
#include "engine/templates/setting_text.h"
#include "foundation/collections/lists.h"

namespace vorn {
namespace {

// Adds the skin as it stands now, in the world. What follows no bone follows the skin's object.
void AppendSkin(SkinnedRenderer& skin, SkinnedRenderer& merged, Mesh& mesh) {
  MeshData posed = skin.BakedPose();
  const auto firstBone = static_cast<uint16_t>(merged.bones.size());
  // One past the skin's last bone stands for its own object. If 20 bones are merged already and
  // the skin has 30, its bone 5 becomes 25, and a vertex without a bone gets 50.
  const auto noBone = static_cast<uint16_t>(skin.bones.size());
  posed.bones.resize(posed.positions.size(), noBone);
  for (uint16_t& bone : posed.bones) bone = firstBone + std::min(bone, noBone);
  mesh.Append(posed, skin.Object().LocalToWorld());

  // Runs one past the bones to add the skin's object, which also takes the place of missing bones.
  // Bones and bind poses must grow together, as they share their index.
  for (size_t i = 0; i <= noBone; ++i) {
    SceneObject* bone = i < noBone && skin.bones[i] ? skin.bones[i].Get() : &skin.Object();
    merged.bones.emplace_back(bone);
    // The vertices are in world space now, so the bind pose is the bone's current inverse. Bone
    // and bind pose cancel out at first, and nothing jumps.
    mesh.bindPoses.push_back(bone->WorldToLocal());
  }
}

}  // namespace

std::vector<SceneObject*> MeshBaker::Bake(std::span<SceneObject* const> objects) const {
  Batch skins;
  for (const SceneObject* object : objects) {
    for (SkinnedRenderer* skin : object->GetAllInChildren<SkinnedRenderer>()) {
      if (skin->IsEnabled()) skins.push_back(skin);
    }
  }
  std::vector<SceneObject*> merged;
  for (const Batch& batch : SplitIntoBatches(skins)) merged.push_back(&BakeToBatch(batch));
  return merged;
}

std::vector<MeshBaker::Batch> MeshBaker::SplitIntoBatches(const Batch& skins) {
  std::vector<Batch> byMaterial;
  for (SkinnedRenderer* skin : skins) {
    // Has nothing to merge, and so isn't disabled either.
    if (!skin->mesh) continue;
    Batch* group = Find(byMaterial, [&](const Batch& other) {
      return other.front()->SharedMaterial() == skin->SharedMaterial();
    });
    (group ? *group : byMaterial.emplace_back()).push_back(skin);
  }

  std::vector<Batch> batches;
  for (const Batch& group : byMaterial) {
    size_t vertices = 0;
    for (SkinnedRenderer* skin : group) {
      vertices += skin->mesh->positions.size();
      // Skins of 40,000, 20,000 and 10,000 vertices give two batches: the third would make 70,000,
      // so it opens a new one and the count restarts at 10,000.
      if (skin == group.front() || vertices > kVertexLimitPerBatch) {
        batches.emplace_back();
        vertices = skin->mesh->positions.size();
      }
      batches.back().push_back(skin);
    }
  }
  return batches;
}

SceneObject& MeshBaker::BakeToBatch(const Batch& batch) const {
  // The batch mustn't be empty; all its skins have this material.
  Material* material = batch.front()->SharedMaterial();
  SceneObject& object = SceneObject::Create(material ? material->Name() : "baked");
  auto& merged = object.Add<SkinnedRenderer>();
  merged.SetSharedMaterial(material);

  Mesh& mesh = merged.OwnMesh();
  for (SkinnedRenderer* skin : batch) {
    AppendSkin(*skin, merged, mesh);
    skin->SetEnabled(false);
  }
  if (!attributesToBake.color) mesh.colors.clear();
  if (!attributesToBake.normal) mesh.normals.clear();
  for (size_t set = 0; set < Mesh::kUvSets; ++set) {
    // UV sets beyond those that the attributes can name are dropped.
    if (set >= std::size(attributesToBake.uv) || !attributesToBake.uv[set]) mesh.uvs[set].clear();
  }
  mesh.Changed();
  return object;
}

void BatchingUtils::TakeParticleSystemsToForeground(SceneObject& root) {
  for (Particles* particles : root.GetAllInChildren<Particles>()) {
    const Material* material = particles->SharedMaterial();
    if (!material || !material->HasKeyword("BATCHED")) continue;
    // A layer is a number but the theme gives a mask: if only bit 5 is set, this gives 5.
    particles->Object().layer = std::countr_zero(Parsed<LayerMask>("foreground").bits);
  }
}

}  // namespace vorn
