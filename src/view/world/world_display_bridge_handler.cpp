/*
 * Carries out on the view what a world asks for through its display bridge: the HUD, and the lock,
 * pan, zoom and shake of the camera. Requests that hold a value are followed, so their handlers
 * run once at construction and again at each change, and must accept null. Shakes and camera moves
 * from the input are plain events, heard only from the subscription on.
 */
#include "view/world/world_display_bridge_handler.h"

#include <algorithm>

#include "foundation/collections/lists.h"
#include "sim/battle/inputs/input_processor.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/world/world_entities.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {

template <class Request, class Action>
void WorldDisplayBridgeHandler::Follow(Request& request,
                                       void (WorldDisplayBridgeHandler::*handle)(const Action*)) {
  // The handler is also called with the value at hand, or a request made before this object
  // existed would be missed. The lambda holds `this`, so the handler must not move while it is
  // subscribed.
  subscriptions_.push_back(
      request.changed.Subscribe([this, handle](const Action* action) { (this->*handle)(action); }));
  (this->*handle)(request.Get());
}

WorldDisplayBridgeHandler::WorldDisplayBridgeHandler(WorldView& view, TileWorld& world)
    : view_(view), world_(world) {
  WorldDisplayBridge& bridge = world.DisplayBridge();
  Follow(bridge.hud, &WorldDisplayBridgeHandler::HandleHudChanged);
  Follow(bridge.cameraLocking, &WorldDisplayBridgeHandler::HandleCameraLockingChanged);
  Follow(bridge.panning, &WorldDisplayBridgeHandler::HandlePanningChanged);
  Follow(bridge.cameraZooming, &WorldDisplayBridgeHandler::HandleZoomingChanged);

  subscriptions_.push_back(bridge.cameraShaken.Subscribe(
      [this](float intensity, float decay) { view_.camera->ShakeWithDecay(intensity, decay); }));
  subscriptions_.push_back(
      world.InputProcessor().cameraMoved.Subscribe([this](const CameraMove& move) {
        IsoCamera& camera = *view_.camera;
        camera.SoftPanToPosition(move.target, move.seconds);
        // Kept within the camera's range: with limits of 10 and 40, a height of 55 becomes 40 and
        // one of 5 becomes 10.
        camera.AnimateCameraHeight(std::max(camera.minZoom, std::min(move.height, camera.maxZoom)),
                                   move.seconds);
      }));
}

// No request counts as a wish for no HUD. A battle HUD isn't built here but asked for by an event,
// and any other type leaves the present one alone.
void WorldDisplayBridgeHandler::HandleHudChanged(const config::SetHudAction* hud) {
  if (!hud || hud->type == config::HudType::NoHud) {
    // The view lets go of the HUD before it closes, so a repeated request finds nothing left to
    // close.
    if (SceneHud* shown = std::exchange(view_.hud, nullptr)) shown->Close();
  } else if (hud->type == config::HudType::Battle) {
    Service<WorldViewEvents>().battleHudWanted.Raise(view_, *hud);
  }
}

void WorldDisplayBridgeHandler::HandleCameraLockingChanged(
    const config::LockCameraAction* locking) {
  // Without a request the camera keeps the state that the last one gave it.
  if (locking) view_.camera->draggable = !locking->locked;
}

void WorldDisplayBridgeHandler::HandlePanningChanged(const config::PanCameraAction* pan) {
  if (!pan) return;
  Vector2 target{pan->x, pan->y};
  if (const config::EntitySelector* selector = pan->selector.get()) {
    const auto* found = Find(world_.Entities().All(),
                             [&](const TileEntity* entity) { return entity->Matches(selector); });
    if (!found) return Logger::WarnCh(LogChannels::Actions, "Could not find building to pan to.");
    // With a selector, x and y are an offset from the centre of the entity found: (2, 0) for a
    // building at (10, 6) gives (12, 6). Without one they are the place itself.
    target = target + Vector2{(*found)->CenterPosition().x, (*found)->CenterPosition().y};
  }
  IsoCamera& camera = *view_.camera;
  // A height of zero or less means that the pan keeps the present one.
  const float height =
      pan->zoomHeight > 0 ? std::min(pan->zoomHeight, camera.maxZoom) : camera.CameraHeight();
  camera.PanToPosition(target, pan->seconds, height);
}

void WorldDisplayBridgeHandler::HandleZoomingChanged(const config::ZoomCameraAction* zoom) {
  if (zoom) view_.camera->AnimateCameraHeight(zoom->height, zoom->seconds);
}

}  // namespace vorn
