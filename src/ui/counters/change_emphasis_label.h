// A number that swells and lights up while it counts to a new value.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "ui/counters/animated_number.h"
#include "ui/counters/flash.h"

namespace vorn {

class Label;

class ChangeEmphasisLabel : public Component {
 public:
  void SetValue(int32_t value, Animated animated);

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void OnCreated() override;
  void Draw();

  Handle<Label> label_;  // left out: the first on or below its object
  Color highlightColor_{1, 0, 0, 1};
  int32_t emphasisFontSize_ = 50;
  Flash emphasis_{0.5f, 1, 0.5f};

  Color defaultColor_;
  int32_t defaultFontSize_ = 0;  // until it is created
  AnimatedNumber number_{*this, [this] { Draw(); }};
};

}  // namespace vorn
