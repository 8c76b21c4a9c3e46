/*
 * Shows hovering and pressing on two optional objects, and answers a click with an event, then the
 * template's action.
 */
#include "engine/widgets/controls/button.h"

#include <utility>

#include "engine/templates/settings.h"

namespace vorn {

void Button::Declare(Settings& settings) {
  Control::Declare(settings);
  settings.Add("onClick", onClick_);
  settings.Add("shine", shine_);
  settings.Add("face", face_);
  settings.Add("sink", sink_);
}

void Button::OnDisabled() {
  Button::OnHover(false);
  Button::OnPress(false);
}

void Button::OnHover(bool over) {
  if (shine_) shine_->SetActive(over);
}

void Button::OnPress(bool down) {
  // Acts on a change only, so OnDisabled can release a button that isn't pressed without lifting
  // its face.
  if (std::exchange(sunk_, down) == down || !face_) return;
  face_->SetLocalPosition(face_->LocalPosition() + Vector3{0, down ? -sink_ : sink_, 0});
}

void Button::OnClick() {
  clicked.Raise();
  onClick_();
}

REGISTER_COMPONENT(Button);

}  // namespace vorn
