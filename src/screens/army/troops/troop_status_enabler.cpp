/*
 * Switches an object on or off by a troop's state flags and by whether the troop is selected.
 */
#include "screens/army/troops/troop_status_enabler.h"

#include <algorithm>

#include "engine/scene/scene_object.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"

namespace vorn {

void TroopStatusEnabler::Setup(TroopState state, bool isSelected) {
  const auto holds = [state](TroopState flag) { return HasState(state, flag); };
  // An empty list sets no condition, and an unset selected_ takes on the argument's value and so
  // matches either way.
  Object().SetActive(std::ranges::all_of(with_, holds) && std::ranges::none_of(without_, holds) &&
                     selected_.value_or(isSelected) == isSelected);
}

void TroopStatusEnabler::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("with", with_);
  settings.Add("without", without_);
  settings.Add("selected", selected_);
}

REGISTER_COMPONENT(TroopStatusEnabler);

}  // namespace vorn
