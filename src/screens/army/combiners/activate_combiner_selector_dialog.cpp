/*
 * Lets the player choose a combiner and activate it for a price. The choice lives in selected_,
 * which the grid's marks, the button's price and text, and the final command all follow. OnCreated
 * makes the first choice and Show then supplies the activation, which is why the button is first
 * set up there. After that the button is refreshed on a new choice, when the recharge state flips,
 * and after missing resources have been dealt with.
 */
#include "screens/army/combiners/activate_combiner_selector_dialog.h"

#include <optional>

#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/army/combiners/combiner_rules.h"
#include "model/army/combiners/player_combiners.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "net/commands/army/combiner_commands.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/combiners/combiner_selector_item.h"
#include "screens/army/combiners/combiner_texts.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

void ActivateCombinerSelectorDialog::Show(const config::CombinerActivationTemplate& activation) {
  auto* dialog = RootUI::LoadShowDialog<ActivateCombinerSelectorDialog>(
      &config::UIConfig::activateCombinerSelectorDialog);
  if (!dialog) return;
  // Null until now, though the button's duration text dereferences it, so OnCreated leaves the
  // button alone.
  dialog->activation_ = &activation;
  dialog->UpdateButtonState();
}

void ActivateCombinerSelectorDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
  settings.Require("activateButton", activateButton_);
  settings.Action("TryActivateCombiner", this,
                  &ActivateCombinerSelectorDialog::TryActivateCombiner);
}

void ActivateCombinerSelectorDialog::OnCreated() {
  BaseDialog::OnCreated();
  PlayerCombiners& combiners = User().Combiners();
  Combiner* const* ready =
      Find(combiners.Combiners(), [](const Combiner* combiner) { return combiner->ReadyToUse(); });
  // Find gives a pointer to the list's element, or null if no combiner is ready; then nothing is
  // chosen and the button asks for a choice.
  selected_ = ready ? *ready : nullptr;
  grid_->Populate(combiners.Combiners(), [this](CombinerSelectorItem& cell, Combiner* combiner) {
    cell.Setup(*combiner);
    cell.SetSelected(combiner == selected_);
    cell.Object().Get<ButtonSymbol>()->ResetOnClick(
        *this, [this, combiner] { TrySelectCombiner(*combiner); });
  });
}

void ActivateCombinerSelectorDialog::TrySelectCombiner(const Combiner& combiner) {
  // A tap on a combiner that isn't ready leaves the earlier choice as it was.
  if (!combiner.ReadyToUse()) return;
  selected_ = &combiner;
  for (CombinerSelectorItem* cell : grid_->Cells<CombinerSelectorItem>()) {
    cell->SetSelected(cell->Shown() == selected_);
  }
  UpdateButtonState();
}

// Time may end what makes it dearer.
void ActivateCombinerSelectorDialog::OnFrame() {
  BaseDialog::OnFrame();
  // Compares with the state the button was last set up for, so it is rebuilt once per change and
  // not in every frame: when the recharge ends, true turns to false, and UpdateButtonState stores
  // the new value.
  if (selected_ && selected_->IsInReactivationTime() != isRecharging_) UpdateButtonState();
}

void ActivateCombinerSelectorDialog::UpdateButtonState() {
  isRecharging_ = selected_ && selected_->IsInReactivationTime();
  const std::optional<ActivationCost> cost = ActivationResources(User(), activation_, selected_);
  // Null stands for no price to show.
  activateButton_->SetupCost(cost ? &cost->price : nullptr);
  activateButton_->SetButtonEnabled(MultiCostButton::ButtonUse::Regular, selected_);
  if (!selected_) {
    activateButton_->SetText(Lang::Tran("button-combiner-selector-disabled", "Select Combiner"));
  } else if (isRecharging_) {
    activateButton_->SetText(
        Lang::Tran("button-combiner-activate-cooldown", "Recharge and activate"));
  } else {
    activateButton_->SetText(Lang::Tran("button-combiner-activate-for",
                                        {{"time", CombinerTexts::GetDuration(*activation_)}},
                                        "Activate for [time]"));
  }
}

void ActivateCombinerSelectorDialog::TryActivateCombiner() {
  if (!selected_) return;
  const std::optional<ActivationCost> cost = ActivationResources(User(), activation_, selected_);
  // The price is worked out again at the tap, because the shown one may have changed since. When
  // resources are short, nothing is activated: the callback just refreshes the button, and the
  // player has to tap again. The handle covers a dialog that is gone by then.
  if (cost && !User().resources.CanAfford(cost->price)) {
    return Requirements::Act(cost->price, {User()}, [self = Handle(this)](const auto&) {
      if (self) self->UpdateButtonState();
    });
  }
  Service<Sound>().PostVOEvent("combiner_activated");
  ActivateCombinerLabCommand::CreateAndEnqueue(Online(), *activation_, selected_);
  Close();
}

REGISTER_COMPONENT(ActivateCombinerSelectorDialog);

}  // namespace vorn
