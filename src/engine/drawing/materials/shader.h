// A .glsl file: both stages of a program in GLSL ES 3, and how its pixels meet the target.
//
//   #pragma queue 3000                 where it is drawn; see draw_list.h. Left out: 2000
//   #pragma blend alpha                none (left out), alpha, premultiplied, add, multiply
//   #pragma depth test                 write (left out), test, off
//   #pragma cull none                  back (left out), none
//   #pragma keywords GREY FADED        each is #defined while it is on
//   #pragma repeat _MainTex            whatever the texture says itself
//   #include "shaders/light"
//   property vec4 _Color = white;      what a material can set: float, vec4, mat4, sampler2D
//   property sampler2D _MainTex;       brings the vec4 _MainTex_ST; see TilingOf
//   passed vec2 uv;                    from the vertex stage to the fragment stage
//   #ifdef VERTEX
//   void main() { uv = vertexUv0; gl_Position = worldToClip * pose * vertexPosition; }
//   #else
//   void main() { fragment = texture(_MainTex, uv) * _Color; }
//   #endif
//
// The vertex stage is given vertexPosition, vertexNormal, vertexColor, vertexUv0 to vertexUv3,
// pose, tint and worldToClip. A plain `uniform` is set by the draw, by the camera (camera_pass.h)
// or for all (Drawing::globals).
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/drawing/gpu/gpu_copy.h"
#include "engine/drawing/materials/properties.h"

namespace vorn {

inline constexpr int32_t kOpaqueQueue = 2000;
inline constexpr int32_t kLastOpaqueQueue = 2500;
inline constexpr int32_t kTransparentQueue = 3000;

class Shader : public Asset, public CopiedToGpu {
 public:
  enum class Blend { kNone, kAlpha, kPremultiplied, kAdd, kMultiply };
  enum class Depth { kWrite, kTest, kOff };
  enum class Cull { kBack, kNone };
  friend constexpr std::string_view NamesOf(Blend) {
    return "none alpha premultiplied add multiply";
  }
  friend constexpr std::string_view NamesOf(Depth) { return "write test off"; }
  friend constexpr std::string_view NamesOf(Cull) { return "back none"; }

  static constexpr size_t kMaxKeywords = 32;

  int32_t queue = kOpaqueQueue;
  Blend blend = Blend::kNone;
  Depth depth = Depth::kWrite;
  Cull cull = Cull::kBack;
  std::vector<PropertyName> keywords;
  std::vector<PropertyName> repeated;
  Properties defaults;  // one for each property
  std::string code;     // plain GLSL, with what it includes

  bool UsesTime() const { return usesTime_; }  // so it moves by itself

  void ReadBytes(std::string_view bytes) override;

 private:
  std::string Translate(std::string_view line, int number);
  void ReadPragma(std::string_view text);
  std::string ReadProperty(std::string_view text);
  std::string Include(std::string_view quotedName);

  bool usesTime_ = false;
};

// A property's value as a file writes it, of the same kind as `sample`: a texture's name, a colour,
// or up to four numbers. Throws Mistake.
Properties::Value ParseProperty(std::string_view text, const Properties::Value& sample);

}  // namespace vorn
