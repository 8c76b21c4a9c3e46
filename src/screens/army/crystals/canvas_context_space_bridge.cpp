// The space bridge's panel: to its upgrade it adds how many crystals wait to be opened, and how
// many free ones to be claimed or when there is the next.

#include <algorithm>
#include <optional>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/offers/user_scheduled_items.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/shop/shop_badges.h"
#include "records/config/meta.h"
#include "screens/army/crystals/crystal_shop.h"
#include "screens/army/crystals/space_bridge_dialog.h"
#include "screens/home/buildings/panel/canvas_context_upgrade.h"
#include "session/session.h"
#include "ui/counters/countdown.h"

namespace vorn {
namespace {

// The player's switch that opens the shop. Until it is set, neither the way to the shop nor the
// claiming of free crystals is offered.
constexpr std::string_view kShopIsOpen = "tutorialfinished";

// Only exactly 1 takes the singular text; 0 goes with the plural.
std::string AmountText(int32_t amount) {
  return Lang::Tran(amount == 1 ? "spacebridge-ctx-chest-amount" : "spacebridge-ctx-chest-amounts",
                    {{"amount", std::to_string(amount)}});
}

// None if he has never claimed one that comes again.
std::optional<DateTime> NextFreeCrystal() {
  // Finds the earliest time still ahead: of 9:00, 15:00 and 18:00, asked at noon, it returns
  // 15:00. Empty if none is left.
  std::optional<DateTime> next;
  for (const auto& [item, availableAt] :
       ShopConfigUtils::GetTimesWhenFreeCrystalsBecomeAvailable(User())) {
    // An item never bought has no waiting time that the player has started, so it is passed over.
    if (!User().ScheduledItems().GetLastPurchaseTimeForItem(item->itemId)) continue;
    if (availableAt <= Online().Context().Now()) continue;
    next = next ? std::min(*next, availableAt) : availableAt;
  }
  return next;
}

}  // namespace

// SetUp reads all amounts afresh and sets every part of the panel, so it can run at any time and
// in any order. It does so when the panel is filled, when it is enabled, and when the countdown to
// the next free crystal ends.
class CanvasContextSpaceBridge : public CanvasContextUpgrade {
 public:
  void Declare(Settings& settings) override {
    CanvasContextUpgrade::Declare(settings);
    settings.Require("storedTitle", storedTitle_);
    settings.Require("storedDescription", storedDescription_);
    settings.Require("openButton", openButton_);
    settings.Require("shopButton", shopButton_);
    settings.Require("freeCrystals", freeCrystals_);
    settings.Require("freeTitle", freeTitle_);
    settings.Require("noFreeCrystals", noFreeCrystals_);
    settings.Action("OpenSpaceBridge", this, &CanvasContextSpaceBridge::OpenSpaceBridge);
    settings.Action("ClaimCrystals", this, &CanvasContextSpaceBridge::ClaimCrystals);
  }

  void Populate(TileEntity& entity) override {
    // The base class fills in the upgrade part; this class's own part doesn't need the entity.
    CanvasContextUpgrade::Populate(entity);
    SetUp();
  }

 private:
  void OnCreated() override {
    CanvasContextUpgrade::OnCreated();
    // The crystal waited for may now be free, so the countdown gives way to the claim, or to the
    // next time ahead.
    Listen(noFreeCrystals_->finished, [this] { SetUp(); });
  }
  void OnEnabled() override { SetUp(); }

  void SetUp() {
    const int32_t stored = SpaceBridgeDialog::GetNumChestsToShow();
    const bool isShopOpen = User().Info().HasSwitch(kShopIsOpen);
    storedTitle_->SetText(AmountText(stored));
    storedDescription_->SetText(
        Lang::Tran(stored < 1 ? "spaceBridge-GetMoreCrystals" : "spacebridge-ctx-ready-to-open"));
    openButton_->SetActive(stored > 0);
    // Opening takes precedence over buying. With nothing stored and the shop not yet open, neither
    // button is shown.
    shopButton_->SetActive(stored < 1 && isShopOpen);

    const int32_t free = ShopConfigUtils::GetFreeCrystalCount(User());
    // Both conditions are needed. With 2 free crystals but a closed shop, the claim stays hidden.
    const bool canClaim = free > 0 && isShopOpen;
    freeCrystals_->SetActive(canClaim);
    freeTitle_->SetText(AmountText(free));
    // The countdown is looked up only if nothing can be claimed, so claim and countdown never
    // appear together.
    const auto next = canClaim ? std::nullopt : NextFreeCrystal();
    noFreeCrystals_->Object().SetActive(next.has_value());
    if (next) noFreeCrystals_->SetTargetTime(*next);
  }

  void OpenSpaceBridge() {
    // The panel is ended before the space bridge is shown.
    End();
    ShowSpaceBridge();
  }
  // Claims nothing itself: it leads to the crystal shop of the player's faction.
  void ClaimCrystals() { GoToCrystalShop(User().Faction().Faction()); }

  Handle<Label> storedTitle_, storedDescription_, freeTitle_;
  Handle<SceneObject> openButton_, shopButton_;  // one is shown
  Handle<SceneObject> freeCrystals_;
  Handle<Countdown> noFreeCrystals_;
};

REGISTER_COMPONENT(CanvasContextSpaceBridge);

}  // namespace vorn
