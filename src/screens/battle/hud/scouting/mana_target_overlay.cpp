/*
 * Puts a mana badge over the building views that qualify for one. ConnectManaTargetOverlays hooks
 * a ManaTargetView onto the model of an entity with a ManaStorage, its OnInit asks
 * CreateIfRequired, and Init then ties the badge to the entity and to either the battle stage or
 * the editor. Whether a badge is due is decided once, at that moment; later events just remove,
 * show or hide it.
 */
#include "screens/battle/hud/scouting/mana_target_overlay.h"

#include <string>

#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "records/config/ui.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/buildings/stores/mana_storage.h"
#include "view/entities/view_component.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

// On a building's model, so that the badge lasts no longer than the building's view.
class ManaTargetView : public ViewComponent {
  void OnInit() override {
    const auto* storage = Entity().FindComponent<ManaStorage>();
    overlay_ = storage ? ManaTargetOverlay::CreateIfRequired(*storage) : nullptr;
  }
  void OnRelease() override {
    // The badge may be gone before the view, since Init has it destroyed when the battle's stage
    // changes.
    if (overlay_) overlay_->Object().Destroy();
  }

  Handle<ManaTargetOverlay> overlay_;
};

bool IsWorthABadge(const ManaStorage& storage) {
  const TileWorld& world = storage.Entity().World();
  const config::BuildingTemplate* building = storage.Entity().TemplateAsBuilding();
  // The limit itself passes: with a minimum of 100, a store of 100 qualifies and one of 99
  // doesn't. The label shows ManaGivenOff, not this stored amount.
  if (storage.storedMana < world.Tunables().Hud_MinimumManaForScoutView) return false;
  if (building && GetBuildingType(*building) == config::BuildingType::Castle) return false;
  if (world.Setup().GetBattleType() == config::BattleType::BTAllianceRaid) return false;
  // A world without a battle director must have an editor. Init relies on that when it
  // dereferences the WorldEditor.
  const BattleDirector* director = world.BattleDirector();
  return director ? director->Stage() == BattleDirectorStage::NotStarted
                  : world.FindComponent<WorldEditor>() != nullptr;
}

}  // namespace

ManaTargetOverlay* ManaTargetOverlay::CreateIfRequired(const ManaStorage& storage) {
  WorldView* view = WorldView::Current();
  if (!view || !IsWorthABadge(storage)) return nullptr;
  auto* badge = view->AddOverlayUiPrefab<ManaTargetOverlay>(
      Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
          [](const GameData& data) { return data.UIConfig().manaTargetOverlayUI(); }));
  if (badge) badge->Init(storage);
  return badge;
}

void ManaTargetOverlay::Declare(Settings& settings) {
  WorldTrackingUI::Declare(settings);
  settings.Require("amountLabel", amountLabel_);
  settings.Require("overlay", overlay_);
}

void ManaTargetOverlay::Init(const ManaStorage& storage) {
  const TileWorld& world = storage.Entity().World();
  Track(storage.Entity());
  amountLabel_->SetText("+" + std::to_string(storage.ManaGivenOff()));
  // In a battle the badge was made before the start, so whatever stage comes next ends it.
  if (BattleDirector* director = world.BattleDirector()) {
    return Listen(director->stageChanged, [this](BattleDirectorStage) { Object().Destroy(); });
  }
  WorldEditor& editor = *world.FindComponent<WorldEditor>();
  // The event tells of later changes, so the present setting has to be applied here first.
  overlay_->SetActive(editor.ShowEditModeInfo());
  Listen(editor.showEditModeInfoChanged, [this](bool shown) { overlay_->SetActive(shown); });
}

REGISTER_COMPONENT(ManaTargetOverlay);

void ConnectManaTargetOverlays(Session& session) {
  session.Listen(Service<WorldViewEvents>().entityPopulated,
                 [](TileEntity& entity, SceneObject& model) {
                   if (entity.FindComponent<ManaStorage>()) model.GetOrAdd<ManaTargetView>();
                 });
}

}  // namespace vorn
