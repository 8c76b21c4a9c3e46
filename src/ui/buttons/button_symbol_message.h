// Hands the touches on a widget that is no button to whoever wants them:
//
//   portrait.GetOrAdd<ButtonSymbolMessage>().clicked.Reset(*this, [this] { Open(); });
#pragma once

#include "engine/scene/handlers.h"
#include "engine/widgets/touch/control.h"

namespace vorn {

class ButtonSymbolMessage : public Control {
 public:
  Handlers<bool> hovered, pressed;
  Handlers<> clicked;

 private:
  void OnHover(bool over) override { hovered.Raise(over); }
  void OnPress(bool down) override { pressed.Raise(down); }
  void OnClick() override { clicked.Raise(); }
};

}  // namespace vorn
