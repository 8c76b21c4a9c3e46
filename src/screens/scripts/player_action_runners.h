// What scripts do to time, to the player's state and to the reports about him.
#pragma once

namespace vorn {

class Session;

void RegisterPlayerActions(Session& session);

}  // namespace vorn
