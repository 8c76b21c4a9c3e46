/*
 * Decides which overlays float over the buildings of the user's home base, and when they end.
 * ConnectBuildingOverlays subscribes the session to two kinds of events. Requests from the
 * building views bring up an overlay for a passing state, such as construction; populated models
 * get a BuildingOverlaysView, which adds the lasting overlays for what the building is and
 * destroys them on release.
 */
#include "screens/home/buildings/overlays/connect_building_overlays.h"

#include <memory>
#include <utility>

#include "model/profile/user_profile.h"
#include "records/config/ui.h"
#include "screens/home/buildings/overlays/canvas_building_overlay_ui.h"
#include "screens/home/buildings/overlays/combiner_lab_progress.h"
#include "screens/home/buildings/overlays/research_lab_progress.h"
#include "session/session.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/buildings/special_buildings.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "view/buildings/building_overlays.h"
#include "view/entities/view_component.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

using config::UIConfig;

// The WorldEditor marks the base as one that the user can edit. Null is accepted for the world.
bool IsUsersHome(const TileWorld* world) {
  return world && Session::HasProfile() && world->FindComponent<WorldEditor>();
}

// Null is accepted, since a building at its highest level may have no next one.
bool ProvidesShuttles(const config::BuildingTemplate* building) {
  return building && !building->providesShuttles_id.empty();
}

// On a building's model: the overlays that it has for what it is, for as long as it is shown.
class BuildingOverlaysView : public ViewComponent {
  void OnInit() override {
    TileEntity& entity = Entity();
    // A placeholder gets no overlays. Selectable() is used unchecked: the listener that adds this
    // view has made sure of it.
    if (!IsUsersHome(&entity.World()) || entity.Selectable()->placeholder) return;
    if (entity.FindComponent<ResourceHarvestEntity>()) Add(&UIConfig::harvestOverlayUI);
    if (entity.FindComponent<SpaceBridgeEntity>()) Add(&UIConfig::spaceBridgeOverlay);
    if (entity.FindComponent<EntityBuildingCharges>()) Add(&UIConfig::chargeBuildingOverlayUI);
    // The next level counts too: overlays are chosen only here, so a building about to gain
    // shuttles has its overlay before the upgrade.
    if (ProvidesShuttles(entity.TemplateAsBuilding()) ||
        ProvidesShuttles(entity.Building()->FindNextLevel())) {
      Add(&UIConfig::upgradeOverlayUI);
    }
    if (entity.FindComponent<TroopAssignableBuilding>()) Add(&UIConfig::troopOutpostOverlayUI);
    if (entity.FindComponent<EntityBlacksmith>()) {
      // The overlay takes ownership of the progress object, which is how one overlay class serves
      // both labs.
      overlays_.emplace_back(
          ProgressOverlay::Create(entity, std::make_unique<ResearchLabProgress>(entity, User())));
    }
    if (entity.FindComponent<EntityCombinerLab>()) {
      overlays_.emplace_back(ProgressOverlay::Create(
          entity, std::make_unique<CombinerLabProgress>(User().Combiners())));
    }
  }

  void OnRelease() override {
    // The list is emptied before anything is destroyed, so a second release finds nothing to do.
    for (WorldTrackingUI* overlay : std::exchange(overlays_, {})) {
      // Null if the overlay couldn't be created, or if it has ended itself, as some do in Begin.
      if (overlay) overlay->Object().Destroy();
    }
  }

  void Add(OverlayAsset asset) {
    overlays_.emplace_back(CreateOverlay<WorldTrackingUI>(Entity(), asset));
  }

  std::vector<Handle<WorldTrackingUI>> overlays_;
};

// On an overlay that a building's view has asked for: it ends when that takes its request back.
class RequestedOverlay : public Component {
 public:
  void EndWith(Event<TileEntity&, bool>& request, const TileEntity& building) {
    Listen(request, [this, &building](TileEntity& asking, bool wanted) {
      // The event is shared by all buildings, so the asking one is compared by address.
      if (&asking == &building && !wanted) Object().Destroy();
    });
  }
};

// Brings up the overlay when a building asks for it, and leaves its end to the RequestedOverlay
// put on it. The request is captured by reference and must outlive the session's subscription.
void Serve(Session& session, Event<TileEntity&, bool>& request, OverlayAsset asset) {
  session.Listen(request, [&request, asset](TileEntity& building, bool wanted) {
    // A withdrawn request creates nothing here; it is the existing overlay that hears it.
    if (auto* overlay = wanted ? CreateOverlay<WorldTrackingUI>(building, asset) : nullptr) {
      overlay->Object().Add<RequestedOverlay>().EndWith(request, building);
    }
  });
}

}  // namespace

void ConnectBuildingOverlays(Session& session) {
  BuildingOverlays& requests = Service<BuildingOverlays>();
  Serve(session, requests.underConstruction, &UIConfig::underconstructionOverlayUI);
  Serve(session, requests.immovable, &UIConfig::obstacleOverlay);
  session.Listen(requests.repairing, [](TileEntity& building) {
    if (building.Building()->IsRemovableObstacle()) return;  // nobody repairs a tree
    // This event carries no flag to take it back, so no RequestedOverlay is added: the overlay has
    // to end by itself.
    CreateOverlay<WorldTrackingUI>(building, &UIConfig::repairingOverlayUI);
  });

  WorldViewEvents& views = Service<WorldViewEvents>();
  session.Listen(views.entityPopulated, [](TileEntity& entity, SceneObject& model) {
    // Both are checked because BuildingOverlaysView uses them without asking again.
    if (entity.Building() && entity.Selectable() && IsUsersHome(&entity.World())) {
      // A model that is populated again keeps the view it has, so its overlays aren't doubled.
      model.GetOrAdd<BuildingOverlaysView>();
    }
  });
  session.Listen(views.populated, [](WorldView& view) {
    // Belongs to the world rather than to a building, so it is made once for each populated view
    // and tracks no entity here.
    if (IsUsersHome(view.World())) AddOverlay(&UIConfig::spaceshipOverlay);
  });
}

}  // namespace vorn
