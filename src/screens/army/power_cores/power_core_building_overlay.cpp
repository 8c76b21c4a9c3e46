/*
 * Puts a picture of the core over buildings that carry one, and shows or hides these pictures
 * together. ConnectPowerCoreOverlays adds a PowerCoreOverlayView to the models of buildings that
 * have a core or slots for one; that view makes the overlay through Create and renews it when the
 * core changes. The overlay itself listens for work on its building and then destroys its object.
 * Visibility is shared through OverlaysOfWorld: ShowAll writes it, Create reads it, and leaving a
 * world resets it.
 */
#include "screens/army/power_cores/power_core_building_overlay.h"

#include "config/game_data.h"
#include "content/loading/load_into.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "model/army/power_cores/power_core.h"
#include "screens/army/power_cores/power_core_2d.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/entity/tile_entity.h"
#include "view/entities/view_component.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

// Held as a service and not by the overlays, so that one created after ShowAll(false) starts
// hidden like the rest.
struct OverlaysOfWorld {
  bool areShown = true;
};

// On a building's model: it has an overlay for as long as the building has a core.
class PowerCoreOverlayView : public ViewComponent {
  void OnInit() override {
    ListenWhileBound(Entity().onPowerCoreChanged, [this] { Renew(); });
    // The listener reports later changes only, so a core that is already there needs this first
    // call.
    Renew();
  }
  // The overlay is added to the world view and not to the model, so the view must take it down
  // itself, both when killed and when released.
  void OnKilled() override { Remove(); }
  void OnRelease() override { Remove(); }

  void Remove() {
    if (overlay_) overlay_->Object().Destroy();
    overlay_ = nullptr;
  }

  // Removing first keeps overlays from piling up when the core changes repeatedly, and means that
  // each early return leaves the building with none.
  void Renew() {
    Remove();
    const EntityPowerCore* carried = Entity().PowerCore();
    if (!carried || !carried->PowerCore().IsBuildingRequirement()) return;
    // Create reacts only to work that starts later, so work already under way has to be ruled out
    // here.
    if (!Entity().Building() || Entity().Building()->WorkInProgress()) return;
    const auto& offset = carried->PowerCoreTemplate()->buildingOverlayOffset;
    overlay_ = PowerCoreBuildingOverlay::Create(
        Entity(), offset ? Vector3{offset->x, offset->y, offset->z} : Vector3());
  }

  Handle<PowerCoreBuildingOverlay> overlay_;
};

}  // namespace

PowerCoreBuildingOverlay* PowerCoreBuildingOverlay::Create(TileEntity& entity, Vector3 offset) {
  WorldView* view = WorldView::Current();
  if (!view) return nullptr;
  const auto* original = Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
      [](const GameData& data) { return data.UIConfig().powercoreOverlayUI(); });
  auto* overlay = ComponentOfCopy<PowerCoreBuildingOverlay>(
      original ? &view->AddOverlayUiPrefab(*original) : nullptr);
  if (!overlay) return nullptr;

  // Added and not assigned: a template's height of 2 and a core's offset of 1 make 3.
  overlay->worldOffset += offset;
  // UpdateDisplay reads the core from the tracked entity, so tracking must begin before it.
  overlay->Track(entity);
  if (EntityBuilding* building = entity.Building()) {
    overlay->Listen(building->workStarted, [overlay](auto*) { overlay->Object().Destroy(); });
  }
  overlay->UpdateDisplay();
  overlay->SetActive(Service<OverlaysOfWorld>().areShown);
  return overlay;
}

void PowerCoreBuildingOverlay::ShowAll(bool shown) {
  // Stored before the view is looked up, so the choice holds even if there is no view yet.
  Service<OverlaysOfWorld>().areShown = shown;
  WorldView* view = WorldView::Current();
  if (view) view->SetVisibility<PowerCoreBuildingOverlay>(shown);
}

void PowerCoreBuildingOverlay::UpdateDisplay() {
  const EntityPowerCore* carried = TrackingEntity() ? TrackingEntity()->PowerCore() : nullptr;
  coreImage_->SetUpFromPowerCore(carried ? carried->PowerCoreTemplate() : nullptr);
}

void PowerCoreBuildingOverlay::Declare(Settings& settings) {
  WorldTrackingUI::Declare(settings);
  settings.Require("coreImage", coreImage_);
}

REGISTER_COMPONENT(PowerCoreBuildingOverlay);

void ConnectPowerCoreOverlays(Session& session) {
  // Hiding the overlays in one world must not carry over to the next, so the flag goes back to
  // shown.
  session.Listen(Service<WorldViewEvents>().leavingWorld,
                 [](const WorldView&) { Service<OverlaysOfWorld>().areShown = true; });
  session.Listen(Service<WorldViewEvents>().entityPopulated,
                 [](TileEntity& entity, SceneObject& model) {
                   const config::BuildingTemplate* building = entity.TemplateAsBuilding();
                   const auto* line = building ? building->buildingUpgradePath() : nullptr;
                   // A building with slots but no core gets the view as well, since a core may be
                   // fitted later and it is the view that listens for that.
                   if (line && (entity.PowerCore() || !line->powerCoreSlots.empty())) {
                     model.GetOrAdd<PowerCoreOverlayView>();
                   }
                 });
}

}  // namespace vorn
