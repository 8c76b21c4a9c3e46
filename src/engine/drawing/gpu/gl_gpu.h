// The Gpu on OpenGL ES 3, for whoever has made a context current.
#pragma once

#include <memory>
#include <utility>

#include "engine/drawing/gpu/gpu.h"

namespace vorn {

// Keeps a context current for as long as it lives. There is one at a time.
class GlContext {
 public:
  virtual ~GlContext() = default;

  virtual bool HasWindow() const { return false; }
  virtual std::pair<int, int> WindowPixels() const { return {}; }  // wide and high
  virtual void SwapBuffers() {}
};

std::unique_ptr<Gpu> MakeGlGpu(std::unique_ptr<GlContext> context);

}  // namespace vorn
