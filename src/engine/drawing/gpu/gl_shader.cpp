/*
 * Makes GL programs from a shader's single source, which holds both stages. ProgramFor compiles
 * one for each combination of keywords and filter when it is first asked for, and keeps it until
 * the copy ends. Each stage gets a common opening, its own opening, the keywords as defines and
 * then the code. The active uniforms are listed once after linking, so that a draw needn't ask the
 * GL for them.
 */
#include "engine/drawing/gpu/gl_shader.h"

#include <fmt/format.h>

#include <string>

#include "foundation/logging/logger.h"

namespace vorn {
namespace {

// The version has to come before everything else in the source, so nothing may precede it, not
// even an empty line.
constexpr std::string_view kCommonOpening = R"(#version 300 es
precision highp float;
precision highp sampler2DShadow;
)";

// The locations are those of GlAttribute.
constexpr std::string_view kVertexOpening = R"(#define VERTEX
#define passed out
layout(location = 0) in vec4 vertexPosition;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec4 vertexColor;
layout(location = 3) in vec2 vertexUv0;
layout(location = 4) in vec2 vertexUv1;
layout(location = 5) in vec2 vertexUv2;
layout(location = 6) in vec2 vertexUv3;
layout(location = 7) in mat4 pose;
layout(location = 11) in vec4 tint;
uniform mat4 worldToClip;
)";

// With passed as out in one stage and in in the other, a single declaration in the shared code
// serves both.
constexpr std::string_view kFragmentOpening = R"(#define passed in
out vec4 fragment;
)";

std::string InfoLogOf(GLuint object, decltype(&glGetShaderInfoLog) get) {
  // A longer log is cut to 2047 characters.
  char text[2048] = "";
  get(object, sizeof text, nullptr, text);
  return text;
}

// Gives what the compiler has to say.
std::string AttachStage(GLuint program, GLenum kind, const std::string& code) {
  const std::string source = fmt::format(
      "{}{}{}", kCommonOpening, kind == GL_VERTEX_SHADER ? kVertexOpening : kFragmentOpening, code);
  const char* text = source.c_str();
  const GLuint stage = glCreateShader(kind);
  glShaderSource(stage, 1, &text, nullptr);
  glCompileShader(stage);
  glAttachShader(program, stage);
  glDeleteShader(stage);  // when the program goes
  // The stage can still be asked, since the program that it is attached to keeps it.
  return InfoLogOf(stage, glGetShaderInfoLog);
}

std::vector<GlProgram::Uniform> UniformsOf(GLuint program) {
  std::vector<GlProgram::Uniform> uniforms;
  GLint count = 0;
  glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
  for (GLint i = 0; i < count; ++i) {
    char name[128] = "";
    GLint size = 0;
    GLenum type = 0;
    glGetActiveUniform(program, i, sizeof name, nullptr, &size, &type, name);
    // The type decides later which glUniform call fills it.
    uniforms.push_back({name, glGetUniformLocation(program, name), type});
  }
  return uniforms;
}

GlProgram Compile(const Shader& shader, uint32_t keywords) {
  std::string code;
  for (size_t i = 0; i < shader.keywords.size(); ++i) {
    // Bit i belongs to keyword i, just as KeywordsOf sets them: 5 defines the first and the third.
    if (keywords >> i & 1) code += fmt::format("#define {}\n", shader.keywords[i].Text());
  }
  // Starts the count anew, so that the compiler's messages give the lines of the shader's own code
  // without the openings and defines.
  code += "#line 1\n" + shader.code;

  const GLuint program = glCreateProgram();
  std::string complaints = AttachStage(program, GL_VERTEX_SHADER, code);
  complaints += AttachStage(program, GL_FRAGMENT_SHADER, code);
  glLinkProgram(program);
  GLint linked = GL_FALSE;
  glGetProgramiv(program, GL_LINK_STATUS, &linked);
  // The stages aren't checked one by one, because a stage that didn't compile makes the link fail
  // as well.
  if (linked) return {program, UniformsOf(program)};

  Logger::Error(0, shader.Name() + ".glsl:", complaints + InfoLogOf(program, glGetProgramInfoLog));
  glDeleteProgram(program);
  return {};
}

}  // namespace

GlShader::~GlShader() {
  if (!context) return;
  for (const auto& [use, program] : programs_) glDeleteProgram(program.name);
}

const GlProgram& GlShader::ProgramFor(const Shader& shader, uint32_t keywords,
                                      std::optional<TextureFilter> filter) {
  const auto [place, isNew] = programs_.try_emplace({keywords, filter});
  // A failure is kept too, as a program with the name 0. The error is thus logged once for each
  // combination and not in every frame.
  if (isNew) place->second = Compile(shader, keywords);
  return place->second;
}

}  // namespace vorn
