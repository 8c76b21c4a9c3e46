/*
 * Opens OpenGL ES 3 through EGL without any surface, so that drawing goes only to frame buffers,
 * and hands the context to MakeGlGpu. The context is current on the thread that made it.
 */
#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <fmt/format.h>

#include <stdexcept>

#include "engine/drawing/gpu/gl_gpu.h"

namespace vorn {
namespace {

// The display stays open: the driver takes long to load, and leaks when it is unloaded.
class OffScreenContext : public GlContext {
 public:
  OffScreenContext() {
    constexpr EGLint kVersion[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    // If either step fails, context_ stays EGL_NO_CONTEXT, and the check below catches it.
    if (eglInitialize(display_, nullptr, nullptr) && eglBindAPI(EGL_OPENGL_ES_API)) {
      context_ = eglCreateContext(display_, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, kVersion);
    }
    if (!context_ || !eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, context_)) {
      throw std::runtime_error(
          fmt::format("there is no OpenGL ES 3 off screen (EGL error {:#x})", eglGetError()));
    }
  }
  ~OffScreenContext() override {
    // EGL puts off destroying a context while it is current, so it is released first.
    eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(display_, context_);
  }

 private:
  EGLDisplay display_ = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, nullptr, nullptr);
  EGLContext context_ = EGL_NO_CONTEXT;
};

}  // namespace

std::unique_ptr<Gpu> Gpu::OpenOffScreen() {
  return MakeGlGpu(std::make_unique<OffScreenContext>());
}

}  // namespace vorn
