// How a surface looks: a shader, and values for its properties. All who use it see a change; see
// Renderer::OwnMaterial.
//
//   <material shader="shaders/unlit" queue="3100" keywords="GREY" _Color="gold"
//   _MainTex="art/glow"/>
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/assets/asset.h"
#include "engine/drawing/materials/properties.h"
#include "engine/drawing/materials/shader.h"
#include "engine/drawing/serial.h"

namespace vorn {

class Material : public Asset, public Properties {
 public:
  Material() = default;
  explicit Material(const Shader& drawnWith) : shader(&drawnWith) {}
  std::unique_ptr<Material> Copy() const;

  Handle<const Shader> shader;   // the values stay when it is exchanged
  std::optional<int32_t> queue;  // instead of the shader's
  int32_t Queue() const { return queue ? *queue : shader ? shader->queue : kOpaqueQueue; }

  bool Has(PropertyName name) const;  // its shader has that property

  // What was set, or else the shader's default, or else zero.
  float GetFloat(PropertyName name) const { return GetVector(name).x; }
  Color GetColor(PropertyName name) const;
  Vector4 GetVector(PropertyName name) const;
  const Texture* GetTexture(PropertyName name) const;

  void SetTextureScale(PropertyName texture, Vector2 scale);
  void SetTextureOffset(PropertyName texture, Vector2 offset);
  Vector2 TextureScale(PropertyName texture) const;
  Vector2 TextureOffset(PropertyName texture) const;

  const uint32_t serial = NextSerial<Material>();

  void ReadXml(const Element& root) override;

 private:
  template <class T>
  T ValueOr(PropertyName name, T fallback) const;
};

}  // namespace vorn
