// The part of the phone's system that shows a notification at a set time, when the game is closed.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/time/date_time.h"
#include "records/config/ui.h"

namespace vorn {

struct LocalReminderData {
  DateTime time;
  std::string title, subtitle, tickerText, bigTitle;  // in the player's language
  std::string image, bigImage, bigLargeIcon;
  // The parameters of the chosen action come back as the game's start parameters.
  std::optional<config::NotificationAction> defaultAction;  // a tap on the notification itself
  std::vector<config::NotificationAction> actions;
};

class ReminderService {
 public:
  virtual ~ReminderService() = default;

  virtual void SetSchedule(
      const std::vector<LocalReminderData>& reminders) = 0;  // cancels the last
};

}  // namespace vorn
