/*
 * Asks for a yes or no and hands it to the stored answer exactly once. Confirming, closing and
 * being destroyed all take the answer out of answer_ before they call it, so whichever comes first
 * is the one that counts.
 */
#include "screens/shop/premium/diamond_confirm_dialog.h"

#include <utility>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "records/config/game.h"
#include "records/config/ui.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

std::string WithoutWaiting(const std::string& name) {
  return Lang::Tran("spend-diamond-at-once", {{"name", name}}, "[name], without waiting");
}

bool DiamondConfirmDialog::ShouldShow(const GameData& data, int32_t amount) {
  const auto threshold = data.Globals().minDiamondConfirmation;
  // A threshold of 0 turns the question off. With 100, an amount of 99 passes unasked and 100
  // asks. The comparison from the standard library stays right even if the two types differ in
  // sign.
  return threshold != 0 && std::cmp_greater_equal(amount, threshold) &&
         data.UIConfig().diamondConfirmDialog();
}

DiamondConfirmDialog* DiamondConfirmDialog::Show(int32_t amount, const std::string& purpose,
                                                 Answer answer) {
  auto* dialog =
      RootUI::LoadShowDialog<DiamondConfirmDialog>(&config::UIConfig::diamondConfirmDialog);
  if (!dialog) {
    // The answer is called before Show returns, so a caller must have its state ready by then.
    answer(true);
    return nullptr;
  }
  dialog->answer_ = std::move(answer);
  PopulateUtil::Activate(dialog->purposeLabel_, purpose);
  dialog->textLabel_->SetText(Lang::Tran("spend-diamond-confirm",
                                         {{"amount", AddCommasToNumber(amount)}},
                                         "Do you really want to spend [amount] Diamonds?"));
  return dialog;
}

void DiamondConfirmDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Add("purposeLabel", purposeLabel_);
  settings.Require("textLabel", textLabel_);
  settings.Action("ConfirmClicked", this, &DiamondConfirmDialog::ConfirmClicked);
}

// Whoever asked has ended with the session, if that is why the dialog goes.
void DiamondConfirmDialog::OnDestroyed() {
  BaseDialog::OnDestroyed();
  if (answer_ && Session::HasProfile()) std::exchange(answer_, {})(false);
}

void DiamondConfirmDialog::ConfirmClicked() {
  ClearSelection();
  // Close would answer false, so the confirmation has to go past it.
  CloseAndAnswer(true);
}

void DiamondConfirmDialog::CloseAndAnswer(bool confirmed) {
  // The answer is taken out before closing, so that OnDestroyed finds nothing left to call. The
  // local copy also keeps the function alive whatever becomes of the dialog.
  const Answer answer = std::exchange(answer_, {});
  BaseDialog::Close();
  if (answer) answer(confirmed);
}

REGISTER_COMPONENT(DiamondConfirmDialog);

}  // namespace vorn
