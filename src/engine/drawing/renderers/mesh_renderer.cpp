/*
 * Adds one draw for each part of a mesh to a camera's list, with the material of that part and, if
 * it has one, its lightmap. The mesh comes from a setting, from OwnMesh() or from shapes: while a
 * template is read, ReadElement() gathers these in a builder, and OnRead() turns them into a mesh
 * and drops the builder.
 */
#include "engine/drawing/renderers/mesh_renderer.h"

#include <algorithm>

#include "engine/drawing/lights/lighting.h"
#include "engine/drawing/meshes/shapes.h"
#include "engine/templates/settings.h"

namespace vorn {

REGISTER_ELEMENT(MeshRenderer, "model");

MeshRenderer::MeshRenderer() {
  castsShadows = true;
}

MeshRenderer::~MeshRenderer() = default;

Mesh& MeshRenderer::OwnMesh() {
  if (!ownMesh_) ownMesh_ = std::make_unique<Mesh>();
  // Also true after another mesh was assigned: that is then copied into the same own mesh.
  if (mesh != ownMesh_.get()) {
    static_cast<MeshData&>(*ownMesh_) = mesh ? MeshData(*mesh) : MeshData();
    ownMesh_->Changed();
    mesh = ownMesh_.get();
  }
  return *ownMesh_;
}

Material* MeshRenderer::MaterialOfPart(size_t part) const {
  // Without slots the subtraction wraps to the largest size_t, so that `part` is kept and
  // SharedMaterial() gives null.
  return SharedMaterial(std::min(part, MaterialCount() - 1));
}

void MeshRenderer::Submit(DrawList& list) {
  if (mesh) SubmitParts(list, *mesh);
}

void MeshRenderer::SubmitParts(DrawList& list, const Mesh& shown) {
  Draw draw = DrawOf(shown);
  if (lightmap >= 0 && lightmap < std::ssize(Service<Lighting>().lightmaps)) {
    lightmapProperties_.SetKeyword("LIGHTMAP", true);
    lightmapProperties_.Set("lightmap", Service<Lighting>().lightmaps[lightmap].Get());
    lightmapProperties_.Set("lightmapScaleOffset", lightmapScaleOffset);
    // The draw only points to these, so they are a member that outlives this call.
    draw.properties = &lightmapProperties_;
  }
  for (; draw.part < shown.PartCount(); ++draw.part) {
    draw.material = MaterialOfPart(draw.part);
    list.Add(draw);
  }
}

void MeshRenderer::Declare(Settings& settings) {
  Renderer::Declare(settings);
  settings.Add("mesh", mesh);
  settings.Add("lightmap", lightmap);
  settings.Add("lightmapScaleOffset", lightmapScaleOffset);
  settings.Add("static", isStatic);
}

bool MeshRenderer::ReadElement(const Element& element, Reading& reading) {
  if (!shapes_) shapes_ = std::make_unique<ShapeBuilder>();
  return shapes_->Add(element, reading);
}

void MeshRenderer::OnRead(Reading& reading) {
  Renderer::OnRead(reading);
  if (!shapes_) return;
  if (mesh) throw Mistake("a model has a mesh or shapes, not both");
  mesh = &reading.Keep(std::make_unique<Mesh>());
  shapes_->Fill(*mesh);
  TakeBones(shapes_->Bones());
  shapes_.reset();
}

void MeshRenderer::TakeBones(const std::vector<SceneObject*>& bones) {
  if (bones.size() > 1) throw Mistake("only a <skin> has bones");
}

}  // namespace vorn
