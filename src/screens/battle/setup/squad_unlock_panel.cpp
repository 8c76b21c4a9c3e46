/*
 * Shows the combined power of the player's troops against the thresholds of his present and his
 * next squad. The panel reads its numbers when it is enabled and doesn't follow later changes
 * while it stays open. The confirmation is independent of it: its owner calls Refresh for the
 * count, and Close hides it.
 */
#include "screens/battle/setup/squad_unlock_panel.h"

#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "records/config/game.h"
#include "session/session.h"
#include "ui/bars/bar_symbol.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

std::string DescribeSlot(int32_t number, const config::SquadSlotTemplate& slot) {
  return Lang::Tran("squad-unlock-at", {{"number", std::to_string(number)},
                                        {"power", AddCommasToNumber(slot.combinedSquadPower)}});
}

}  // namespace

// ---- SquadUnlockPanel ----

void SquadUnlockPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("combinedPowerLabel", combinedPowerLabel_);
  settings.Require("unlocksAtLabel", unlocksAtLabel_);
  settings.Add("reachedAtLabel", reachedAtLabel_);
  settings.Require("progressBar", progressBar_);
}

void SquadUnlockPanel::OnEnabled() {
  // Without a profile there is no user to read from, and the labels stay as they are.
  if (!Session::HasProfile()) return;
  const int32_t power = User().Troops().GetCombinedPower();
  combinedPowerLabel_->SetText(
      Lang::Tran("squad-unlock-power", {{"power", AddCommasToNumber(power)}}));
  const config::SquadSlotTemplate* reached = User().Squads().GetSquadSlotTemplate();
  const config::SquadSlotTemplate* next = User().Squads().GetNextSquadSlotTemplate();
  // Once there is no next squad, only the power above is updated; the other labels and the bar
  // keep what they had.
  if (!reached || !next) return;
  const auto from = static_cast<float>(reached->combinedSquadPower);
  const auto to = static_cast<float>(next->combinedSquadPower);
  const int32_t squads = User().Squads().GetSquadCount();
  // The next squad is one beyond those he has: with 2 squads the label speaks of number 3.
  unlocksAtLabel_->SetText(DescribeSlot(squads + 1, *next));
  PopulateUtil::Activate(reachedAtLabel_,
                         from > 0 ? DescribeSlot(squads, *reached) : std::string());
  // The bar spans only the stretch between the two thresholds. From 1000 to 3000, a power of 1500
  // gives 500 / 2000 = 0.25. Equal thresholds would divide by zero, so the bar is left alone then.
  if (from != to) progressBar_->SetValue((static_cast<float>(power) - from) / (to - from), 1);
}

REGISTER_COMPONENT(SquadUnlockPanel);

// ---- SquadUnlockConfirmation ----

void SquadUnlockConfirmation::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("squadCountLabel", squadCountLabel_);
  settings.Action("Close", this, &SquadUnlockConfirmation::Close);
}

void SquadUnlockConfirmation::Refresh() {
  squadCountLabel_->SetText(Lang::Tran(
      "squad-unlock-confirmation", {{"quantity", std::to_string(User().Squads().GetSquadCount())}},
      "[quantity] squads available"));
}

void SquadUnlockConfirmation::Close() {
  Object().SetActive(false);
}

REGISTER_COMPONENT(SquadUnlockConfirmation);

}  // namespace vorn
