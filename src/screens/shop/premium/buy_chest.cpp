/*
 * Takes a chest purchase from the tap to the server's answer. BuyOfferedChest tracks the tap,
 * AskToPay checks the requirements and the price, and only on success does a routine in the
 * session send the command and wait for its response. A refusal and a chest without a reward each
 * end in a dialog of their own.
 */
#include "screens/shop/premium/buy_chest.h"

#include <optional>
#include <string>
#include <utility>

#include "config/operations/live_records.h"
#include "foundation/text/lang.h"
#include "model/context/analytics.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "net/client/refusal.h"
#include "net/commands/shop/chest_commands.h"
#include "records/config/live.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/offline_utils.h"

namespace vorn {
namespace {

void Apologise(std::string why) {
  BasicDialog::Show({.body = std::move(why),
                     .title = Lang::Tran("buychest-noreward-title", "Chest"),
                     .headline = Lang::Tran("buychest-noreward-headline", "Sorry!"),
                     .type = BasicDialog::DialogType::OneButton});
}

// Only sales end.
bool HasOfferEnded(const ChestPurchase& purchase) {
  if (purchase.timeLimitedChestId.empty()) return false;
  const ModelContext& context = Online().Context();
  const auto* sale = context.Live().GetTimeLimitedChestById(purchase.timeLimitedChestId);
  // A sale that is no longer in the live config counts as ended, just like one whose time is over.
  return !sale || !IsWithin(context.Now(), sale->startTime, sale->endTime);
}

// What is in the chest comes as rewards of its own.
FrameRoutine RequestChest(ChestPurchase purchase) {
  // The purchase is a parameter by value because the routine goes on after its caller has
  // returned; a reference could dangle after the wait. Without a result there is nothing to wait
  // for, and the routine ends silently.
  const std::optional<VornServiceResult> result = BuyChestCommand::Request(Online(), purchase);
  if (!result) co_return;
  co_await result->Wait();
  const VornServiceResp* resp = result->Response();
  if (!resp) co_return;
  if (WasRefused(*resp)) {
    TellOfDeclinedChest(purchase);
  } else if (!resp->buyChest) {
    Apologise(Lang::Tran("buychest-noreward", "Better luck next time..."));
  }
}

}  // namespace

void AskToPay(const ChestPurchase& purchase, std::function<void()> pay, bool confirms) {
  // The flag is turned round here: confirms = false makes the predicate ignore the confirmation
  // for premium currency. The other requirements and the cost are still checked.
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
    // This runs as soon as the request has been started, not when the server has agreed, so the
    // callback must not take the chest as received.
    if (onBought) onBought();
  });
}

void TellOfDeclinedChest(const ChestPurchase& purchase) {
  if (HasOfferEnded(purchase)) {
    Apologise(Lang::Tran("buychest-refused", "This offer has just ended. You have paid nothing."));
  } else {
    OfflineUtils::ShowNothingPaid();
  }
}

void TrackShopButton(const std::string& id) {
  TrackEvent(Online().Context(), "app.view", {{"app_funnel_page", "shop_button_" + id}});
}

}  // namespace vorn
