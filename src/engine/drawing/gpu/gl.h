// What the sources of the Gpu on OpenGL ES 3 share. Nobody else includes this.
#pragma once

#include <GLES3/gl3.h>

#include "engine/drawing/gpu/gpu_copy.h"
#include "engine/scene/handle.h"

namespace vorn {

// Its GL objects end with it, unless they have ended with their context.
struct GlCopy : GpuCopy {
  Handle<const Tracked> context;
};

// The one that the asset has in this context, or else a new and stale one.
template <class Copy>
Copy& GlCopyOf(const CopiedToGpu& asset, const Tracked& context) {
  if (!asset.gpuCopy || !static_cast<Copy&>(*asset.gpuCopy).context) {
    auto copy = std::make_unique<Copy>();
    copy->context = &context;
    asset.gpuCopy = std::move(copy);
  }
  return static_cast<Copy&>(*asset.gpuCopy);
}

// The inputs of the vertex stage.
enum GlAttribute : GLuint {
  kPositionAttribute,
  kNormalAttribute,
  kColorAttribute,
  kFirstUvAttribute,
  kFirstPoseAttribute = kFirstUvAttribute + 4,
  kTintAttribute = kFirstPoseAttribute + 4
};

}  // namespace vorn
