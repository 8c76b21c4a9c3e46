// The kinds of news about the player alone: attacks on the base, the shield, offers, statistics,
// and messages from those who run the game.
#pragma once

namespace vorn {

class NotificationKinds;

void RegisterPlayerNotifications(NotificationKinds& kinds);

}  // namespace vorn
