// One declared setting of a live component, for tweens and clips to write.
#pragma once

#include <string_view>

#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"

namespace vorn {

template <class T>
class DeclaredValue {
 public:
  DeclaredValue() = default;

  // "alpha" is that of the object's first component that has such a T; "Label.alpha" names the
  // class.
  DeclaredValue(const SceneObject& object, std::string_view name) {
    const size_t dot = name.find('.');
    const ComponentClass* wanted = ComponentClass::Find(name.substr(0, dot));
    for (const auto& component : object.Components()) {
      if (dot != name.npos && !(wanted && wanted->includes(*component))) continue;
      const Settings settings = Settings::Of(*component);
      const Setting* setting = settings.Find(name.substr(dot + 1));
      if (!setting || !setting->As<T>()) continue;
      component_ = component.get();
      value_ = setting->As<T>();
      return;
    }
  }

  explicit operator bool() const { return component_ != nullptr; }
  T Get() const { return component_ ? *value_ : T(); }
  void Set(const T& value) const {
    if (!component_ || *value_ == value) return;
    *value_ = value;
    component_->OnSettingsChanged();
  }

 private:
  Handle<Component> component_;
  T* value_ = nullptr;
};

}  // namespace vorn
