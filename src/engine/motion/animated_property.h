// One property of one object that a clip moves, as four numbers that can be mixed. See clip.h for
// the names.
#pragma once

#include <functional>
#include <string_view>

#include "engine/scene/scene_object.h"
#include "foundation/math/vector4.h"

namespace vorn {

class AnimatedProperty {
 public:
  // Without such an object or property it does nothing.
  AnimatedProperty(SceneObject* object, std::string_view name);

  Vector4 Read() const { return object_ && read_ ? read_(*object_) : Vector4(); }
  void Write(Vector4 value) const {
    if (object_ && write_) write_(*object_, value);
  }
  // What keys mean for it, if it had the value `rest` before any clip.
  Vector4 FromKeys(Vector4 keys, Vector4 rest) const;

 private:
  enum class Keys { kPlain, kOffset, kAngles };

  template <class Value>
  void BindPose(Value (SceneObject::*get)() const, void (SceneObject::*set)(Value));
  template <class Value>
  bool BindSetting(std::string_view name);
  void BindMaterial(std::string_view name);

  Handle<SceneObject> object_;
  Keys keys_ = Keys::kPlain;
  std::function<Vector4(SceneObject&)> read_;
  std::function<void(SceneObject&, Vector4)> write_;
};

}  // namespace vorn
