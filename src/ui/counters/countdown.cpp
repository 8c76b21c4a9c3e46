/*
 * Writes the time left until a target on the server's clock into a label, once for each new
 * second. Setting a target starts the count, and each frame compares the whole seconds left with
 * those last drawn. A target still ahead leads to one finished event and the end of the count; one
 * already past keeps counting and raises overdue instead.
 */
#include "ui/counters/countdown.h"

#include <algorithm>
#include <vector>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/time/server_time.h"
#include "foundation/time/time_span_text.h"
#include "ui/labels/own_label.h"

namespace vorn {

void Countdown::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("countdownLabel", label_);
  settings.Add("formatTran", formatTran_);
  settings.Add("fullTime", fullTime_);
}

void Countdown::OnRead(Reading& /*reading*/) {
  BindOwnLabel(label_, *this);
}

void Countdown::SetTargetTime(DateTime serverTime) {
  target_ = serverTime;
  isCounting_ = true;
  // Decides which event will come: a target that has passed already counts as finished, so OnFrame
  // raises only overdue for it.
  isFinished_ = TimeRemaining() <= TimeSpan::zero();
  DrawIfCounting();
}

TimeSpan Countdown::TimeRemaining() const {
  return target_ - ServerTime::Instance().GetCurrentTime();
}

void Countdown::SetFormatTran(std::string key) {
  formatTran_ = std::move(key);
  DrawIfCounting();
}

void Countdown::AddReplacement(const std::string& name, std::string text) {
  replacements_[name] = std::move(text);
  DrawIfCounting();
}

// OnFrame does nothing after this, so the old target raises no event, though TimeRemaining still
// answers for it.
void Countdown::OverrideLabel(std::string text) {
  isCounting_ = false;
  label_->SetText(std::move(text));
}

void Countdown::OverrideWithTimeSpan(TimeSpan time) {
  OverrideLabel(InSentence(CreateFullTimeSpanString(time, "")));
}

void Countdown::OnFrame() {
  if (!isCounting_) return;
  const TimeSpan remaining = TimeRemaining();
  // Must be worked out before drawing, which overwrites shown_. The cast cuts towards zero, so 0.4
  // s before and 0.4 s after the target are both second 0.
  const bool isNewSecond = duration_cast<std::chrono::seconds>(remaining) != shown_;
  if (isNewSecond) DrawIfCounting();

  if (remaining > TimeSpan::zero()) return;
  if (!isFinished_) {
    isFinished_ = true;
    // Both flags change before the event, so a target that a handler sets is not undone
    // afterwards.
    isCounting_ = false;
    finished.Raise();
  } else if (isNewSecond) {
    overdue.Raise();
  }
}

void Countdown::DrawIfCounting() {
  if (!isCounting_) return;
  TimeSpan remaining = TimeRemaining();
  // Taken before the time is held at zero for a sentence. Otherwise shown_ would stay at 0 past
  // the target, and from one second after it each frame would look like a new second and raise
  // overdue.
  shown_ = duration_cast<std::chrono::seconds>(remaining);
  // A sentence needs a time in it, also while the server has yet to say that it is up.
  if (!formatTran_.empty()) remaining = std::max(remaining, TimeSpan::zero());
  label_->SetText(InSentence(fullTime_ ? CreateFullTimeSpanString(remaining, "")
                                       : CreateFriendlyTimeSpanString(remaining, "")));
}

std::string Countdown::InSentence(std::string time) const {
  if (formatTran_.empty()) return time;
  std::vector<Replacement> marks{{"Time", time}};
  for (const auto& [name, text] : replacements_) marks.push_back({name, text});
  return Lang::Tran(formatTran_, marks);
}

REGISTER_COMPONENT(Countdown);

}  // namespace vorn
