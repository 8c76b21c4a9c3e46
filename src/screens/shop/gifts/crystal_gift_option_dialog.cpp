/*
 * Takes a purchase that hasn't been paid for yet and leads it down one of two ways. For the player
 * himself it goes straight to BuyOfferedChest. As a gift it passes through the choice of a member,
 * the message and AskToPay, and then SendGift sends the request and reports how it went. The
 * dialog stays open beneath these steps until the payment is agreed to, and since it may vanish
 * before that, the callbacks hold a Handle to it and check it.
 */
#include "screens/shop/gifts/crystal_gift_option_dialog.h"

#include <utility>

#include "config/entities/chests.h"
#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "config/operations/rewards.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_name.h"
#include "net/client/refusal.h"
#include "net/commands/shop/chest_commands.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shop/gifts/crystal_gift_dialog.h"
#include "screens/shop/gifts/gift_recipient_dialog.h"
#include "screens/shop/premium/buy_chest.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/dialogs/message_entry_dialog.h"
#include "ui/dialogs/offline_utils.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {
namespace {

// Tells the two causes of a refusal apart: the member has gone, or the user has changed or left
// his alliance.
bool IsStillMate(const AllianceMember& recipient) {
  return !recipient.WasRemoved() && User().GetAlliance() == recipient.alliance;
}

// The purchase and the message come by value, so the coroutine's frame has its own copies. It goes
// on after the dialog that started it has closed, and a reference into that dialog would dangle.
FrameRoutine SendGift(ChestPurchase purchase, AllianceMember* recipient, std::string message) {
  const std::optional<VornServiceResult> result =
      GiftChestCommand::Request(Online(), purchase, recipient->clide, message);
  // No request was made, so there is nothing to wait for or to report.
  if (!result) co_return;
  co_await result->Wait();
  if (result->Offline()) {
    OfflineUtils::ShowOfflineDialog();
    co_return;
  }
  if (result->Response() && !WasRefused(*result->Response())) {
    CrystalGiftDialog::ShowSent(purchase.chest, *recipient);
    co_return;
  }
  // Without this frame's wait IsStillMate would judge by the old membership and blame the chest
  // for a refusal that came from a change in the alliance.
  co_await NextFrame();  // why, the news may say that has come with it
  if (IsStillMate(*recipient)) {
    TellOfDeclinedChest(purchase);
  } else {
    BasicDialog::Show(Lang::Tran("gift-refused", {{"recipient", ShownName(recipient->name)}},
                                 "[recipient] and you are no longer in the same alliance"));
  }
}

}  // namespace

// All conditions must hold. An offer with an amount of 0 fails even if its type is Premium, so
// free chests can't be given away.
bool CanBeGifted(const ChestPurchase& purchase) {
  return Online().Context().IsFeatureEnabled(ClientFeatureType::CrystalGifting) &&
         User().InAlliance() && purchase.cost.type == config::ResourceType::Premium &&
         purchase.cost.amount > 0 && !IsBoxGacha(purchase.chest.clientChest());
}

CrystalGiftOptionDialog* CrystalGiftOptionDialog::Show(const ChestPurchase& purchase,
                                                       const config::FactionConfig* faction) {
  // Looks at the current dialog alone, which keeps a second tap from stacking another of these on
  // top.
  if (dynamic_cast<CrystalGiftOptionDialog*>(RootUI::Instance().GetCurrentDialog())) return nullptr;
  auto* dialog =
      RootUI::LoadShowDialog<CrystalGiftOptionDialog>(&config::UIConfig::crystalGiftOptionDialog);
  if (!dialog) return nullptr;
  // Setup dereferences purchase_, so it must be filled first.
  dialog->purchase_.emplace(purchase);
  dialog->Setup(faction ? faction : User().Faction().Faction());
  return dialog;
}

void CrystalGiftOptionDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("crystalPortrait", crystalPortrait_);
  settings.Require("description", description_);
  settings.Action("BuyForMyself", this, &CrystalGiftOptionDialog::BuyForMyself);
  settings.Action("BuyAsGift", this, &CrystalGiftOptionDialog::BuyAsGift);
}

void CrystalGiftOptionDialog::Setup(const config::FactionConfig* faction) {
  const config::ShopChestItem& offer = purchase_->chest;
  std::string name;
  // Without a client chest the portrait is left alone and the name is empty, but the title, price
  // and visuals are still set.
  if (const config::ClientChestTemplate* chest = offer.clientChest()) {
    const QueryEnv env = GetQueryEnv(User());
    const config::ChestFactionOverrides details = GetChestDetails(env, *chest, faction);
    LoadPortraitInto(crystalPortrait_, PortraitOf(GetUIImage(env, details, faction)));
    name = GetChestTexts(env, details).name;
  }
  if (DialogSymbol* frame = Frame()) frame->SetTitle(name);
  const std::string item = AddXQuantityToString(name, static_cast<int32_t>(offer.chestIds.size()),
                                                /*reverseIt=*/true, /*evenForOneItem=*/true);
  description_->SetText(
      Lang::Tran("gift-info-message",
                 {{"item", item},
                  {"amount", AddCommasToNumber(purchase_->cost.amount)},
                  {"currency", GetResourceName(purchase_->cost.type)}},
                 "[item] for [amount] [currency]. Is it for you or for a friend?"));
  SetUpFactionVisuals(Object(), faction);
}

void CrystalGiftOptionDialog::BuyForMyself() {
  // The dialog may be gone when the purchase calls back; then there is nothing left to close.
  BuyOfferedChest(*purchase_, [self = Handle(this)] {
    if (self) self->Close();
  });
}

void CrystalGiftOptionDialog::BuyAsGift() {
  // Asked again although CanBeGifted has checked it, as the membership can end while the dialog is
  // open.
  Alliance* alliance = User().GetAlliance();
  if (!alliance) {  // he has just been thrown out
    BasicDialog::Show(Lang::Tran(
        "gift-no-alliance", "You are in no alliance any more, so there is nobody to give it to."));
    return;
  }
  AllianceChooseGiftRecipientDialog::Show(
      *alliance, [](const AllianceMember&) { return true; },
      [self = Handle(this)](AllianceMember& member) {
        if (self) self->OpenMessageDialog(member);
      });
}

void CrystalGiftOptionDialog::OpenMessageDialog(AllianceMember& recipient) {
  const auto send = [self = Handle(this), &recipient](MessageEntryDialog& entry) {
    // A message dialog that was left without submitting sends nothing and leaves this one open, so
    // the player can still choose otherwise.
    if (!self || !entry.Submitted()) return;
    // Copied out of the dialog, since the payment's callback closes it before the gift is sent and
    // must work even if it has gone.
    const ChestPurchase purchase = *self->purchase_;
    self->TrackEvent("app.view", {{"app_funnel_page", "shop_gift_" + purchase.chest.id}});
    AskToPay(purchase, [self, purchase, &recipient, message = entry.Input().Text()] {
      if (self) self->Close();
      Session::Instance().Start(SendGift(purchase, &recipient, message));
    });
  };
  auto* dialog = MessageEntryDialog::ShareReplay(
      {.title = Lang::Tran("gift-dialog-title", {{"name", ShownName(recipient.name)}},
                           "Add a message for [name]"),
       .callToAction = Lang::Tran("send-gift", "Send Gift"),
       .finished = send});
  // Lets the player send no words at all; the friend then reads the default message of
  // CrystalGiftDialog.
  if (dialog) dialog->minLength = 0;
}

REGISTER_COMPONENT(CrystalGiftOptionDialog);

}  // namespace vorn
