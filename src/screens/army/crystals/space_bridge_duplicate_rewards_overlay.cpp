#include "screens/army/crystals/space_bridge_duplicate_rewards_overlay.h"

#include <utility>

#include "config/access/config.h"
#include "config/entities/levels.h"
#include "config/operations/rewards.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/profile/player_faction.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "screens/shop/offers/bundle_item.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

SpaceBridgeDuplicateRewardsOverlay* SpaceBridgeDuplicateRewardsOverlay::Show(
    const config::TroopUnlockReward& duplicate, Rewards rewards, std::function<void()> onClosed) {
  auto* dialog = RootUI::LoadShowDialog<SpaceBridgeDuplicateRewardsOverlay>(
      &config::UIConfig::spaceBridgeDuplicateRewardsDialog);
  if (!dialog) return nullptr;
  dialog->rewards_ = std::move(rewards);
  dialog->closed.Add(*dialog, std::move(onClosed));
  dialog->SetUp(duplicate);
  return dialog;
}

void SpaceBridgeDuplicateRewardsOverlay::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("stars", stars_);
  settings.Add("portrait", portrait_);
  settings.Require("items", items_);
  settings.Require("continueButton", continueButton_);
  settings.Add("secondsBetweenRewards", secondsBetweenRewards_);
}

void SpaceBridgeDuplicateRewardsOverlay::SetUp(const config::TroopUnlockReward& duplicate) {
  const auto* line = GetTroopUpgradePath(duplicate, User().Faction().Faction());
  const config::TroopIdentityTemplate* troop = line ? line->troopIdentity() : nullptr;
  nameLabel_->SetText(Lang::Tran("spacebridge-dupe-troop",
                                 {{"troop", troop ? Lang::Tran(troop->name) : ""}},
                                 "Duplicate [troop]"));
  stars_->SetTroop(line);
  const config::TroopTemplate* recruit = GetTroopLevel(Data(), line, 1);
  if (portrait_ && recruit) portrait_->SetTemplate(*recruit);
  continueButton_->SetActive(false);
  ShowNext();
}

void SpaceBridgeDuplicateRewardsOverlay::OnFrame() {
  BaseDialog::OnFrame();
  if (continueButton_->IsActive()) return;
  const bool hurries = !Service<Input>().Touches().empty();
  secondsLeft_ -= SceneClock().UnscaledDeltaTime() *
                  (hurries ? Tunables().SpaceBridge_DelayBetweenDuplicatesFastForwardScale : 1);
  if (secondsLeft_ <= 0) ShowNext();
}

void SpaceBridgeDuplicateRewardsOverlay::ShowNext() {
  if (shown_ == rewards_.size()) return continueButton_->SetActive(true);
  items_->Add<BundleItem>().Setup(*rewards_[shown_++]);
  secondsLeft_ = secondsBetweenRewards_;
}

void SpaceBridgeDuplicateRewardsOverlay::CloseFromEscKey() {
  if (continueButton_->IsActive()) return Close();
  while (!continueButton_->IsActive()) ShowNext();
}

REGISTER_COMPONENT(SpaceBridgeDuplicateRewardsOverlay);

}  // namespace vorn
