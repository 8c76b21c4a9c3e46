/*
 * Shows a power core's time in a countdown, either running towards its expiry or standing still at
 * its full lifetime, and hides itself when there is none to show. The choice is made once per
 * call, so a core whose state changes has to be set again.
 */
#include "ui/counters/limited_time_banner.h"

#include "engine/templates/settings.h"
#include "model/army/power_cores/power_core.h"
#include "session/session.h"
#include "ui/counters/countdown.h"

namespace vorn {

void LimitedTimeBanner::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("countdown", countdown_);
}

void LimitedTimeBanner::OnCreated() {
  Listen(countdown_->finished, [this] { finished.Raise(); });
  // A core that was already past its expiry when set raises overdue, so finished can come once a
  // second and its handlers must bear repeats.
  Listen(countdown_->overdue, [this] { finished.Raise(); });
}

void LimitedTimeBanner::SetTimerIfRequired(const PowerCore* core) {
  const ModelContext& context = Online().Context();
  // The order matters: expired cores drop out first, then a set expiry wins over the template's
  // lifetime.
  if (!core || core->HasLimitedTimeExpired(context)) return Hide();
  if (core->IsExpiryTimeSet(context)) {
    return SetTimerDynamic(UnixMsToDateTime(core->LevelTO().expirationTime));
  }
  if (core->CanTimeExpire(context)) return SetTimerIfRequired(*core->Template());
  Hide();
}

void LimitedTimeBanner::SetTimerIfRequired(const config::PowerCoreTemplate& core) {
  // Zero stands for no limit; 7200 would show two hours that don't run down.
  if (core.expiryTimeInSecs == 0) return Hide();
  SetTimerConstant(std::chrono::seconds(core.expiryTimeInSecs));
}

void LimitedTimeBanner::SetTimerDynamic(DateTime expiry) {
  Object().SetActive(true);
  countdown_->SetTargetTime(expiry);
}

void LimitedTimeBanner::SetTimerConstant(TimeSpan lifetime) {
  Object().SetActive(true);
  countdown_->OverrideWithTimeSpan(lifetime);
}

void LimitedTimeBanner::Hide() {
  // Stops the count, so that an old target doesn't raise finished when the banner is next shown.
  countdown_->OverrideWithTimeSpan({});
  Object().SetActive(false);
}

REGISTER_COMPONENT(LimitedTimeBanner);

}  // namespace vorn
