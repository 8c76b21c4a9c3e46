/*
 * Turns what the game's rules ask of the player's interface into dialogs and toasts. Most calls
 * open their dialog at once, while quest progress, troop upgrades and kept surplus go through
 * QueueHomeBase and may appear later. What such a queued call captures has to last until then.
 * Answers come back through the callbacks passed in, not as return values.
 */
#include "app/client_player_ui.h"

#include <utility>

#include "screens/army/combiners/combiner_upgrade_dialog.h"
#include "screens/army/power_cores/panels/power_core_expired_dialog.h"
#include "screens/army/troops/waiting/skip_troop_return_time_dialog.h"
#include "screens/army/workshop/upgrade_troop_complete_dialog.h"
#include "screens/home/news_toasts.h"
#include "screens/home/quests/quest_toast.h"
#include "screens/shop/gifts/crystal_gift_dialog.h"
#include "screens/shop/offers/time_limited_bundle_dialog.h"
#include "screens/shop/premium/diamond_confirm_dialog.h"
#include "screens/shop/rewards/player_level_increased_dialog.h"
#include "screens/shop/rewards/reward_dialog.h"
#include "screens/shop/shop_dialog.h"
#include "screens/shop/store_direction.h"
#include "screens/together/contests/elite_mode_dialog.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

bool ClientPlayerUi::MustConfirmSpending(int32_t amount) {
  return DiamondConfirmDialog::ShouldShow(Data(), amount);
}

// Returns without the answer, which the dialog gets as a callback. The caller must not spend
// before it is called.
void ClientPlayerUi::ConfirmSpending(int32_t amount, const std::string& purpose,
                                     std::function<void(bool)> answer) {
  DiamondConfirmDialog::Show(amount, purpose, std::move(answer));
}

void ClientPlayerUi::OpenPremiumShop() {
  ShopDialog::ShowPremiumCategory();
}

void ClientPlayerUi::DirectToShop(const config::BuildingTemplate& building) {
  RootUI& ui = RootUI::Instance();
  // Any other dialog would hide the way there.
  if (const auto* open = ui.FindOpenDialog(); open && !open->IsShop()) ui.CloseAllDialogs();
  // An open shop was left as it is. A session has to exist here.
  Session::Instance().Get<StoreDirection>()->Run(building);
}

void ClientPlayerUi::ShowQuestProgress(const config::QuestTemplate& quest) {
  // The reference is used when the queue gets to it, so the quest must be a record that stays, not
  // a local of the caller.
  QueueHomeBase([&quest] { ShowQuestToast(quest); }, "");
}

bool ClientPlayerUi::IsShowingEliteMode() {
  // Looks without creating anything: with no root there is no dialog, and the answer is false. The
  // cast gives null for no dialog as well as for one of another type.
  const RootUI* root = RootUI::Find();
  return root && dynamic_cast<EliteModeDialog*>(root->GetCurrentDialog());
}

void ClientPlayerUi::OfferToSkipReturn(const config::TroopTemplate& troop) {
  SkipTroopReturnTimeDialog::Show(troop);
}

// The dialog tells of the level reached, so the one before is not passed on.
void ClientPlayerUi::ShowLevelUp(const config::PlayerLevel&, const config::PlayerLevel& to) {
  PlayerLevelIncreasedDialog::Queue(to);
}

void ClientPlayerUi::ShowOffer(const UserTimeline& timeline, std::string_view trafficSource) {
  // The source is copied into a string, so the dialog does not depend on the caller's text.
  TimeLimitedBundleDialog::ShowInProgress(Offer::Of(timeline), std::string(trafficSource));
}

void ClientPlayerUi::ShowTroopUpgrade(const config::TroopTemplate& reached) {
  // As with quests, the template has to outlive the wait in the queue.
  QueueHomeBase([&reached] { UpgradeTroopCompleteDialog::Show(reached, /*weaponUpgrade=*/true); },
                "");
}

void ClientPlayerUi::ShowKeptSurplus(const config::Resource& kept) {
  // Captured by value, unlike the templates above, so the caller's resource may go before the
  // toast shows.
  QueueHomeBase([kept] { ShowSurplusToast(kept); }, "");
}

void ClientPlayerUi::ShowExpiredCore(std::shared_ptr<PowerCore> core,
                                     const config::TroopTemplate* troop) {
  // Shown at once, not queued. The troop is handed on unchecked, null included.
  PowerCoreExpiredDialog::Show(core, troop);
}

void ClientPlayerUi::ShowCombinerStep(Combiner& combiner, CombinerStep step) {
  CombinerUpgradeDialog::Show(combiner, step);
}

void ClientPlayerUi::PreloadRewards(const RewardDialogCollection& rewards) {
  RewardDialog::Preload(rewards);
}

void ClientPlayerUi::ShowRewards(std::shared_ptr<RewardDialogCollection> rewards,
                                 std::function<void()> closed) {
  // Asked before either branch moves the pointer away. The rewards must not be null, and closed
  // goes to whichever dialog is shown.
  if (rewards->IsGift()) {
    CrystalGiftDialog::ShowReceived(std::move(rewards), std::move(closed));
  } else {
    RewardDialog::Show(std::move(rewards), std::move(closed));
  }
}

}  // namespace vorn
