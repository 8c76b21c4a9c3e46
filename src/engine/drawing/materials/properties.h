// Named values for shaders, and the keywords that switch parts of them on. A material has them, a
// single draw may have more, and Drawing has those that all shaders see.
#pragma once

#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/scene/handle.h"
#include "foundation/math/color.h"
#include "foundation/math/matrix4.h"
#include "foundation/math/vector2.h"

namespace vorn {

class Texture;

// A name that compares at once. Making one looks it up: keep those that are used in every frame.
class PropertyName {
 public:
  PropertyName(std::string_view text);
  PropertyName(const char* text) : PropertyName(std::string_view(text)) {}
  PropertyName(const std::string& text) : PropertyName(std::string_view(text)) {}

  const std::string& Text() const { return *text_; }
  bool operator==(const PropertyName&) const = default;

 private:
  const std::string* text_;
};

// What most shaders call their picture, and the colour that it is multiplied by.
inline const PropertyName kMainTexture = "_MainTex";
inline const PropertyName kMainColor = "_Color";

// The vector beside each texture of a shader: its scale in x and y, its offset in z and w.
PropertyName TilingOf(PropertyName texture);

class Properties {
 public:
  // A float is the x of a vector, and a colour is a vector.
  using Value = std::variant<Vector4, Matrix4, Handle<const Texture>>;

  void Set(PropertyName name, float value) { Store(name, Vector4{value}); }
  void Set(PropertyName name, Color value) {
    Store(name, Vector4{value.r, value.g, value.b, value.a});
  }
  void Set(PropertyName name, Vector3 value) { Store(name, Vector4{value.x, value.y, value.z}); }
  void Set(PropertyName name, Vector4 value) { Store(name, value); }
  void Set(PropertyName name, const Matrix4& value) { Store(name, value); }
  void Set(PropertyName name, const Texture* value);  // none reads as white
  void Store(PropertyName name, Value value);

  const Value* Find(PropertyName name) const;

  void SetKeyword(PropertyName keyword, bool on);
  bool HasKeyword(PropertyName keyword) const;

  bool HasNewPixels() const;  // of a texture, which the Gpu hasn't got yet
  bool IsEmpty() const { return values_.empty() && keywords_.empty(); }
  bool operator==(const Properties&) const = default;  // set alike, in the same order

 private:
  std::vector<std::pair<PropertyName, Value>> values_;
  std::vector<PropertyName> keywords_;
};

}  // namespace vorn
