// A stand-in for the phone's notifications. It writes the schedule to stand_ins/reminders.json, and
// shows none of them.
#pragma once

#include "platform/reminders/reminder_service.h"
#include "platform/stand_in.h"

namespace vorn {

class StandInReminders : public ReminderService, public StandIn {
 public:
  StandInReminders() : StandIn("reminders.json") {}

  void SetSchedule(const std::vector<LocalReminderData>& reminders) override;
};

}  // namespace vorn
