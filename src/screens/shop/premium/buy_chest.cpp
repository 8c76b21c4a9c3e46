#include "screens/shop/premium/buy_chest.h"

#include <optional>
#include <string>
#include <utility>

#include "foundation/text/lang.h"
#include "model/context/analytics.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "net/client/refusal.h"
#include "net/commands/shop/chest_commands.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

void Apologise(std::string why) {
  BasicDialog::Show({.body = std::move(why),
                     .title = Lang::Tran("buychest-noreward-title", "Chest"),
                     .headline = Lang::Tran("buychest-noreward-headline", "Sorry!"),
                     .type = BasicDialog::DialogType::OneButton});
}

// What is in the chest comes as rewards of its own.
FrameRoutine RequestChest(ChestPurchase purchase) {
  const std::optional<VornServiceResult> result = BuyChestCommand::Request(Online(), purchase);
  if (!result) co_return;
  co_await result->Wait();
  const VornServiceResp* resp = result->Response();
  if (!resp) co_return;
  if (WasRefused(*resp)) {
    TellThatOfferHasEnded();
  } else if (!resp->buyChest) {
    Apologise(Lang::Tran("buychest-noreward", "Better luck next time..."));
  }
}

}  // namespace

void AskToPay(const ChestPurchase& purchase, std::function<void()> pay, bool confirms) {
  const PredicatePtr canBuy =
      Requirements::GetCombinedPredicate(purchase.chest.purchaseRequirements(), &purchase.cost,
                                         /*ignorePremiumConfirmation=*/!confirms, User());
  Requirements::Eval(canBuy, {.profile = User(), .chestItem = &purchase.chest})
      .Act([pay = std::move(pay)](RequirementActionResult result) {
        if (result.success) pay();
      });
}

void BuyOfferedChest(const ChestPurchase& purchase, std::function<void()> onBought) {
  TrackShopButton(purchase.chest.id);
  AskToPay(purchase, [purchase, onBought = std::move(onBought)] {
    Session::Instance().Start(RequestChest(purchase));
    if (onBought) onBought();
  });
}

void TellThatOfferHasEnded() {
  Apologise(Lang::Tran("buychest-refused", "This offer has just ended. You have paid nothing."));
}

void TrackShopButton(const std::string& id) {
  TrackEvent(Online().Context(), "app.view", {{"app_funnel_page", "shop_button_" + id}});
}

}  // namespace vorn
