// What the player would want to be reminded of if he left now: work that ends, free crystals,
// rested troops, full stocks, the config's own reminders and the end of an offer.
#pragma once

#include <vector>

#include "platform/reminders/reminder_service.h"

namespace vorn {

class UserProfile;

// In that order. Where the config has several wordings for one, chance picks.
std::vector<LocalReminderData> PlanReminders(UserProfile& user);

}  // namespace vorn
