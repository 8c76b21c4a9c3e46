// The kinds of news about contests and points events.
#pragma once

namespace vorn {

class NotificationKinds;

void RegisterContestNotifications(NotificationKinds& kinds);

}  // namespace vorn
