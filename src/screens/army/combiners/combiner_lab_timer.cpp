/*
 * Shows a running step's remaining time and the price of skipping it. Show sets the target and
 * switches the whole object on or off; after that each frame works out the price afresh from the
 * stored finish time, by the lab's common rule.
 */
#include "screens/army/combiners/combiner_lab_timer.h"

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "records/config/values.h"
#include "screens/army/combiners/combiner_lab_rules.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/counters/countdown.h"

namespace vorn {

void CombinerLabTimer::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("countdown", countdown_);
  settings.Require("button", button_);
}

void CombinerLabTimer::Show(std::optional<DateTime> finishAt) {
  Object().SetActive(finishAt.has_value());
  if (!finishAt) return;
  finishAt_ = *finishAt;
  countdown_->SetTargetTime(*finishAt);
  ShowPrice();
}

void CombinerLabTimer::ShowPrice() {
  // The price depends on the profile's session, so a frame without a profile leaves the button as
  // it was.
  if (!Session::HasProfile()) return;
  const config::Resource price = CombinerLab::SkipTimeCost(finishAt_);
  using enum MultiCostButton::ButtonUse;
  button_->SetupCost(price, price.amount > 0 ? Skip : Free);
}

REGISTER_COMPONENT(CombinerLabTimer);

}  // namespace vorn
