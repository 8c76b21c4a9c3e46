// The components that templates can name. In the class's source file:
//
//   REGISTER_COMPONENT(ShopCell);      // <ShopCell/> adds one to the object that it stands in
//   REGISTER_ELEMENT(Label, "label");  // the same, and <label/> is an object with a Label
#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/component.h"

namespace vorn {

struct ComponentClass {
  template <class T>
  static bool IsA(const Component& component) {
    return dynamic_cast<const T*>(&component) != nullptr;
  }

  // Registers it.
  ComponentClass(std::string_view className, std::string_view elementName, Component::Maker maker,
                 bool (*isOfClass)(const Component&));
  static const ComponentClass* Find(std::string_view name);  // of the class or of its element
  static std::vector<const ComponentClass*> All();

  Component::Maker make;
  bool (*includes)(const Component&);  // is of this class or of one derived from it
};

#define REGISTER_ELEMENT(Class, element)                     \
  const ::vorn::ComponentClass REGISTERED_NAME(__COUNTER__)( \
      #Class, element, &::vorn::MakeComponent<Class>, &::vorn::ComponentClass::IsA<Class>)
#define REGISTER_COMPONENT(Class) REGISTER_ELEMENT(Class, "")

}  // namespace vorn
