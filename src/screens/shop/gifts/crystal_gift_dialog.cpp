/*
 * Shows a gift in one dialog with two looks, one for a gift that has come and one for a gift that
 * has gone out. Both public entry points go through Open, which switches the objects of the two
 * looks, and then fill in their own widgets. A received gift is kept in gift_ and its rewards are
 * taken in Accept; Close by itself takes nothing. done_ is told on closing and on destruction, so
 * the caller hears of the end either way.
 */
#include "screens/shop/gifts/crystal_gift_dialog.h"

#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance_member.h"
#include "model/profile/player_name.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "records/record.h"
#include "screens/army/crystals/crystal_shop.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/shop/rewards/reward_info.h"
#include "screens/shop/rewards/take_rewards.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/dialog_symbol.h"

namespace vorn {

using veskel::As;

// Null if the dialog could not be loaded, so both callers check before they touch its widgets.
CrystalGiftDialog* CrystalGiftDialog::Open(bool received) {
  auto* dialog = RootUI::LoadShowDialog<CrystalGiftDialog>(&config::UIConfig::crystalGiftDialog);
  if (!dialog) return nullptr;
  SceneObjectUtils::SetAllActive(received, dialog->received_);
  SceneObjectUtils::SetAllActive(!received, dialog->sent_);
  return dialog;
}

CrystalGiftDialog* CrystalGiftDialog::ShowReceived(std::shared_ptr<RewardDialogCollection> gift,
                                                   std::function<void()> done) {
  // For what is no gift, or when no dialog came up, done is called at once, or whoever waits for
  // it would never go on. It is moved away only further down, so it can still be called here.
  CrystalGiftDialog* dialog = gift->IsGift() ? Open(/*received=*/true) : nullptr;
  if (!dialog) {
    done();
    return nullptr;
  }
  // SetUpReceived reads gift_, so this has to come before it.
  dialog->gift_ = std::move(gift);
  dialog->done_ = DoneCallback(std::move(done));
  dialog->SetUpReceived();
  return dialog;
}

CrystalGiftDialog* CrystalGiftDialog::ShowSent(const config::ShopChestItem& chest,
                                               const AllianceMember& recipient) {
  CrystalGiftDialog* dialog = Open(/*received=*/false);
  if (!dialog) return nullptr;
  if (DialogSymbol* frame = dialog->Frame()) {
    frame->SetTitle(Lang::Tran("gift-sent", {{"recipient", ShownName(recipient.name)}},
                               "Gift sent to [recipient]!"));
  }
  dialog->recipient_->SetPersonalAvatar(recipient.flag ? recipient.flag->avatar_id : "",
                                        recipient.clide);
  // The panel takes a reward, not a shop offer, so one is built from the offer's chest: three
  // chestIds give a quantity of 3. Link comes after the id is set and before the panel reads the
  // reward.
  config::ChestReward reward;
  reward.chestId_id = chest.clientChest_id;
  reward.quantity = static_cast<int32_t>(chest.chestIds.size());
  veskel::Link(reward, Data().Root());
  dialog->reward_->Setup(&reward, 1);
  return dialog;
}

void CrystalGiftDialog::SetUpReceived() {
  // Needs at least one entry in Counts(). Just the first is shown, with the number of its rewards
  // as quantity, while Accept hands over the whole gift.
  const RewardDialogCollection::RewardCount& first = gift_->Counts().front();
  if (DialogSymbol* frame = Frame()) frame->SetTitle(Lang::Tran("gift-recieved", "Gift recieved!"));
  reward_->Setup(first.Template(), static_cast<int32_t>(first.rewards.size()));
  // Without a tag the sender's widgets stay as the template has them.
  if (const config::GiftTag* tag = first.Template()->giftTag.get()) {
    sender_->SetPersonalAvatar(tag->senderAvatar ? tag->senderAvatar->avatar_id : "",
                               tag->senderClide);
    senderName_->SetText(ShownName(tag->senderName));
    message_->SetText(tag->senderMessage.empty()
                          ? Lang::Tran("gift-default-message", "Get some reinforcements!")
                          : tag->senderMessage);
  }

  // A chest gets the space bridge button with later_ beside it, anything else just ok_. The chip
  // wording needs a chest whose chestId() is there.
  const auto* chest = As<config::ChestReward>(first.Template());
  ok_->SetActive(!chest);
  later_->SetActive(chest != nullptr);
  spaceBridge_->Object().SetActive(chest != nullptr);
  const bool isChip = chest && chest->chestId() && chest->chestId()->chip;
  spaceBridge_->SetKey(isChip ? "button-chip-spacebridge" : "button-reward-spacebridge");
}

void CrystalGiftDialog::Accept() {
  // Null for a gift that was sent: then this does no more than close.
  if (gift_) TakeRewards(*gift_);
  Close();
}

void CrystalGiftDialog::GoToSpaceBridge() {
  Accept();
  RootUI::Instance().CloseAllDialogs();
  OpenOnSpaceBridge(As<config::ChestReward>(gift_->Counts().front().Template()));
}

void CrystalGiftDialog::Close() {
  BaseDialog::Close();
  done_.Tell();
}

// Reaches the caller too when the dialog is destroyed without Close.
void CrystalGiftDialog::OnDestroyed() {
  BaseDialog::OnDestroyed();
  done_.Tell();
}

void CrystalGiftDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("received", received_);
  settings.Require("sent", sent_);
  settings.Require("reward", reward_);
  settings.Require("sender", sender_);
  settings.Require("recipient", recipient_);
  settings.Require("senderName", senderName_);
  settings.Require("message", message_);
  settings.Require("ok", ok_);
  settings.Require("spaceBridge", spaceBridge_);
  settings.Require("later", later_);
  settings.Action("Accept", this, &CrystalGiftDialog::Accept);
  settings.Action("GoToSpaceBridge", this, &CrystalGiftDialog::GoToSpaceBridge);
}

REGISTER_COMPONENT(CrystalGiftDialog);

}  // namespace vorn
