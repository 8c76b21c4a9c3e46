/*
 * Shows or hides an optional previous and next button together, and binds them to one callback
 * that receives the step, -1 or 1.
 */
#include "ui/tabs/panel_selector.h"

#include "engine/templates/settings.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

void PanelSelector::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("prevButton", prevButton_);
  settings.Add("nextButton", nextButton_);
}

void PanelSelector::Connect(bool shown, const std::function<void(int32_t)>& page) {
  const auto connect = [&](ButtonSymbol* button, int32_t step) {
    if (!button) return;
    button->Object().SetActive(shown);
    // The handler holds copies of page and step, since both are gone by the time of a click.
    shown ? button->ResetOnClick(*this, [page, step] { page(step); }) : button->ResetOnClick();
  };
  connect(prevButton_, -1);
  connect(nextButton_, 1);
}

REGISTER_COMPONENT(PanelSelector);

}  // namespace vorn
