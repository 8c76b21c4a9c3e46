// All that the engine asks of the graphics device. Textures, meshes and shaders are sent to it when
// they are first used, and again when they have changed.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "engine/drawing/materials/properties.h"
#include "engine/drawing/textures/image.h"
#include "foundation/math/rect.h"

namespace vorn {

class Mesh;
class Shader;

class Gpu {
 public:
  struct Pass {
    const Texture* target;
    Rect viewport;  // [pixels] nothing outside it is touched
    std::optional<Color> clearColor;
    bool clearDepth = false;
  };

  struct Instance {
    Matrix4 pose;
    Color tint = kWhite;
  };

  struct Call {
    const Mesh* mesh;
    size_t part = 0;
    const Shader* shader;
    // The first that has a property gives it; the keywords are those of all. Any may be null.
    std::array<const Properties*, 4> properties{};
    std::span<const Instance> instances;
    bool mirrored = false;     // the poses turn the mesh inside out
    std::optional<Rect> clip;  // [pixels]
  };

  // For the log, and for choosing a level of detail.
  struct Facts {
    std::string version, shaderLanguage, name, vendor;
    int maxTextureSize = 0;  // [texels]
  };

  // OpenGL ES 3 without a window. Throws if the machine has none.
  static std::unique_ptr<Gpu> OpenOffScreen();

  virtual ~Gpu() = default;

  virtual bool IsSoftware() const = 0;  // the processor does its work, and every pixel counts
  virtual Facts Describe() const { return {}; }

  // Compiles it now, without keywords, instead of at its first draw.
  virtual void WarmUp(const Shader&) {}

  virtual void Begin(const Pass& pass) = 0;
  // A shader that doesn't compile is logged once, and draws nothing.
  virtual void Draw(const Call& call) = 0;
  virtual Image Read(const Texture& target) = 0;  // RGBA
  // The frame is done: this goes to the window, if there is one.
  virtual void Show(const Texture& target) = 0;
};

}  // namespace vorn
