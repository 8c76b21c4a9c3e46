// A component that is seen. While it is active and enabled, each camera that has its object's layer
// and its bounds in view asks it what to draw.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/drawing/renderers/draw_list.h"
#include "engine/scene/component.h"

namespace vorn {

// One of a renderer's materials, and the renderer's own copy if it has made one.
struct MaterialSlot {
  MaterialSlot() = default;
  MaterialSlot(const MaterialSlot& other) { *this = other; }
  MaterialSlot(MaterialSlot&&) = default;
  MaterialSlot& operator=(const MaterialSlot& other);  // makes another copy of that

  Handle<Material> used;
  std::unique_ptr<Material> own;
};

class Renderer : public Component {
 public:
  // ---- For all that it draws; see Draw ----
  Color tint = kWhite;  // costs nothing, whereas an own material costs a call of the Gpu
  std::optional<int32_t> queue;
  int32_t order = 0;
  std::optional<Rect> clip;
  bool castsShadows = false;  // a model does, unless it is told otherwise

  // ---- Materials: material="a, b" in a template ----
  size_t MaterialCount() const { return slots_.size(); }
  Material* SharedMaterial(size_t slot = 0) const;  // the one that it draws with, or null
  void SetSharedMaterial(Material* material, size_t slot = 0);
  // From now on it draws with a copy that is its own, to be changed at will. Null if the slot is
  // empty. The copy lasts until this renderer ends or has to copy another material for that slot.
  Material* OwnMaterial(size_t slot = 0);

  // In the world. An empty box is never out of view.
  virtual BoundingBox Bounds();

  // Perhaps several times in a frame, and never without drawing.
  virtual void Submit(DrawList& list) = 0;

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 protected:
  // A subclass that overrides one of these calls it.
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  virtual BoundingBox LocalBounds() { return {}; }
  // The asset that it takes if it is given no material.
  virtual std::string_view DefaultMaterial() const { return {}; }

  // The mesh at its object's pose, with the first material and the fields above.
  Draw DrawOf(const Mesh& mesh) const;

 private:
  void TakeDefaultMaterial();

  std::vector<MaterialSlot> slots_;
  BoundingBox bounds_;
  BoundingBox boundsMadeOf_;
  uint32_t boundsMadeAt_ = 0;  // the version of the pose
};

// Of the active and enabled renderers on and below an object.
BoundingBox BoundsOfSubtree(const SceneObject& root);

}  // namespace vorn
