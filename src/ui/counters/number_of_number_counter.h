// Writes "3 of 10" into a label, and counts the first number on. The count ends with it.
#pragma once

#include <cstdint>

#include "engine/scene/handle.h"
#include "ui/counters/animated_number.h"

namespace vorn {

class Label;

class NumberOfNumberCounter : public Tracked {
 public:
  NumberOfNumberCounter(Label* label, int32_t number, int32_t total);  // the label may be null

  Tween CountTo(int32_t number, float seconds);  // slowly at first

 private:
  void Draw();

  Handle<Label> label_;
  int32_t total_;
  AnimatedNumber number_{*this, [this] { Draw(); }};
};

}  // namespace vorn
