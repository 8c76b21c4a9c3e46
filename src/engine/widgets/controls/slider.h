// Lets the player set a ProgressBar. A knob goes with it when it is placed at the right of the
// fill.
#pragma once

#include <cstdint>

#include "engine/templates/action_call.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/touch/control.h"

namespace vorn {

class Slider : public Control {
 public:
  float Value() const { return bar_->Value(); }
  void SetValue(float value) { bar_->SetValue(value); }  // tells nobody
  Event<float> changed;                                  // by the player

  void Declare(Settings& settings) override;

 private:
  void OnPress(bool down) override;
  void OnDrag(Vector2 /*movement*/) override { FollowTouch(); }
  bool KeepsDrag(Vector2 /*movement*/) const override { return true; }
  void OnKey(const KeyStroke& stroke) override;
  void FollowTouch();
  void Change(float value);

  Handle<ProgressBar> bar_;
  int32_t steps_ = 0;    // from one end to the other; 0 for any value
  ActionCall onChange_;  // with the value
};

}  // namespace vorn
