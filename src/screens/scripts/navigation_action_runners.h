// Scripts take the player somewhere: home, to a battle, into the shop, to a web page.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

class Session;

void RegisterNavigationActions(Session& session);

// With what it says about the player filled in; empty if it isn't meant for this client.
std::string GetAddress(const config::GotoURLAction& action);

}  // namespace vorn
