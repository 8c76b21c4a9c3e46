/*
 * Compares the expiry of the user's shield with the current time on each frame, and writes the
 * label when the time to be read has changed.
 */
#include "ui/symbols/shield_expiry_symbol.h"

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/rewards/user_records.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void ShieldExpirySymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("timeLabel", timeLabel_);
  settings.Add("display", display_);
}

void ShieldExpirySymbol::OnFrame() {
  using namespace std::chrono;
  if (!Session::HasProfile()) return;
  const DateTime expiry = User().Records().shieldExpiryTime;
  // An expiry before 2001 stands for no shield at all.
  const bool isRecorded = expiry >= sys_days(year(2001) / 1 / 1);
  (display_ ? *display_ : Object()).SetActive(isRecorded);
  if (!isRecorded) return;

  const TimeSpan left = expiry - Online().Context().Now();
  if (left <= TimeSpan::zero()) {
    // Forgotten, so that the next shield writes its time even if it starts at the same step.
    shown_.reset();
    return timeLabel_->SetKey("shield-expired");
  }
  // With 1:30:45 left the step is 90 minutes, so the label changes once a minute; below an hour,
  // once a second.
  const seconds step = left >= hours(1) ? floor<minutes>(left) : floor<seconds>(left);
  if (std::exchange(shown_, step) != step) PopulateUtil::Populate(timeLabel_, left);
}

REGISTER_COMPONENT(ShieldExpirySymbol);

}  // namespace vorn
