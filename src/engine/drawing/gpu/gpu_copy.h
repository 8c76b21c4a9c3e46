// What the Gpu has made of a texture, a mesh or a shader. That keeps it, and so it ends with it.
#pragma once

#include <memory>

namespace vorn {

struct GpuCopy {
  virtual ~GpuCopy() = default;

  bool isStale = true;
};

class CopiedToGpu {
 public:
  mutable std::unique_ptr<GpuCopy> gpuCopy;  // for the Gpu alone

 protected:
  void MarkGpuCopyStale() {
    if (gpuCopy) gpuCopy->isStale = true;
  }
};

}  // namespace vorn
