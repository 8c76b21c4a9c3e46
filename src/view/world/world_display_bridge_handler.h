// Carries out what a world asks of the screen through its display bridge: the HUD and the camera.
// It lasts for one showing. Requests come inside the tick, so it changes nothing in the world.
#pragma once

#include <vector>

#include "foundation/collections/event.h"
#include "records/forward.h"

namespace vorn {

class TileWorld;
class WorldView;

class WorldDisplayBridgeHandler {
 public:
  // Begins with what was asked before there was a view.
  WorldDisplayBridgeHandler(WorldView& view, TileWorld& world);

 private:
  template <class Request, class Action>
  void Follow(Request& request, void (WorldDisplayBridgeHandler::*handle)(const Action*));

  void HandleHudChanged(const config::SetHudAction* hud);
  void HandleCameraLockingChanged(const config::LockCameraAction* locking);
  void HandlePanningChanged(const config::PanCameraAction* pan);
  void HandleZoomingChanged(const config::ZoomCameraAction* zoom);

  WorldView& view_;
  TileWorld& world_;
  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn
