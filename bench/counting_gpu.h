// Takes the GL's place, so that what is left of a frame is our own work.
#pragma once

#include <cstddef>
#include <stdexcept>

#include "engine/drawing/gpu/gpu.h"
#include "engine/drawing/meshes/mesh.h"

namespace vorn {

struct GpuCounts {
  size_t calls = 0, triangles = 0;  // until somebody sets them back
  size_t trianglesOfLastPass = 0;
};

class CountingGpu : public Gpu {
 public:
  explicit CountingGpu(GpuCounts& counts) : counts_(counts) {}

  bool IsSoftware() const override { return true; }
  void Begin(const Pass&) override { counts_.trianglesOfLastPass = 0; }
  void Draw(const Call& call) override {
    const size_t triangles = call.instances.size() * call.mesh->Part(call.part).size() / 3;
    ++counts_.calls;
    counts_.triangles += triangles;
    counts_.trianglesOfLastPass += triangles;
  }
  Image Read(const Texture&) override { throw std::logic_error("It has no pixels."); }
  void Show(const Texture&) override {}

 private:
  GpuCounts& counts_;
};

}  // namespace vorn
