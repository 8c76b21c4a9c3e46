// A small amount as a row of pips, for a ResourceAmountSymbol; see ui/parts/pips.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/scene/component.h"
#include "ui/counters/animated_number.h"

namespace vorn {

class Widget;

class CounterPips : public Component {
 public:
  bool CanShow(int32_t amount) const { return amount <= std::ssize(pips_); }
  // Too large an amount shows all pips or, when a number stands beside them, one. Animated, new
  // pips pop up, and spent ones swell and fade on their way to the target.
  void Show(int32_t amount, bool hasNumber, Animated animated);

  void Declare(Settings& settings) override;

 private:
  void PutToRest(Widget& pip, bool shown);
  void Gain(Widget& pip);
  void Spend(Widget& pip);

  std::vector<Handle<Widget>> pips_;
  std::vector<Handle<SceneObject>> backgrounds_;  // of the pips of the same index
  Handle<SceneObject> spendTarget_;               // left out: they stay where they are
  std::map<const Widget*, Vector3> spent_;        // with their places; they may still be fading
};

}  // namespace vorn
