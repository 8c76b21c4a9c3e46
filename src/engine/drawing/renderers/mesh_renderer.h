// Draws a mesh: <model mesh="models/fir"/>, or a <model> with shapes inside (see shapes.h). Each
// part of the mesh has the material of its slot, or else the last; left out, that is
// "materials/model".
#pragma once

#include <memory>

#include "engine/drawing/renderers/renderer.h"

namespace vorn {

class ShapeBuilder;

class MeshRenderer : public Renderer {
 public:
  MeshRenderer();
  ~MeshRenderer() override;

  Handle<Mesh> mesh;
  // From now on it draws a copy of the mesh, or an empty one, that ends with this renderer, also
  // for a copy of this object that was made meanwhile.
  Mesh& OwnMesh();

  // Which of Lighting::lightmaps lights it instead of the sun and the ambient light, if any. The
  // second UVs are scaled by x and y, and offset by z and w.
  int32_t lightmap = -1;
  Vector4 lightmapScaleOffset{1, 1, 0, 0};

  bool isStatic = false;  // it never moves or changes, and so may be batched; see static_batch.h
  bool isBatched = false;

  Material* MaterialOfPart(size_t part) const;

  void Submit(DrawList& list) override;
  void Declare(Settings& settings) override;
  bool ReadElement(const Element& element, Reading& reading) override;
  void OnRead(Reading& reading) override;

 protected:
  BoundingBox LocalBounds() override { return mesh ? mesh->bounds : BoundingBox(); }
  std::string_view DefaultMaterial() const override { return "materials/model"; }
  void SubmitParts(DrawList& list, const Mesh& shown);
  virtual void TakeBones(const std::vector<SceneObject*>& bones);  // those that its shapes name

 private:
  std::unique_ptr<ShapeBuilder> shapes_;  // while it is read
  std::unique_ptr<Mesh> ownMesh_;
  Properties lightmapProperties_;
};

}  // namespace vorn
