// Lets scripts talk to the player, open dialogs, lead him about and change his state. What they do
// to the world on the screen they can do without this.
#pragma once

namespace vorn {

class Session;

void ConnectScripts(Session& session);  // after ConnectUi

}  // namespace vorn
