/*
 * Binds a property, found by its name, to one function that reads it as four numbers and one that
 * writes it. The constructor tries the names of the pose first, then the material prefix, then
 * declared settings type by type; where nothing fits, both functions stay empty. FromKeys turns a
 * clip's keys into the same kind of numbers that Read gives, so that they can be mixed before
 * Write.
 */
#include "engine/motion/animated_property.h"

#include <cmath>
#include <cstring>

#include "engine/drawing/renderers/renderer.h"
#include "engine/templates/declared_value.h"
#include "foundation/math/rounding.h"

namespace vorn {
namespace {

constexpr std::string_view kMaterialPrefix = "material.";

float Dot(Vector4 a, Vector4 b) {
  return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

// A value is a number, or a struct of up to four floats.
template <class Value>
Vector4 AsNumbers(Value value) {
  Vector4 numbers;
  if constexpr (std::is_arithmetic_v<Value>) {
    numbers.x = static_cast<float>(value);
  } else {
    // The value must be plain floats and no larger than the four numbers. Those it doesn't fill
    // keep their defaults.
    std::memcpy(static_cast<void*>(&numbers), &value, sizeof value);
  }
  return numbers;
}

template <class Value>
Value FromNumbers(Vector4 numbers) {
  // Mixed rotations come out too short: halfway between (0, 0, 0, 1) and (1, 0, 0, 0) lies (0.5,
  // 0, 0, 0.5), of length 0.71. It is stretched back to 1.
  Value value;
  if constexpr (std::same_as<Value, Quaternion>)
    numbers = numbers * (1 / std::sqrt(Dot(numbers, numbers)));
  // A bool counts as integral too: a mix of 0.3 gives false, 0.7 gives true.
  if constexpr (std::integral<Value>) {
    value = RoundToInt(numbers.x);
  } else {
    std::memcpy(static_cast<void*>(&value), &numbers, sizeof value);
  }
  return value;
}

}  // namespace

AnimatedProperty::AnimatedProperty(SceneObject* object, std::string_view name) : object_(object) {
  if (!object) return;
  if (name == "position" || name == "offset") {
    if (name == "offset") keys_ = Keys::kOffset;
    BindPose(&SceneObject::LocalPosition, &SceneObject::SetLocalPosition);
  } else if (name == "rotation") {
    // Keys hold three angles, while reading and writing deal in the four numbers of a quaternion.
    keys_ = Keys::kAngles;
    BindPose(&SceneObject::LocalRotation, &SceneObject::SetLocalRotation);
  } else if (name == "scale") {
    BindPose(&SceneObject::LocalScale, &SceneObject::SetLocalScale);
  } else if (name == "active") {
    BindPose(&SceneObject::IsActive, &SceneObject::SetActive);
  } else if (name.starts_with(kMaterialPrefix)) {
    BindMaterial(name.substr(kMaterialPrefix.size()));
  } else {
    // The first type under which the name is declared ends the search.
    BindSetting<float>(name) || BindSetting<int32_t>(name) || BindSetting<Color>(name) ||
        BindSetting<Vector2>(name) || BindSetting<Vector3>(name) || BindSetting<Vector4>(name) ||
        BindSetting<Rect>(name);
  }
}

template <class Value>
void AnimatedProperty::BindPose(Value (SceneObject::*get)() const,
                                void (SceneObject::*set)(Value)) {
  read_ = [get](SceneObject& object) { return AsNumbers((object.*get)()); };
  write_ = [set](SceneObject& object, Vector4 value) { (object.*set)(FromNumbers<Value>(value)); };
}

template <class Value>
bool AnimatedProperty::BindSetting(std::string_view name) {
  const DeclaredValue<Value> setting(*object_, name);
  if (!setting) return false;
  read_ = [setting](SceneObject&) { return AsNumbers(setting.Get()); };
  write_ = [setting](SceneObject&, Vector4 value) { setting.Set(FromNumbers<Value>(value)); };
  return true;
}

// The renderer shares its material, and so its call of the Gpu, until a value really differs.
void AnimatedProperty::BindMaterial(std::string_view name) {
  const Handle<Renderer> renderer = object_->Get<Renderer>();
  const PropertyName property = name;
  read_ = [=](SceneObject&) {
    const Material* material = renderer ? renderer->SharedMaterial() : nullptr;
    return material ? material->GetVector(property) : Vector4();
  };
  write_ = [=](SceneObject&, Vector4 value) {
    // Reading goes by one material, but writing reaches each slot whose material has the property.
    for (size_t slot = 0; renderer && slot < renderer->MaterialCount(); ++slot) {
      const Material* material = renderer->SharedMaterial(slot);
      if (!material || !material->Has(property) || material->GetVector(property) == value) continue;
      renderer->OwnMaterial(slot)->Set(property, value);
    }
  };
}

Vector4 AnimatedProperty::FromKeys(Vector4 keys, Vector4 rest) const {
  if (keys_ == Keys::kPlain) return keys;
  // With a rest of (5, 2, 0), a key of (1, 0, 0) means (6, 2, 0).
  if (keys_ == Keys::kOffset) return rest + keys;
  // Of the two forms of a rotation, the one that mixes with others the short way.
  const Vector4 rotation = AsNumbers(Euler(keys.x, keys.y, keys.z));
  // A quaternion and its negative are the same rotation. Mixed half and half, (0, 0, 0, -1) and a
  // rest of (0, 0, 0, 1) would cancel out to nothing; their negative product turns the first one
  // round.
  return Dot(rotation, rest) < 0 ? rotation * -1 : rotation;
}

}  // namespace vorn
