// Gives the buildings of the home base the widgets that float over them.
#pragma once

namespace vorn {

class Session;

void ConnectBuildingOverlays(Session& session);

}  // namespace vorn
