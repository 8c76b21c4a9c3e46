/*
 * Sizes the fill to a share of the bar's width less the fill's margins, again whenever the value,
 * the settings or the bar's size change.
 */
#include "engine/widgets/controls/progress_bar.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"
#include "foundation/math/rounding.h"

namespace vorn {

void ProgressBar::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("value", value_);
  settings.Require("fill", fill_);
}

void ProgressBar::OnRead(Reading& /*reading*/) {
  if (!Object().Get<Widget>()) throw Mistake("a ProgressBar needs a widget");
}

void ProgressBar::OnCreated() {
  Listen(Object().Get<Widget>()->sizeChanged, [this] { SetValue(value_); });
  SetValue(value_);
}

void ProgressBar::SetValue(float value) {
  value_ = value > 0 ? std::min(value, 1.0f) : 0;  // 0 of 0 is nothing
  const float room = Object().Get<Widget>()->Size().x - fill_->Wishes().margin.Sum().x;
  // With a width of 104, margins of 4 and a value of 0.3, the fill gets 30.
  fill_->SetWidth(RoundToInt(std::max(room, 0.0f) * value_));
}

REGISTER_COMPONENT(ProgressBar);

}  // namespace vorn
