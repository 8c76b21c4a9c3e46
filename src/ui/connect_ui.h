// Fills the ports through which the layers below ask for dialogs and the curtain, and gives a
// session what the interface keeps for it.
#pragma once

namespace vorn {

class Session;

void ConnectCurtainToLoads();      // once
void ConnectUi(Session& session);  // for each session

}  // namespace vorn
