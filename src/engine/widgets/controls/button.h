// The plainest button: <Button onClick="OkClicked"/>.
#pragma once

#include "engine/templates/action_call.h"
#include "engine/widgets/touch/control.h"

namespace vorn {

class Button : public Control {
 public:
  Event<> clicked;

  void Declare(Settings& settings) override;

 protected:
  void OnHover(bool over) override;
  void OnPress(bool down) override;
  void OnClick() override;

 private:
  void OnDisabled() override;

  ActionCall onClick_;
  Handle<SceneObject> shine_;  // active while the mouse is over it
  Handle<SceneObject> face_;   // sinks while it is pressed
  float sink_ = 4;             // [units]
  bool sunk_ = false;
};

}  // namespace vorn
