// Shows the player the news of his contests and raids.
#pragma once

namespace vorn {

class Session;

void ConnectContests(Session& session);

}  // namespace vorn
