// Over the space bridge: how many crystals can be opened there or, without any, claimed in the
// shop.
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_inventory.h"
#include "model/shop/shop_badges.h"
#include "screens/army/crystals/space_bridge_dialog.h"
#include "screens/home/buildings/overlays/canvas_building_overlay_ui.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {
namespace {

// Stored crystals win over free ones, which are counted only when none are stored: with 3 stored
// and 1 free, the text speaks of the 3. One and several have keys of their own. An empty result
// means there is nothing to announce, and Refresh() then hides the sign.
std::string GetOverlayText() {
  const auto text = [](int32_t amount, std::string_view id, std::string_view fallback) {
    return Lang::Tran(id, {{"amount", std::to_string(amount)}}, fallback);
  };
  const int32_t stored = SpaceBridgeDialog::GetNumChestsToShow();
  if (stored == 1) {
    return text(stored, "space-bridge-overlay-chest", "[amount] x CRYSTAL AVAILABLE");
  }
  if (stored > 1) {
    return text(stored, "space-bridge-overlay-chests", "[amount] x CRYSTALS AVAILABLE");
  }
  const int32_t free = ShopConfigUtils::GetFreeCrystalCount(User());
  if (free == 1) return text(free, "space-bridge-overlay-shop-crystal", "CLAIM CRYSTAL");
  if (free > 1) return text(free, "space-bridge-overlay-shop-crystals", "[amount] CLAIM CRYSTALS");
  return {};
}

class SpaceBridgeOverlay : public CanvasBuildingOverlayUI {
 public:
  void Declare(Settings& settings) override {
    CanvasBuildingOverlayUI::Declare(settings);
    settings.Require("overlayText", overlayText_);
    settings.Require("display", display_);
  }

 private:
  void Begin(TileEntity& bridge) override {
    // Only the start of work is listened for. Its end shows at the next refresh that falls due in
    // OnFrame(), unless something else refreshes sooner.
    Listen(bridge.Building()->workStarted, [this](auto*) { Refresh(); });
    Listen(User().Inventory().inventoryChanged, [this] { Refresh(); });
    Refresh();
  }
  void OnEnabled() override { Refresh(); }
  void OnFrame() override {
    CanvasBuildingOverlayUI::OnFrame();
    if (refresh_.IsDue()) Refresh();  // a free one comes with the time
  }
  void OnTap() override { SelectBuilding(*TrackingEntity()); }
  void SetInViewablePosition(bool viewable) override {
    // The base goes first, because Refresh() asks IsInViewablePosition() and has to get the new
    // answer.
    CanvasBuildingOverlayUI::SetInViewablePosition(viewable);
    Refresh();
  }

  void Refresh() {
    const std::string text = Session::HasProfile() ? GetOverlayText() : "";
    overlayText_->SetText(text);
    // Without an entity this is false, so that a refresh before the tracking begins depends on the
    // text and the position alone.
    const bool atWork = TrackingEntity() && TrackingEntity()->Building()->WorkInProgress();
    display_->SetActive(!text.empty() && IsInViewablePosition() && !atWork);
  }

  Handle<Label> overlayText_;
  Handle<SceneObject> display_;
  SlowRefresh refresh_;
};

}  // namespace

REGISTER_COMPONENT(SpaceBridgeOverlay);

}  // namespace vorn
