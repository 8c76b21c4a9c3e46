// Counts down to the end of a combiner's step, and keeps what the rest is worth on the button that
// skips it. It is shown while the step runs.
#pragma once

#include <optional>

#include "engine/scene/component.h"
#include "foundation/time/date_time.h"

namespace vorn {

class Countdown;
class MultiCostButton;

class CombinerLabTimer : public Component {
 public:
  void Show(std::optional<DateTime> finishAt);

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override { ShowPrice(); }
  void ShowPrice();

  Handle<Countdown> countdown_;
  Handle<MultiCostButton> button_;
  DateTime finishAt_;
};

}  // namespace vorn
