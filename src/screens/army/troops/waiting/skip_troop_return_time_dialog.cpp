/*
 * Shows a countdown of a troop's rest with a button that pays to end it. Show stores the callbacks
 * and the troop, and OnFrame then refreshes the countdown and price until the rest runs out and
 * the dialog closes itself. A click passes the current price to the requirement check, and on
 * success Skip works out rest and price again before sending the command. Skipping also ends in
 * Close, so the skip callback runs ahead of the close callback.
 */
#include "screens/army/troops/waiting/skip_troop_return_time_dialog.h"

#include <chrono>
#include <utility>

#include "config/entities/names.h"
#include "config/entities/troops.h"
#include "config/features/client_feature_flags.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/profile/player_env.h"
#include "model/requirements/requirements.h"
#include "model/requirements/time_cost.h"
#include "net/commands/battle/payment_commands.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/premium/diamond_confirm_dialog.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {
namespace {

TimeSpan RestOf(const config::TroopTemplate& troop) {
  return TimeRemainingForTroop(User().Troops(), troop.troopUpgradePath());
}

config::Resource PriceOf(TimeSpan rest) {
  return {config::ResourceType::Premium, TimeCost::GetCostForReturnTime(Data(), rest)};
}

}  // namespace

SkipTroopReturnTimeDialog* SkipTroopReturnTimeDialog::Show(const config::TroopTemplate& troop,
                                                           std::function<void()> onSkip,
                                                           std::function<void()> onClose) {
  // If the dialog can't be loaded, neither callback runs.
  auto* dialog = RootUI::LoadShowDialog<SkipTroopReturnTimeDialog>(
      &config::UIConfig::skipTroopReturnTimeDialog);
  if (!dialog) return nullptr;
  // The callbacks must be in place before SetTroop, which updates the countdown and closes the
  // dialog at once if the rest is already over. The caller then gets back a dialog that is closed,
  // with onClose already called.
  dialog->onSkip_ = std::move(onSkip);
  dialog->onClose_ = std::move(onClose);
  dialog->SetTroop(troop);
  return dialog;
}

void SkipTroopReturnTimeDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("face", face_);
  settings.Require("description", description_);
  settings.Require("countdownLabel", countdownLabel_);
  settings.Require("payToSkipButton", payToSkipButton_);
  settings.Action("SkipClicked", this, &SkipTroopReturnTimeDialog::SkipClicked);
}

void SkipTroopReturnTimeDialog::SetTroop(const config::TroopTemplate& troop) {
  troop_ = &troop;
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(&troop);
  // A troop without an identity gets an empty name in the texts below.
  const std::string name = identity ? Lang::Tran(identity->name) : std::string();
  if (Frame()) {
    Frame()->SetTitle(
        Lang::Tran("troop-skip-return-time-title", {{"troop", name}}, "[troop] is resting"));
  }
  // The text about the core needs both unlocked core slots and the feature switched on; either one
  // alone gives the plain text.
  const bool keepsCore = HasPowerCoreSlotsUnlocked(Online().Context(), &troop) &&
                         Online().Context().IsFeatureEnabled(ClientFeatureType::PowerCoreCooldown);
  description_->SetText(keepsCore
                            ? Lang::Tran("troop-skip-return-time-core", {{"troop", name}})
                            : Lang::Tran("troop-skip-return-time-desc", {{"troop", name}},
                                         "[troop] needs to rest before taking part in another "
                                         "battle"));
  face_->SetTemplate(troop);
  SetUpFactionVisuals(Object(), GetTroopFaction(&troop));
  UpdateCountdown();
}

void SkipTroopReturnTimeDialog::OnFrame() {
  BaseDialog::OnFrame();
  // BaseDialog::OnFrame runs first, so the closed check comes after it. The troop is tested
  // because UpdateCountdown dereferences it.
  if (!IsClosed() && troop_) UpdateCountdown();
}

void SkipTroopReturnTimeDialog::UpdateCountdown() {
  const TimeSpan rest = RestOf(*troop_);
  // Exactly zero still counts as resting; only a negative rest closes the dialog.
  if (rest < TimeSpan::zero()) return Close();
  PopulateUtil::Populate(countdownLabel_, rest);

  const config::Resource price = PriceOf(rest);
  // The label is written on every call, but the button only when the price changes. shownPrice_
  // starts out empty, so the first call sets up the button even for a price of 0.
  if (std::exchange(shownPrice_, price.amount) == price.amount) return;
  using enum MultiCostButton::ButtonUse;
  // Skip here is the button use brought in by the using enum above, not this class's method of
  // that name.
  payToSkipButton_->SetupCost(price, price.amount > 0 ? Skip : Free);
  payToSkipButton_->SetText(Lang::Tran("troop-skip-return-time-button", "SKIP"));
}

void SkipTroopReturnTimeDialog::SkipClicked() {
  const std::string name = GetName(GetQueryEnv(User()), troop_);
  // The result may come after the dialog is gone, so the callback holds a Handle and tests it
  // before calling Skip.
  Requirements::Act(PriceOf(RestOf(*troop_)), {.profile = User(), .purpose = WithoutWaiting(name)},
                    [dialog = Handle(this)](RequirementActionResult result) {
                      if (dialog && result.success) dialog->Skip();
                    });
}

// Confirming or buying diamonds takes its time, and by then the rest costs less or is over.
void SkipTroopReturnTimeDialog::Skip() {
  if (IsClosed()) return;
  const TimeSpan rest = RestOf(*troop_);
  // If the rest ran out in the meantime no command is sent, yet onSkip still runs, as the troop is
  // free either way.
  if (rest >= TimeSpan::zero()) {
    const config::Resource price = PriceOf(rest);
    PayToSkipTroopReturnTimeCommand::CreateAndEnqueue(
        Online(), troop_->id, &price,
        std::chrono::duration_cast<std::chrono::milliseconds>(rest).count());
  }
  // The callback is moved out before it is called, so it can't run twice. It may close the dialog
  // itself; the Close below then returns at once.
  if (const auto onSkip = std::exchange(onSkip_, {})) onSkip();
  Close();
}

void SkipTroopReturnTimeDialog::Close() {
  // This check and the exchange below keep onClose to a single call, even if the callback calls
  // Close again.
  if (IsClosed()) return;
  BaseDialog::Close();
  if (const auto onClose = std::exchange(onClose_, {})) onClose();
}

REGISTER_COMPONENT(SkipTroopReturnTimeDialog);

}  // namespace vorn
