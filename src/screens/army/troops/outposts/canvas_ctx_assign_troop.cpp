// The main section of an outpost's panel: its guard, and the way to another one.

#include "config/entities/entity_common.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "net/commands/home/building_setting_commands.h"
#include "records/config/entity.h"
#include "screens/army/troops/selector/troop_selector_dialog.h"
#include "screens/home/buildings/panel/canvas_context_base.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shared/toasts/alert_toast.h"
#include "session/session.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

class CanvasCtxAssignTroop : public CanvasContextBase {
 public:
  void Declare(Settings& settings) override {
    CanvasContextBase::Declare(settings);
    settings.Require("portrait", portrait_);
    settings.Require("troopAssigned", troopAssigned_);
    settings.Require("noTroopAssigned", noTroopAssigned_);
    settings.Action("ChangeClicked", this, &CanvasCtxAssignTroop::ChangeClicked);
  }

  void Populate(TileEntity& entity) override {
    CanvasContextBase::Populate(entity);
    ShowGuard();
  }

 private:
  void OnCreated() override {
    Listen(User().Troops().troopsChanged, [this] { ShowGuard(); });
  }

  // At the level that he has now.
  const config::TroopTemplate* Guard() const {
    // Null both without an entity and without a guard, so a troopsChanged that comes while the
    // panel has no building shows the empty state.
    return CurrentEntity() ? User().Troops().GetTroopAssignedToBuilding(CurrentEntity()->Id())
                           : nullptr;
  }

  void ShowGuard() {
    const config::TroopTemplate* guard = Guard();
    troopAssigned_->SetActive(guard != nullptr);
    noTroopAssigned_->SetActive(guard == nullptr);
    if (guard) portrait_->SetTemplate(*guard);
  }

  // The panel may serve another outpost when the answer comes.
  void ChangeClicked() {
    const int32_t building = CurrentEntity()->Id();
    const config::TroopTemplate* guard = Guard();
    // Holds the building's number and a handle to the panel, because either may be gone when the
    // choice is made. `guard` is the one from the moment of the click.
    const auto assign = [panel = Handle(this), building, guard](const config::TroopTemplate* next) {
      TileEntity* outpost = FindHomeBuilding(User(), building);
      if (!outpost || !next || next == guard) return;
      AssignTroopToBuildingCommand::Enqueue(
          Online(), *outpost->FindComponent<TroopAssignableBuilding>(), next);
      // Draws the guard of whatever building the panel is on now, which need not be `building`.
      if (panel) panel->ShowGuard();
      constexpr float kToastSeconds = 4;
      AlertToast::AddToRootUI(
          Lang::Tran("outpost-guarded", {{"troop", Lang::Tran(GetName(next))}}, "[troop]"),
          kToastSeconds);
    };
    TroopSelectorDialog::ShowForTroopOutpost(assign, guard, building);
  }

  Handle<PortraitPanelSymbol> portrait_;
  Handle<SceneObject> troopAssigned_, noTroopAssigned_;
};

REGISTER_COMPONENT(CanvasCtxAssignTroop);

}  // namespace vorn
