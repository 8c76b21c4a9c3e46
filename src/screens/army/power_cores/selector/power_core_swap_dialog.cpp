/*
 * Asks the player to confirm and pay for replacing one core with another. Show loads the dialog,
 * stores both cores and the carrier, and only then calls Setup, which fills the two sides and the
 * price from them. A click pays first; the swap follows only if that succeeds.
 */
#include "screens/army/power_cores/selector/power_core_swap_dialog.h"

#include <utility>

#include "config/entities/troops.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/profile/player_faction.h"
#include "model/requirements/requirements.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/power_cores/power_core_menu_item.h"
#include "screens/army/power_cores/power_core_owner_panel.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {

PowerCoreSwapDialog* PowerCoreSwapDialog::Show(std::shared_ptr<PowerCore> present,
                                               std::shared_ptr<PowerCore> incoming,
                                               const PowerCoreCarrier& carrier) {
  auto* dialog =
      RootUI::LoadShowDialog<PowerCoreSwapDialog>(&config::UIConfig::powerCoreSwapDialog);
  if (!dialog) return nullptr;
  dialog->present_ = std::move(present);
  dialog->incoming_ = std::move(incoming);
  dialog->carrier_ = carrier;
  // Setup reads both cores without a check, so the fields above must be set first, and neither
  // core may be null.
  dialog->Setup();
  return dialog;
}

void PowerCoreSwapDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("core1", core1_);
  settings.Require("core2", core2_);
  settings.Require("owner1", owner1_);
  settings.Require("owner2", owner2_);
  settings.Require("actionButton", actionButton_);
  settings.Action("SwapClicked", this, &PowerCoreSwapDialog::SwapClicked);
}

void PowerCoreSwapDialog::Setup() {
  core1_->Populate(present_.get());
  core2_->Populate(incoming_.get());
  owner1_->Populate(present_.get());
  owner2_->Populate(incoming_.get());
  actionButton_->SetupCosts(PowerCoreSteps::GetSwapCosts(*present_, *incoming_));
  // A carrier may have no line, and a line no identity; in both cases the player's own faction
  // decides the look.
  const auto* identity = carrier_.line ? carrier_.line->troopIdentity() : nullptr;
  SetUpFactionVisuals(Object(), identity ? identity->faction() : User().Faction().Faction());
}

void PowerCoreSwapDialog::SwapClicked() {
  // The payment may be answered after the dialog has gone. The handle is therefore tested before
  // closing, and the cores and the carrier are copied, so that a paid swap is carried out even
  // then.
  const auto done = [dialog = Handle(this), present = present_, incoming = incoming_,
                     carrier = carrier_](RequirementActionResult result) {
    if (!result.success) return;
    if (dialog) dialog->Close();
    PowerCoreSteps::Swap(present, incoming, carrier);
  };
  // The price is worked out anew at the click, not taken from what the button shows.
  Requirements::Act(PowerCoreSteps::GetSwapCosts(*present_, *incoming_), {User()}, done);
}

REGISTER_COMPONENT(PowerCoreSwapDialog);

}  // namespace vorn
