/*
 * Groups the static models on and below an object by a key of place, look and materials, then
 * makes one merged model for each group. BatchStaticModels() gathers and disables all of them
 * first, and Merge() then reads their meshes, which they still hold. As equal keys have equally
 * many materials, the models of a batch agree in their number of parts.
 */
#include "engine/drawing/renderers/static_batch.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/drawing/renderers/mesh_renderer.h"

namespace vorn {
namespace {

struct BatchKey {
  bool operator==(const BatchKey&) const = default;

  Vector2 cell;
  int layer;
  bool castsShadows;
  Color tint;
  std::optional<int32_t> queue;
  int32_t order;
  std::vector<Material*> materials;  // for each part
};

struct StaticBatch {
  BatchKey key;
  std::vector<MeshRenderer*> models;
};

BatchKey KeyOf(MeshRenderer& model) {
  constexpr float kCellSide = 32;  // [units]
  const Vector3 cell = model.Bounds().Center() / kCellSide;
  // Rounding down keeps the cells equally wide across zero: an x of -5 falls in cell -1, and 5 in
  // cell 0. Height doesn't count.
  BatchKey key{{std::floor(cell.x), std::floor(cell.z)},
               model.Object().layer,
               model.castsShadows,
               model.tint,
               model.queue,
               model.order};
  for (size_t part = 0; part < model.mesh->PartCount(); ++part) {
    key.materials.push_back(model.MaterialOfPart(part));
  }
  return key;
}

void Merge(const StaticBatch& batch, SceneObject& root) {
  SceneObject& object = SceneObject::Create("batch", &root);
  object.layer = batch.key.layer;
  MeshRenderer& merged = object.Add<MeshRenderer>();
  merged.castsShadows = batch.key.castsShadows;
  merged.tint = batch.key.tint;
  merged.queue = batch.key.queue;
  merged.order = batch.key.order;

  const Matrix4 worldToRoot = root.WorldToLocal();
  Mesh& mesh = merged.OwnMesh();
  for (size_t part = 0; part < batch.key.materials.size(); ++part) {
    merged.SetSharedMaterial(batch.key.materials[part], part);
    // The first part starts at 0 without an entry; if it took 90 indices, the second starts at 90.
    if (part > 0) mesh.partStarts.push_back(mesh.indices.size());
    for (const MeshRenderer* model : batch.models) {
      // All vertices are kept, as the part's indices count from the first one of the whole mesh.
      MeshData piece = *model->mesh;
      const auto indices = model->mesh->Part(part);
      piece.indices.assign(indices.begin(), indices.end());
      mesh.Append(piece, worldToRoot * model->Object().LocalToWorld());
    }
  }
  mesh.Changed();
}

}  // namespace

void BatchStaticModels(SceneObject& root) {
  std::vector<StaticBatch> batches;
  for (MeshRenderer* model : root.GetAllInChildren<MeshRenderer>()) {
    if (!model->isStatic || !model->IsEnabled() || !model->mesh) continue;
    // A lightmap is chosen for each model and is not in the key, and vertices with bones can move.
    if (model->lightmap >= 0 || !model->mesh->bones.empty()) continue;
    const BatchKey key = KeyOf(*model);
    auto batch = std::ranges::find(batches, key, &StaticBatch::key);
    if (batch == batches.end()) batch = batches.insert(batch, {key});
    batch->models.push_back(model);
    model->isBatched = true;
    model->SetEnabled(false);
  }
  for (const StaticBatch& batch : batches) Merge(batch, root);
}

}  // namespace vorn
