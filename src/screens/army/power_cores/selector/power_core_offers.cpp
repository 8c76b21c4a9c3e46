/*
 * Carries out the offer that a choice holds at the moment of the click. A switch picks a chain of
 * steps, and each step is handed the rest of the chain as a function, calling it only once the
 * player has agreed or paid; otherwise the rest is simply dropped. Putting a core on goes through
 * the storage warning and then to the payment, or to the swap dialog if the carrier already has a
 * core. Whatever the later steps need is copied into them, because an answer can come after
 * AcceptOffer has returned.
 */
#include "screens/army/power_cores/selector/power_core_offers.h"

#include <functional>
#include <utility>

#include "config/features/client_feature_flags.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/power_core.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "records/config/entity.h"
#include "screens/army/crystals/crystal_shop.h"
#include "screens/army/power_cores/selector/power_core_choice.h"
#include "screens/army/power_cores/selector/power_core_swap_dialog.h"
#include "screens/army/troops/selector/troop_selector_dialog.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

using Core = std::shared_ptr<PowerCore>;
using Step = std::function<void()>;

// Once he has what it costs, which the step itself takes.
void PayFor(const std::vector<config::Resource>& costs, Step step) {
  Requirements::Act(costs, {User()}, [step = std::move(step)](RequirementActionResult result) {
    if (result.success) step();
  });
}

// Nothing that he could ever store may pay for taking the core off again.
void WarnOfStorage(const PowerCore& core, Step goOn) {
  // A cost is out of reach if its type has a cap below the amount: with a cap of 500, a cost of
  // 600 warns and one of 500 passes. kNoCap is a marker, so it is ruled out before the comparison.
  // An empty list of costs fits.
  const bool fits = !Find(core.Template()->unequipCosts, [](const config::Resource& cost) {
    const int32_t cap = User().resources.GetCap(cost.type);
    return cap != StoredResources::kNoCap && cap < cost.amount;
  });
  if (fits) return goOn();
  BasicDialog::Show({.body = Lang::Tran("powercores-equipexpensivecore-confirm"),
                     .title = Lang::Tran("powercores-confirmequip", "Confirm Equip"),
                     .buttons = {{Lang::Tran("confirm", "Confirm"), std::move(goOn)},
                                 {Lang::Tran("cancel", "Cancel"), {}}}});
}

void EquipOn(const Core& core, const PowerCoreCarrier& carrier) {
  // The carrier is looked up only now, after the warning was answered. No equip cost is charged
  // for a swap, since the swap dialog takes its own price.
  if (const Core present = carrier.FindCore(User().PowerCores())) {
    PowerCoreSwapDialog::Show(present, core, carrier);
  } else {
    PayFor(core->Template()->equipCosts, [=] { PowerCoreSteps::Equip(core, carrier); });
  }
}

void ChooseTroopFor(const Core& core) {
  // The callback has to close the very dialog that this call creates, so both share a holder that
  // is filled once the call returns.
  const auto selector = std::make_shared<Handle<TroopSelectorDialog>>();
  *selector = TroopSelectorDialog::ShowForPowerCores(core, [=](const config::TroopTemplate* troop) {
    // Cancelling the warning leaves the selector open, and another troop can be picked.
    WarnOfStorage(*core, [=, carrier = PowerCoreCarrier{.line = troop->troopUpgradePath()}] {
      if (*selector) (*selector)->Close();
      EquipOn(core, carrier);
    });
  });
}

void ConfirmFusion(Step fuse) {
  if (!Online().Context().IsFeatureEnabled(ClientFeatureType::ConfirmFusion)) return fuse();
  BasicDialog::Show(
      {.body = Lang::Tran("confirmpowercorefusion-body"),
       .title = Lang::Tran("confirmpowercorefusion-title"),
       .buttons = {{Lang::Tran("button-ok"), std::move(fuse)}, {Lang::Tran("button-cancel"), {}}}});
}

}  // namespace

void AcceptOffer(const PowerCoreChoice& choice) {
  using Action = PowerCoreChoice::Action;
  const PowerCoreChoice::Offer offer = choice.GetOffer();
  const Core core = choice.Shown();
  switch (offer.action) {
    case Action::kEquip:
      // A category has no carrier yet, so a troop is asked for first. With a known carrier,
      // equipping and swapping go the same way, and EquipOn tells them apart.
      if (choice.Category()) return ChooseTroopFor(core);
      [[fallthrough]];
    case Action::kSwap:
      return WarnOfStorage(*core, [=, carrier = choice.Carrier()] { EquipOn(core, carrier); });
    case Action::kUnequip:
      return PayFor(offer.costs, [=] { PowerCoreSteps::Unequip(core); });
    case Action::kFuse:
      // The picked cores are copied before the question is asked, so later taps in the selector
      // cannot alter what is fused.
      return ConfirmFusion([=, cores = choice.GetFusion().cores] {
        PayFor(offer.costs, [=] { PowerCoreSteps::Fuse(core, cores); });
      });
    case Action::kFindInCrystals:
      return GoToCrystalShop(User().Faction().Faction());
    case Action::kComingSoon:
    case Action::kWait:
    case Action::kNone:
      break;
  }
}

}  // namespace vorn
