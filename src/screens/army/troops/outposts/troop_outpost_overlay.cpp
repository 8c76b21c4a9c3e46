// Over an outpost that nobody guards, or whose guard is in the workshop.

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "records/net/model.h"
#include "screens/home/buildings/overlays/canvas_building_overlay_ui.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

// Puts a notice over an outpost while it has no guard, or while its guard is being upgraded.
// Changes in the troops, a move into or out of a viewable position and the frame check all lead to
// UpdateDisplay, which works out the whole state anew. Begin has to find the outpost's component
// first: until then UpdateDisplay leaves the notice as it is.
class TroopOutpostOverlay : public CanvasBuildingOverlayUI {
 public:
  void Declare(Settings& settings) override {
    CanvasBuildingOverlayUI::Declare(settings);
    settings.Require("display", display_);
    settings.Require("label", label_);
  }

 private:
  void Begin(TileEntity& building) override {
    outpost_ = building.FindComponent<TroopAssignableBuilding>();
    Listen(User().Troops().troopsChanged, [this] { UpdateDisplay(); });
    UpdateDisplay();
  }

  void OnTap() override { SelectBuilding(*TrackingEntity()); }

  void OnFrame() override {
    CanvasBuildingOverlayUI::OnFrame();
    if (!outpost_) return;  // the building went before the overlay could begin
    const config::TroopTemplate* guard = outpost_->GetAssignedTroop();
    // The exchange stands first so that lastGuard_ is brought up to date on each frame that gets
    // here; a new guard then causes one update, not one per frame.
    if (std::exchange(lastGuard_, guard) != guard || refresh_.IsDue()) UpdateDisplay();
  }

  void SetInViewablePosition(bool viewable) override {
    // Compared before the base call, so that a repeated value costs no update. UpdateDisplay comes
    // after it because it reads the position back.
    if (viewable == IsInViewablePosition()) return;
    CanvasBuildingOverlayUI::SetInViewablePosition(viewable);
    UpdateDisplay();
  }

  void UpdateDisplay() {
    const TileEntity* outpost = TrackingEntity();
    if (!outpost || !outpost_) return;
    const PlayerTroops& troops = User().Troops();
    const config::TroopTemplate* guard = troops.GetTroopAssignedToBuilding(outpost->Id());
    const OwnedTroop owned =
        guard ? troops.GetTroopLevelByUpgradePathId(guard->troopUpgradePath_id) : nullptr;
    // A start time of 0 counts as no upgrade under way. Without a guard there is no owned record
    // either, so isBusy is false and the label takes the "Unguarded!" text.
    const bool isBusy = owned && owned->upgradeStageStartTime != 0;
    const bool isReady = IsInViewablePosition() && !outpost->Building()->WorkInProgress();
    // A guard whose start time is 0 hides the notice. A missing guard shows it only in a viewable
    // position and while no work goes on at the building.
    display_->SetActive(isReady && (!guard || isBusy));
    label_->SetText(
        isBusy ? Lang::Tran("outpost-overlay-troop-upgrading", "Guard Is Busy at Workshop!")
               : Lang::Tran("outpost-overlay-no-troop", "Unguarded!"));
  }

  Handle<SceneObject> display_;
  Handle<Label> label_;
  const TroopAssignableBuilding* outpost_ = nullptr;
  const config::TroopTemplate* lastGuard_ = nullptr;
  SlowRefresh refresh_;  // a job on the building ends
};

REGISTER_COMPONENT(TroopOutpostOverlay);

}  // namespace vorn
