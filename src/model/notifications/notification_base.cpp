/*
 * Gives the kinds of notification their shared ground: a timestamp taken from the message, its age
 * as text, and the dispatch, which notes the period and then runs the hook that the kind has
 * overridden.
 */
#include "model/notifications/notification_base.h"

#include <utility>

#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/context/model_context.h"

namespace vorn {

NotificationBase::NotificationBase(ModelContext& context, commands::NotificationTO to)
    : context_(context), source_(std::move(to)) {
  SetTimestamp(source_.timestamp);
}

void NotificationBase::SetTimestamp(int64_t unixMs) {
  timeStampKnown_ = unixMs > 0;
  if (timeStampKnown_) timestamp_ = UnixMsToDateTime(unixMs);
}

std::string NotificationBase::GetTimeAgo() const {
  constexpr std::chrono::days kTwentyYears(7305);
  const TimeSpan age = context_.Now() - timestamp_;
  // An unknown time leaves `timestamp_` at its minimum, so the flag counts as well as the age. An
  // age of 59 seconds gives no text, and neither does one below zero.
  if (!timeStampKnown_ || age < std::chrono::minutes(1) || age >= kTwentyYears) return {};
  return Lang::Tran("battle-log-time-ago", {{"Time", CreateShortTimeSpanString(age)}},
                    "[Time] ago");
}

void NotificationBase::Dispatch(NotificationPeriod period) {
  // Stored before the hook runs, because a kind may ask IsHistoric() in it.
  period_ = period;
  OnAdded(period);
}

void NotificationBase::OnAdded(NotificationPeriod period) {
  if (period == NotificationPeriod::Live) OnAddedLive();
  if (period == NotificationPeriod::AtSync) OnAddedAtSync();
  if (period == NotificationPeriod::Historic) OnAddedHistoric();
}

UserProfile& NotificationBase::User() const {
  return *context_.user;
}

}  // namespace vorn
