/*
 * Shows a list of gains page by page, with a dot for each page. Show loads the dialog, hands the
 * gains to a pooled table and their positions to a grid of dots, then moves to the first. Whether
 * a click on a dot or the countdown in OnFrame asks for it, a page changes through MoveToIndex,
 * which scrolls, restarts the countdown and marks the dot together. A click also ends the
 * automatic advance for the rest of the dialog's life.
 */
#include "screens/shop/rewards/consolidated_reward_dialog.h"

#include <numeric>
#include <utility>

#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/number_text.h"
#include "records/config/entity.h"
#include "records/config/reward.h"
#include "records/config/ui.h"
#include "screens/army/troops/troop_detail_component.h"
#include "screens/army/troops/troop_xp_gain.h"
#include "screens/shop/rewards/reward_panel_symbol.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_pooled_ui_table.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

// ---- RewardItem ----

void RewardItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("titleLabel", titleLabel_);
  settings.Require("amountLabel", amountLabel_);
  settings.Require("portrait", portrait_);
}

void RewardItem::Setup(const RewardData& gain) {
  const RewardDetailObject details = portrait_->Setup(gain.baseReward, gain.count);
  const auto* currency = veskel::As<config::CurrencyReward>(gain.baseReward);
  const bool isResource = currency && currency->resource;
  titleLabel_->SetText(isResource ? GetResourceName(currency->resource->type) : details.name);
  const int64_t amount = isResource ? currency->resource->amount : details.quantity;
  // A positive amount gets a plus sign; zero or less passes an empty text instead of "+0".
  PopulateUtil::Activate(amountLabel_, amount > 0 ? "+" + AddCommasToNumber(amount) : "");
}

// ---- TroopXPRewardItem ----

void TroopXPRewardItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("amountLabel", amountLabel_);
  settings.Require("troopDetail", troopDetail_);
}

void TroopXPRewardItem::Setup(const RewardData& gain) {
  amountLabel_->SetText("+" + AddCommasToNumber(gain.troopXp.xpEarned));
  const config::TroopTemplate* troop = Data().GetTroopById(gain.troopXp.troopId);
  // The amount is set before this check, so the experience is still told for a troop that has no
  // template or no upgrade path.
  if (!troop || !troop->troopUpgradePath()) return;
  troopDetail_->Setup(*troop->troopUpgradePath());
  if (TroopXpGain* xpGain = troopDetail_->XpGain()) xpGain->Setup(gain.troopXp);
}

// ---- ConsolidatedRewardDialog ----

ConsolidatedRewardDialog* ConsolidatedRewardDialog::Show(std::vector<RewardData> gains) {
  auto* dialog = RootUI::LoadShowDialog<ConsolidatedRewardDialog>(
      &config::UIConfig::consolidatedRewardDialogPrefab);
  if (!dialog) return nullptr;
  // Has to be sized before the gains are moved into the table. Three gains give positions 0, 1 and
  // 2, one for each dot.
  std::vector<int32_t> positions(gains.size());
  std::iota(positions.begin(), positions.end(), 0);
  dialog->itemGrid_->Populate(std::move(gains), [dialog](CellSlot& slot, const RewardData& gain) {
    // The null pointer is what tells the two kinds apart: a gain without a base reward is read as
    // troop experience.
    if (gain.baseReward) {
      slot.Take<RewardItem>(*dialog->rewardPrefab_).Setup(gain);
    } else {
      slot.Take<TroopXPRewardItem>(*dialog->troopXpPrefab_).Setup(gain);
    }
  });
  dialog->dotGrid_->Populate(positions, [dialog](ButtonSymbol& dot, int32_t index) {
    dot.ResetOnClick(*dialog, [dialog, index] {
      dialog->playerIntervened_ = true;
      dialog->MoveToIndex(index);
    });
  });
  dialog->MoveToIndex(0);
  return dialog;
}

void ConsolidatedRewardDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("itemGrid", itemGrid_);
  settings.Require("dotGrid", dotGrid_);
  settings.Require("rewardPrefab", rewardPrefab_);
  settings.Require("troopXpPrefab", troopXpPrefab_);
  settings.Add("switchTimeInSeconds", switchTimeInSeconds_);
}

void ConsolidatedRewardDialog::MoveToIndex(int32_t index) {
  currentIndex_ = index;
  secondsLeft_ = switchTimeInSeconds_;
  itemGrid_->ScrollToIndex(index);
  int32_t each = 0;
  for (ButtonSymbol* dot : dotGrid_->Cells<ButtonSymbol>()) {
    // The comparison uses the value before the increment, so the first dot counts as 0. For index
    // 1 of three dots the second is disabled, and the first and third are enabled again.
    each++ == index ? dot->DisableUsingPressedState() : dot->Enable();
  }
}

void ConsolidatedRewardDialog::OnFrame() {
  BaseDialog::OnFrame();
  // Ends at the last page: with three cells, index 2 gives 3 >= 3. An empty table stops here as
  // well, since 1 >= 0.
  if (playerIntervened_ || currentIndex_ + 1 >= itemGrid_->NumberOfCells()) return;
  // Unscaled time keeps the countdown independent of the scene's time scale.
  secondsLeft_ -= SceneClock().UnscaledDeltaTime();
  if (secondsLeft_ <= 0) MoveToIndex(currentIndex_ + 1);
}

REGISTER_COMPONENT(RewardItem);
REGISTER_COMPONENT(TroopXPRewardItem);
REGISTER_COMPONENT(ConsolidatedRewardDialog);

}  // namespace vorn
