// What the simulation and its scripts want of the screen, without knowing whether there is one.
#pragma once

#include <optional>
#include <utility>

#include "foundation/collections/event.h"
#include "records/config/action.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

// The latest wish of one kind. It is kept for a view that comes later.
template <class Action>
class DisplayRequest {
 public:
  const Action* Get() const { return action_ ? &*action_ : nullptr; }  // null for none
  void Set(std::optional<Action> action) {
    action_ = std::move(action);
    changed.Raise(Get());
  }

  Event<const Action*> changed;

 private:
  std::optional<Action> action_;
};

class WorldDisplayBridge : public TileWorldComponent {
 public:
  DisplayRequest<config::SetHudAction> hud;
  DisplayRequest<config::PanCameraAction> panning;
  DisplayRequest<config::LockCameraAction> cameraLocking;
  DisplayRequest<config::ZoomCameraAction> cameraZooming;

  void SetHud(config::HudType type, bool canExit, bool hidden) {
    config::SetHudAction action;
    action.type = type;
    action.canExit = canExit;
    action.hidden = hidden;
    hud.Set(std::move(action));
  }

  // ---- What is lost on a view that comes later ----
  Event<float, float> cameraShaken;  // how hard, and by how much that lessens in a second
  Event<const config::EntityTemplate&> modelWanted;  // such an entity is about to appear
};

}  // namespace vorn
