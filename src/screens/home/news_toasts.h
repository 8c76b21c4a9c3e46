// Shows the server's news as toasts, as soon as the player is at home and free.
#pragma once

namespace vorn {

class Session;

void ConnectNewsToasts(Session& session);

}  // namespace vorn
