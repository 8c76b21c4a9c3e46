/*
 * Turns touches and the arrow keys into a value for a progress bar, which alone holds it. Both
 * ways end in Change, which rounds to the steps and tells the listeners.
 */
#include "engine/widgets/controls/slider.h"

#include <cmath>

#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"

namespace vorn {

void Slider::Declare(Settings& settings) {
  Control::Declare(settings);
  settings.Require("bar", bar_);
  settings.Add("steps", steps_);
  settings.Add("onChange", onChange_);
}

void Slider::OnPress(bool down) {
  if (down) FollowTouch();
}

void Slider::OnKey(const KeyStroke& stroke) {
  const float step = 1.0f / (steps_ > 0 ? steps_ : 10);
  if (stroke.key == "Left") Change(Value() - step);
  if (stroke.key == "Right") Change(Value() + step);
}

void Slider::FollowTouch() {
  const Rect track = bar_->Object().Get<Widget>()->LocalRect();
  if (const auto point = TouchIn(bar_->Object())) Change((point->x - track.x) / track.width);
}

void Slider::Change(float value) {
  const float before = Value();
  // With 4 steps, 0.6 becomes round(2.4) / 4 = 0.5. Moving on within the same step leaves the
  // value equal and raises nothing.
  SetValue(steps_ > 0 ? std::round(value * steps_) / steps_ : value);
  if (Value() == before) return;
  changed.Raise(Value());
  onChange_(Value());
}

REGISTER_COMPONENT(Slider);

}  // namespace vorn
