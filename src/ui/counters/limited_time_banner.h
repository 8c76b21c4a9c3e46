// Tells how long a power core lasts, and is hidden for one that lasts for ever; see
// ui/parts/limited_time.
#pragma once

#include "engine/scene/component.h"
#include "foundation/time/date_time.h"
#include "records/forward.h"

namespace vorn {

class Countdown;
class PowerCore;

class LimitedTimeBanner : public Component {
 public:
  Event<> finished;  // the time is up, while the banner is shown

  // Counts down once the core's time runs, and shows its whole lifetime before that.
  void SetTimerIfRequired(const PowerCore* core);
  void SetTimerIfRequired(const config::PowerCoreTemplate& core);

  void SetTimerDynamic(DateTime expiry);
  void SetTimerConstant(TimeSpan lifetime);
  void Hide();

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  Handle<Countdown> countdown_;
};

}  // namespace vorn
