/*
 * Lets the player pick a known account or type a new name, and hands the result to a callback
 * once. A click on a row and the submit action both end in Choose, which answers with the name and
 * then closes. Closing and destruction answer with an empty name, which means that he declined.
 * Whichever answer comes first uses up the callback, so the later ones do nothing.
 */
#include "screens/player/sign_in/local_account_dialog.h"

#include "engine/assets/assets.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "foundation/text/split.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

void LocalAccountDialog::Show(const std::vector<std::string>& names,
                              StandInGameServices::OnChosen chosen) {
  auto* dialog = RootUI::AddDialogPrefab<LocalAccountDialog>(
      &Service<Assets>().Load<ObjectTemplate>("ui/player/sign_in/accounts"));
  if (!dialog) return chosen({});
  dialog->chosen_ = std::move(chosen);
  dialog->accounts_->Object().SetActive(!names.empty());
  dialog->accounts_->Populate(names, [dialog](ButtonSymbol& button, const std::string& name) {
    button.SetText(name);
    button.ResetOnClick(*dialog, [dialog, name] { dialog->Choose(name); });
  });
}

void LocalAccountDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("accounts", accounts_);
  settings.Require("nameEntry", nameEntry_);
  settings.Require("submit", submit_);
  settings.Action("SubmitName", this, &LocalAccountDialog::SubmitName);
}

void LocalAccountDialog::OnCreated() {
  BaseDialog::OnCreated();
  Listen(nameEntry_->changed, [this] { DimSubmit(); });
  if (Session::HasProfile()) nameEntry_->SetText(User().Name());
  DimSubmit();
}

void LocalAccountDialog::DimSubmit() {
  submit_->SetClickable(!Trim(nameEntry_->Text()).empty());
}

void LocalAccountDialog::SubmitName() {
  const std::string name(Trim(nameEntry_->Text()));
  if (!name.empty()) Choose(name);
}

void LocalAccountDialog::Choose(const std::string& name) {
  // Goes before Close, whose empty answer would otherwise use up the callback.
  Answer(name);
  Close();
}

void LocalAccountDialog::Close() {
  Answer({});
  BaseDialog::Close();
}

void LocalAccountDialog::OnDestroyed() {
  Answer({});
  BaseDialog::OnDestroyed();
}

void LocalAccountDialog::Answer(const std::string& name) {
  // The member is emptied before the call, so a callback that closes this dialog finds nothing
  // left to answer.
  if (chosen_) std::exchange(chosen_, nullptr)(name);
}

REGISTER_COMPONENT(LocalAccountDialog);

}  // namespace vorn
