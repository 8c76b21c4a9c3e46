/*
 * Looks up what a material sets, and falls back on the defaults of its shader. The scale and
 * offset of a texture share one vector under the name from TilingOf, so each setter first reads
 * the half that it must keep. ReadXml needs the shader before all else, since its defaults tell
 * which attributes may occur and how their text is read.
 */
#include "engine/drawing/materials/material.h"

#include <fmt/format.h>

#include "engine/assets/assets.h"
#include "engine/drawing/textures/texture.h"
#include "engine/scene/scene.h"
#include "engine/templates/setting_text.h"

namespace vorn {

REGISTER_ASSET(Material, "material");

std::unique_ptr<Material> Material::Copy() const {
  auto copy = std::make_unique<Material>();
  copy->SetName(Name());
  copy->shader = shader;
  copy->queue = queue;
  // Copies only the values and keywords. The const serial rules out assigning a whole Material,
  // and the copy has one of its own.
  static_cast<Properties&>(*copy) = *this;
  return copy;
}

bool Material::Has(PropertyName name) const {
  return shader && shader->defaults.Find(name);
}

template <class T>
T Material::ValueOr(PropertyName name, T fallback) const {
  const Value* value = Find(name);
  if (!value && shader) value = shader->defaults.Find(name);
  // Null stays null here, and a value of another type gives null too. So a value that was set with
  // the wrong type yields the fallback, not the shader's default.
  const T* typed = std::get_if<T>(value);
  return typed ? *typed : fallback;
}

Color Material::GetColor(PropertyName name) const {
  const auto [r, g, b, a] = GetVector(name);
  return {r, g, b, a};
}

Vector4 Material::GetVector(PropertyName name) const {
  return ValueOr(name, Vector4());
}

const Texture* Material::GetTexture(PropertyName name) const {
  return ValueOr(name, Handle<const Texture>());
}

void Material::SetTextureScale(PropertyName texture, Vector2 scale) {
  const Vector2 offset = TextureOffset(texture);
  Set(TilingOf(texture), Vector4{scale.x, scale.y, offset.x, offset.y});
}

void Material::SetTextureOffset(PropertyName texture, Vector2 offset) {
  const Vector2 scale = TextureScale(texture);
  Set(TilingOf(texture), Vector4{scale.x, scale.y, offset.x, offset.y});
}

Vector2 Material::TextureScale(PropertyName texture) const {
  // Without any tiling the scale must be 1, not the zero that GetVector would give.
  const Vector4 tiling = ValueOr(TilingOf(texture), Vector4{1, 1, 0, 0});
  return {tiling.x, tiling.y};
}

Vector2 Material::TextureOffset(PropertyName texture) const {
  const Vector4 tiling = GetVector(TilingOf(texture));
  return {tiling.z, tiling.w};
}

void Material::ReadXml(const Element& root) {
  // Loaded ahead of the loop, so the order of the attributes doesn't matter.
  At(root.place, [&] { shader = &Service<Assets>().Load<Shader>(root.Required("shader")); });
  if (!root.children.empty()) FailAt(root.children[0].place, "a material holds no elements");
  for (const Attribute& attribute : root.attributes) {
    At(attribute.place, [&] {
      if (attribute.name == "queue") {
        queue = Parsed<int32_t>(attribute.value);
      } else if (attribute.name == "keywords") {
        for (const std::string_view keyword : Words(attribute.value)) SetKeyword(keyword, true);
      } else if (const Value* sample = shader->defaults.Find(attribute.name)) {
        // The default serves as a sample: its type decides whether the text is a vector or the
        // name of a texture.
        Store(attribute.name, ParseProperty(attribute.value, *sample));
      } else if (attribute.name != "shader") {
        // The name "shader" was dealt with above, so it is no mistake here.
        throw Mistake(fmt::format("{} has no property \"{}\"", shader->Name(), attribute.name));
      }
    });
  }
}

}  // namespace vorn
