// Shows the server's news as toasts, as soon as the player is at home and free.
#pragma once

#include "records/forward.h"

namespace vorn {

class Session;

// Of a gain that the stores had no room for. A tap leads to the inventory, where it is; if he has
// taken it from there already, there is nothing to tell.
void ShowSurplusToast(const config::Resource& kept);

void ConnectNewsToasts(Session& session);

}  // namespace vorn
