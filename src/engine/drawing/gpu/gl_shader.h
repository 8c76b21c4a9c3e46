// A Shader in the GL: a program for each set of its keywords that has been used, and for each way
// in which its picture is read. llvmpipe compiles anew for each of these, and the cache that Mesa
// keeps on disk has only what was first made of a program.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "engine/drawing/gpu/gl.h"
#include "engine/drawing/materials/shader.h"
#include "engine/drawing/textures/texture.h"

namespace vorn {

struct GlProgram {
  struct Uniform {
    PropertyName name;
    GLint location;
    GLenum type;
  };

  GLuint name = 0;  // 0 if it doesn't compile
  std::vector<Uniform> uniforms;
};

class GlShader : public GlCopy {
 public:
  ~GlShader() override;

  // `keywords` has a bit for each of the shader's. Without a picture it has no filter.
  const GlProgram& ProgramFor(const Shader& shader, uint32_t keywords,
                              std::optional<TextureFilter> filter);

 private:
  std::map<std::pair<uint32_t, std::optional<TextureFilter>>, GlProgram> programs_;
};

}  // namespace vorn
