// Scripts act on the world that is on the screen: its camera, its HUD, its battle.
#pragma once

namespace vorn {

class BaseActionsRunner;
class WorldHost;

// The host outlives the runner.
void RegisterWorldActions(BaseActionsRunner& actions, WorldHost& host);

}  // namespace vorn
