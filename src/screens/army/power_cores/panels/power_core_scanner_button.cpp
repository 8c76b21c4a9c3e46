/*
 * Toggles the badges over buildings and keeps the button's look in step with them. The state is
 * read and written through AreShown and SetShown: the base class holds it in a member, the canvas
 * version in the device settings. SetVisibility passes it on to both sets of objects and to the
 * overlays, at creation and after a toggle. Whether there is a button at all is decided apart from
 * that, in OnEnabled.
 */
#include "screens/army/power_cores/panels/power_core_scanner_button.h"

#include <algorithm>

#include "config/settings/device_settings.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "screens/army/power_cores/power_core_building_overlay.h"
#include "session/session.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Both conditions must hold for the same entity: a core on something that isn't a building doesn't
// count.
bool HasPowerCores(const TileWorld& world) {
  return std::ranges::any_of(world.Entities().All(), [](const TileEntity* entity) {
    return entity->Building() && entity->PowerCore();
  });
}

}  // namespace

void PowerCoreScannerButton::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("button", button_);
  settings.Require("revealObjects", revealObjects_);
  settings.Require("hideObjects", hideObjects_);
  settings.Action("TogglePowerCores", this, &PowerCoreScannerButton::TogglePowerCores);
}

// At home that is whenever a dialog has closed, where the player may have equipped one.
void PowerCoreScannerButton::OnEnabled() {
  // Without a view or a world the button is hidden. The world is searched only here, so a core
  // that arrives while the component stays enabled doesn't bring the button up.
  const WorldView* view = WorldView::Current();
  button_->SetActive(view && view->World() && HasPowerCores(*view->World()));
}

void PowerCoreScannerButton::SetVisibility() {
  SceneObjectUtils::SetAllActive(AreShown(), revealObjects_);
  SceneObjectUtils::SetAllActive(!AreShown(), hideObjects_);
  PowerCoreBuildingOverlay::ShowAll(AreShown());
}

void PowerCoreScannerButton::TogglePowerCores() {
  // The state must be stored first, because SetVisibility reads it back through AreShown.
  SetShown(!AreShown());
  SetVisibility();
}

REGISTER_COMPONENT(PowerCoreScannerButton);

// ---- On the base ----

bool PowerCoreScannerCanvasButton::AreShown() const {
  return Online().Settings().canvasPowerCoresShown.Get();
}

void PowerCoreScannerCanvasButton::SetShown(bool shown) {
  Online().Settings().canvasPowerCoresShown.Set(shown);
}

REGISTER_COMPONENT(PowerCoreScannerCanvasButton);

}  // namespace vorn
