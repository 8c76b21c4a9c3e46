// A Shader in the GL: a program for each set of its keywords that has been used.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/drawing/gpu/gl.h"
#include "engine/drawing/materials/shader.h"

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

  // `keywords` has a bit for each of the shader's.
  const GlProgram& ProgramFor(const Shader& shader, uint32_t keywords);

 private:
  std::map<uint32_t, GlProgram> programs_;
};

}  // namespace vorn
