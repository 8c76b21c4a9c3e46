// A number that counts to each new value at an even pace, shows the change beside it for a moment,
// and is coloured by how near it is to a desired value. See ui/parts/ticker.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "ui/counters/animated_number.h"
#include "ui/counters/flash.h"

namespace vorn {

class Label;

class NumberTickerLabel : public Component {
 public:
  void SetValue(int32_t value, Animated animated);
  // Counts from the next number that is drawn. With 0 the colour is left as it is.
  void SetDesiredValue(int32_t value) { desiredValue_ = value; }

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void Draw();
  Color ColourFor(float shareOfDesired) const;

  Handle<Label> label_;  // left out: the first on or below its object
  Handle<Label> accompanyingLabel_;
  // Each colour holds below the share of the same index; the first without one, for all above.
  std::vector<Color> colourRange_;
  std::vector<float> valueRange_;
  float tickingUpSeconds_ = 2;
  Flash changeFade_{0.5f, 1.5f, 0.5f};

  int32_t desiredValue_ = 0;
  AnimatedNumber number_{*this, [this] { Draw(); }};
};

}  // namespace vorn
