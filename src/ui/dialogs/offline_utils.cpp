/*
 * Opens ready-made BasicDialog notices and hands back what Show() returns, so the caller can go on
 * to use the dialog. The texts are looked up on each call, and nothing is kept here between calls.
 */
#include "ui/dialogs/offline_utils.h"

#include "foundation/text/lang.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {

BasicDialog* OfflineUtils::ShowOfflineDialog() {
  return BasicDialog::Show({.body = Lang::Tran("offline-dialog"),
                            .title = Lang::Tran("offline-dialog-title", "Offline"),
                            .headline = Lang::Tran("offline-dialog-headline", "Sorry!"),
                            .type = BasicDialog::DialogType::OneButton});
}

BasicDialog* OfflineUtils::ShowNothingPaid() {
  // Passes a text alone, so title, headline and buttons are left to that form of Show(), while the
  // other two notices spell them out and ask for OneButton.
  return BasicDialog::Show(
      Lang::Tran("refused-without-reason", "It didn't work. You have paid nothing."));
}

BasicDialog* OfflineUtils::ShowDonationOfflineFail() {
  return BasicDialog::Show(
      {.body = Lang::Tran(
           "project-donation-offline-desc",
           "You cannot donate while offline, please check your internet connection and try again."),
       .title = Lang::Tran("project-donation-offline-title", "Project Donation"),
       .headline = Lang::Tran("project-donation-offline-headline", "Sorry!"),
       .type = BasicDialog::DialogType::OneButton});
}

}  // namespace vorn
