/*
 * Looks an action up by name at each call, so an ActionCall holds a component and a name, not a
 * function.
 */
#include "engine/templates/action_call.h"

#include "engine/templates/settings.h"

namespace vorn {

void ActionCall::operator()(const std::any& given) const {
  if (target) CallAction(*target, action, argument ? std::any(*argument) : given);
}

bool CallAction(Component& component, std::string_view action, const std::any& argument) {
  const Settings::Call call = Settings::FindAction(component, action);
  if (call) call(argument);
  return call != nullptr;
}

}  // namespace vorn
