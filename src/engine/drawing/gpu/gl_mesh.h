// A Mesh in the GL.
#pragma once

#include <span>

#include "engine/drawing/gpu/gl.h"
#include "engine/drawing/gpu/gpu.h"

namespace vorn {

class GlMesh : public GlCopy {
 public:
  ~GlMesh() override;

  // With the program and the state that are set.
  void Draw(const Mesh& mesh, size_t part, std::span<const Gpu::Instance> instances);

 private:
  enum Buffer { kVertices, kIndices, kInstances, kBufferCount };

  void Create();
  void Upload(const Mesh& mesh);

  GLuint array_ = 0;
  GLuint buffers_[kBufferCount]{};
  size_t indexCount_ = 0;
};

}  // namespace vorn
