// A setting that says whom to call: onClick="BuyClicked". That is the action of the nearest
// component that declares it, on the same object or one above. "cart.Add(3)" names the object by
// its id and gives an argument.
#pragma once

#include <any>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/component.h"

namespace vorn {

struct ActionCall {
  explicit operator bool() const { return target != nullptr; }
  // Does nothing without a target. The argument of the template wins over this one.
  void operator()(const std::any& given = {}) const;

  Handle<Component> target;
  std::string action;
  std::optional<std::string> argument;
};

// False if the component declares no such action.
bool CallAction(Component& component, std::string_view action, const std::any& argument = {});

}  // namespace vorn
