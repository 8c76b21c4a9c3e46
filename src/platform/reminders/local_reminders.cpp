/*
 * Turns the session's events into a new schedule. A change only sets a flag, and the next
 * `updating` event does the work, so several changes within a frame cost one plan. Saving ignores
 * the flag and plans at once.
 */
#include "platform/reminders/local_reminders.h"

#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "model/profile/user_profile.h"
#include "platform/reminders/reminder_plan.h"
#include "platform/reminders/stand_in_reminders.h"
#include "session/session.h"
#include "system/profiling/load_time_profiler.h"

namespace vorn {

LocalReminders::LocalReminders(Session& session)
    : session_(session),
      onChange_(
          session.Online().Context().events.remindersChanged.Subscribe([this] { Invalidate(); })),
      onFrame_(session.updating.Subscribe([this] {
        if (invalidated_) Validate();
      })),
      onSaving_(session.saving.Subscribe([this] { Validate(); })) {}

void LocalReminders::Validate() {
  const LoadTimeRecord timing("schdulereminders");
  // Cleared ahead of the early return, so a plan that can't be made now waits for the next change
  // or save and isn't tried again on each frame.
  invalidated_ = false;
  OnlineState& online = session_.Online();
  ReminderService* service = IfLocal<StandInReminders>();
  // The empty profile of a login that has failed must not cancel those of the last session.
  if (!service || !online.HasProfile() || !online.User().World()) return;

  Logger::InfoCh(LogChannels::Plugins, "Clear all local notifications @", DeviceClock::Now());
  const std::vector<LocalReminderData> plan = PlanReminders(online.User());
  for (const LocalReminderData& reminder : plan) {
    Logger::InfoCh(LogChannels::Plugins, "Schedule local notification: @", reminder.time,
                   reminder.tickerText);
  }
  // An empty plan is handed over too, as that is what clears the earlier reminders.
  service->SetSchedule(plan);
}

}  // namespace vorn
