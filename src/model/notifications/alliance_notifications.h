// The kinds of news about the user's alliance: its record, its projects, and gifts among members.
#pragma once

namespace vorn {

class NotificationKinds;

void RegisterAllianceNotifications(NotificationKinds& kinds);

}  // namespace vorn
