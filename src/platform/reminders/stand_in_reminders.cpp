/*
 * Turns a schedule into JSON, with actions and their parameters nested in each reminder, and saves
 * it under one key. The list is built afresh on each call, so nothing is added to an earlier one.
 */
#include "platform/reminders/stand_in_reminders.h"

#include <nlohmann/json.hpp>

namespace vorn {
namespace {

using nlohmann::json;

json ActionAsJson(const config::NotificationAction& action) {
  json parameters = json::array();
  for (const config::NotificationParameter& parameter : action.parameters) {
    parameters.push_back({{"name", parameter.name}, {"value", parameter.value}});
  }
  return {{"text", action.text}, {"image", action.image}, {"parameters", parameters}};
}

json ReminderAsJson(const LocalReminderData& reminder) {
  // Made as an array from the start, since a default json is null and a reminder without actions
  // should give an empty list.
  json actions = json::array();
  for (const auto& action : reminder.actions) actions.push_back(ActionAsJson(action));
  // Some keys differ from the fields: `image` goes under "icon" and `tickerText` under "ticker". A
  // missing default action is written as null, so the key is there either way.
  return {
      {"time", DateTimeToUnixMs(reminder.time)},
      {"title", reminder.title},
      {"subtitle", reminder.subtitle},
      {"icon", reminder.image},
      {"ticker", reminder.tickerText},
      {"bigTitle", reminder.bigTitle},
      {"bigLargeIcon", reminder.bigLargeIcon},
      {"bigImage", reminder.bigImage},
      {"defaultAction", reminder.defaultAction ? ActionAsJson(*reminder.defaultAction) : json()},
      {"actions", actions}};
}

}  // namespace

void StandInReminders::SetSchedule(const std::vector<LocalReminderData>& reminders) {
  // The call then ends before anything is saved, and the caller isn't told.
  if (TakeFailure()) return;
  json schedule = json::array();
  for (const LocalReminderData& reminder : reminders) schedule.push_back(ReminderAsJson(reminder));
  Save({{"reminders", schedule}});
}

}  // namespace vorn
