// Shows a share by the width of a widget inside its own:
//
//   <sprite ...><ProgressBar value="0.3"/><sprite id="fill" place="leftEdge" .../></sprite>
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class Widget;

class ProgressBar : public Component {
 public:
  float Value() const { return value_; }  // from 0 to 1
  void SetValue(float value);

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;
  void OnSettingsChanged() override { SetValue(value_); }

 private:
  void OnCreated() override;

  float value_ = 0;
  Handle<Widget> fill_;
};

}  // namespace vorn
