// What one camera is to draw. Renderers add to it in any order; it is drawn by queue, within a
// queue by order, and then, beyond the last opaque queue, from far to near. Equals keep the order
// of their adding, except that opaque ones are grouped. Neighbours that differ in pose and tint
// only are one call of the Gpu.
#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <span>
#include <vector>

#include "engine/drawing/gpu/gpu.h"
#include "engine/drawing/materials/material.h"
#include "engine/drawing/meshes/mesh.h"

namespace vorn {

class Camera;

// What it points to stays as it is until the camera has drawn. Without a mesh or a material it is
// nothing.
struct Draw {
  bool operator==(const Draw&) const = default;

  const Mesh* mesh = nullptr;
  size_t part = 0;
  const Material* material = nullptr;
  Matrix4 pose;
  Color tint = kWhite;
  const Properties* properties = nullptr;  // win over the material's
  std::optional<int32_t> queue;            // instead of the material's
  int32_t order = 0;
  std::optional<Rect> clip;  // [pixels] of the camera's target
  // Its mesh is small, of one part and made anew for each frame. Neighbours that differ in such a
  // mesh only are one call too.
  bool joins = false;
};

class DrawList {
 public:
  void Add(const Draw& draw);
  const Camera& Viewer() const { return *viewer_; }
  std::span<const Draw> Draws() const { return draws_; }  // as they were added

  // ---- For the engine ----
  // With a `standIn`, what is opaque is drawn with that, and the rest not at all.
  void Reset(const Camera& viewer, const Material* standIn = nullptr);
  void Send(Gpu& gpu, const Properties& ofPass, const Properties& globals);

 private:
  struct Place {
    auto operator<=>(const Place&) const = default;

    int32_t queue;
    int32_t order;
    uint32_t nearnessOrGroup;
    uint32_t index;
  };

  const Mesh& Join(std::span<const Place> run, size_t slot);

  const Camera* viewer_ = nullptr;
  const Material* standIn_ = nullptr;
  Plane eye_;
  std::vector<Draw> draws_;
  std::vector<Place> places_;
  std::vector<Gpu::Instance> instances_;
  std::deque<Mesh> joined_;
};

}  // namespace vorn
