// The panel of a building that can be charged: what a charge does and costs, and how long it lasts.
// It stands by itself or within an upgrade panel, where its end closes nothing.

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "net/commands/home/building_setting_commands.h"
#include "records/config/entity.h"
#include "screens/home/buildings/panel/canvas_context_base.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/counters/countdown.h"
#include "ui/labels/populate_util.h"

namespace vorn {

// Populate looks up the building's charges, and Refresh then rebuilds the whole panel from them,
// once at that point and again on each frame. The panel keeps no copy of the charge state, so a
// charge that starts, runs out or becomes available shows without any event. The only things
// remembered between frames are the charges component and the charge whose costs the button
// carries.
class CanvasCtxChargable : public CanvasContextBase {
 public:
  void Declare(Settings& settings) override {
    CanvasContextBase::Declare(settings);
    settings.Require("chargeButton", chargeButton_);
    settings.Require("countdown", countdown_);
    settings.Require("titleLabel", titleLabel_);
    settings.Require("descLabelHq", descLabelHq_);
    settings.Require("descLabelAdjacent", descLabelAdjacent_);
    settings.Action("ChargeClicked", this, &CanvasCtxChargable::ChargeClicked);
  }

  void Populate(TileEntity& entity) override {
    CanvasContextBase::Populate(entity);
    // Null when the building has no such component; Refresh then leaves the widgets as they are,
    // and a click sends no command.
    charges_ = entity.FindComponent<EntityBuildingCharges>();
    Refresh();
  }

 private:
  void OnFrame() override { Refresh(); }  // what is on offer changes with the time

  void Refresh() {
    if (!charges_) return;
    // Work in progress outranks the charges: they are not read for the title, the texts or the
    // offer until the job is over.
    if (CurrentEntity()->Building()->WorkInProgress()) return ShowUnavailable();

    const config::BuildingCharge* current = charges_->GetCurrentCharge();
    const config::BuildingCharge* next = charges_->GetNextChargable();
    titleLabel_->SetText(next ? charges_->GetTitleText()
                              : Lang::Tran("building-fullcharge", "Fully Charged"));
    // The charge that can be bought is described before the one that is running. Only when there
    // is no next one do the texts fall back to the current charge.
    if (next || current) Describe(next ? *next : *current);
    ShowOffer(next);
    // A charge with a duration of 0 gets no countdown, even while it is the current one.
    ShowExpiry(current && current->durationSeconds > 0);
  }

  void ShowUnavailable() {
    titleLabel_->SetText(Lang::Tran("building-not-charged", "NOT CHARGED"));
    descLabelHq_->SetText(Lang::Tran("charge-unavailable",
                                     "Building can't be charged while it is getting updgraded"));
    PopulateUtil::Activate(descLabelAdjacent_, "");
    ShowOffer(nullptr);
    ShowExpiry(false);
  }

  void Describe(const config::BuildingCharge& charge) {
    descLabelHq_->SetText(Lang::Tran(charge.chargeHQText, "HQ damage resistance "));
    PopulateUtil::Activate(descLabelAdjacent_,
                           Lang::Tran(charge.chargeAdjacentText, "Ability damage resistance"));
  }

  void ShowOffer(const config::BuildingCharge* charge) {
    chargeButton_->Object().SetActive(charge != nullptr);
    if (!charge) return;
    chargeButton_->SetText(charges_->GetChargeButtonText());
    // The exchange stores the new charge and returns the old one, so the costs are built again
    // only when the offer changes, not on each frame. Charges are compared by address.
    if (std::exchange(priced_, charge) != charge) chargeButton_->SetupCosts(charge->costs);
  }

  void ShowExpiry(bool shown) {
    countdown_->Object().SetActive(shown);
    const DateTime expiry = charges_->ChargeExpireTime();
    // Runs each frame, so the target is set only when the expiry has moved, for instance after
    // another charge was added.
    if (shown && countdown_->TargetServerTime() != expiry) countdown_->SetTargetTime(expiry);
  }

  void ChargeClicked() {
    if (charges_) ChargeBuildingCommand::TryAndEnqueue(Online(), *charges_);
    End();
  }

  Handle<MultiCostButton> chargeButton_;
  Handle<Countdown> countdown_;
  Handle<Label> titleLabel_, descLabelHq_, descLabelAdjacent_;

  const EntityBuildingCharges* charges_ = nullptr;
  const config::BuildingCharge* priced_ = nullptr;  // whose costs are on the button
};

REGISTER_COMPONENT(CanvasCtxChargable);

}  // namespace vorn
