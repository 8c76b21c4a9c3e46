/*
 * Shows the dialogs for purchases with real money that are barred, put off, failed or already
 * paid. Each function builds one dialog and returns at once; what follows, if anything, hangs on a
 * button's callback. The choice between them lies with the caller, and it matters, because some
 * texts promise that nothing was charged and others that the payment has been made.
 */
#include "screens/shop/store/purchase_messages.h"

#include "foundation/text/lang.h"
#include "platform/application.h"
#include "screens/player/support/contact_us_command.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn::PurchaseMessages {

// The second button opens a support request under the tag IAPBanned.
void ShowBanned() {
  BasicDialog::Show(
      {.body = Lang::Tran("iap-banned-prompt",
                          "You are prevented from making further purchases in the game. Please "
                          "contact support for more information."),
       .title = Lang::Tran("edit-info-button"),
       .buttons = {{Lang::Tran("button-ok", "OK"), {}},
                   {Lang::Tran("button-contact", "Contact"),
                    [] { ContactUsCommand::StartSendTask("IAPBanned"); }}}});
}

void ShowNotSupported() {
  BasicDialog::Show(Lang::Tran("iap-not-supported", "Sorry, in app purchases are not supported"));
}

void ShowWithdrawn() {
  // This uses the dialog for failed payments, which says that nothing was charged. It fits only
  // before the store has been asked to pay, which is when PayIfAccepted shows it.
  ShowFailed(Lang::Tran("iap-withdrawn", "This offer has ended"));
}

// The purchase has neither gone through nor failed here: somebody still has to approve it.
void ShowDeferred() {
  BasicDialog::Show(
      {.body = Lang::Tran("iap-deferred-body", "Waiting for approval for the transaction."),
       .headline = Lang::Tran("iap-deferred-title", "Waiting for approval"),
       .buttons = {{"Close", {}}}});
}

// For an order that is paid but still open. SendReceipt shows it once per order, while
// OnPurchaseFailed may show it again when the player tries to buy the same product.
void ShowDelayed() {
  BasicDialog::Show(Lang::Tran("iap-delayed",
                               "Thank you! You have paid, but your purchase can't be delivered "
                               "just now. You get it as soon as that is possible."));
}

// Chosen when the open order carries another account's payload, so waiting on this account would
// not bring the goods.
void ShowPaidElsewhere() {
  BasicDialog::Show(Lang::Tran("iap-paid-elsewhere",
                               "You have paid for this on another island. It comes when you are "
                               "back there."));
}

// To be used only where no payment is known, since the text says so. OnPurchaseFailed first looks
// for an open order of the same product.
void ShowFailed(const std::string& error) {
  BasicDialog::Show({.body = Lang::Tran("iap-failed-body", {{"error", error}},
                                        "Don't worry, you have not been charged!"),
                     .title = Lang::Tran("iap-failed-title", "Sorry!"),
                     .headline = Lang::Tran("iap-failed"),
                     .type = BasicDialog::DialogType::OneButton});
}

// The single button restarts the application, so nothing that the player should still see may be
// queued behind it.
void ShowValidationFailed() {
  BasicDialog::Show(
      {.body = Lang::Tran("iap-purchase-validation-failed", "Purchase validation failed"),
       .title = Lang::Tran("iap-purchase-validation-failed-title", "Your Purchase"),
       .headline = Lang::Tran("iap-purchase-validation-failed-headline", "Sorry!"),
       .type = BasicDialog::DialogType::OneButton,
       .buttons = {{Lang::Tran("button-continue", "Continue"),
                    [] { Service<Application>().restartWithTransition(); }}}});
}

// The callback runs when the button is pressed, long after this returns, so what it captures has
// to live until then. Ignoring does nothing at all.
void ShowEmptyReceipt(std::function<void()> refresh) {
  BasicDialog::Show(
      {.body = Lang::Tran("iap-emptyreceipt-body",
                          "The receipt for your purchase does not appear to be current, should we "
                          "refresh it or ignore it?"),
       .title = Lang::Tran("iap-emptyreceipt-title", "Your Purchase"),
       .headline = Lang::Tran("iap-emptyreceipt-headline", "Purchase Problem"),
       .type = BasicDialog::DialogType::TwoButtons,
       .buttons = {{Lang::Tran("button-receipt-refresh", "Refresh"), std::move(refresh)},
                   {Lang::Tran("button-receipt-ignore", "Ignore"), {}}}});
}

}  // namespace vorn::PurchaseMessages
