/*
 * Keeps the submit button in step with a check on the shape of the typed text. On confirmation it
 * notes on the device that an address was given, reports it and runs the caller's callback. The
 * button, once a frame, and the confirm action apply the same check to the same trimmed text.
 * EnteredBefore reads the preference that ConfirmClicked writes; Show doesn't look at it, so
 * asking first is up to the caller.
 */
#include "screens/player/account/email_access_dialog.h"

#include <algorithm>
#include <cctype>

#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "foundation/text/split.h"
#include "foundation/text/utf8.h"
#include "records/config/ui.h"
#include "session/client.h"
#include "session/session.h"
#include "system/text/char_utils.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {
namespace {

constexpr char kEmailPrefKey[] = "EmailAccessDialogShown";

bool IsAddressPiece(std::string_view piece) {
  for (size_t offset = 0; offset < piece.size();) {
    const char32_t character = NextCodePoint(piece, offset);
    if (!IsWordCharacter(character) && character != '-' && character != '.') return false;
  }
  // Counted in UTF-16 units, not bytes: "a" fails and "ab" passes. An empty piece skips the loop
  // and fails here.
  return Utf16Length(piece) >= 2;
}

bool IsTopLevelDomain(std::string_view label) {
  // The lambda takes an unsigned char because std::isalpha is undefined for negative values.
  return label.size() >= 2 && label.size() <= 5 &&
         std::ranges::all_of(label, [](unsigned char letter) { return std::isalpha(letter); });
}

}  // namespace

bool IsEmailAddress(std::string_view text) {
  const size_t at = text.find('@');
  if (at == text.npos || !IsAddressPiece(text.substr(0, at))) return false;
  std::string_view domain = text.substr(at + 1);
  if (domain.find('.') == domain.npos) return false;
  // For "mail.example.org" this checks "mail", then "example", and leaves "org" for the last test.
  // Two dots in a row give an empty piece, which fails.
  for (size_t dot; (dot = domain.find('.')) != domain.npos; domain.remove_prefix(dot + 1)) {
    if (!IsAddressPiece(domain.substr(0, dot))) return false;
  }
  return IsTopLevelDomain(domain);
}

bool EmailAccessDialog::EnteredBefore() {
  return Client::Instance().machine.preferences.GetInt(kEmailPrefKey, 0) == 1;
}

EmailAccessDialog* EmailAccessDialog::Show(std::function<void()> successCallback) {
  auto* dialog =
      RootUI::LoadShowDialog<EmailAccessDialog>(&config::UIConfig::emailAccessEntryDialog);
  if (dialog) dialog->successCallback_ = std::move(successCallback);
  return dialog;
}

void EmailAccessDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("input", input_);
  settings.Require("submitButton", submitButton_);
  settings.Action("ConfirmClicked", this, &EmailAccessDialog::ConfirmClicked);
}

void EmailAccessDialog::OnLateFrame() {
  submitButton_->SetClickable(IsEmailAddress(Trim(input_->Text())));
}

void EmailAccessDialog::ConfirmClicked() {
  const std::string address(Trim(input_->Text()));
  // The button's state dates from the last late frame, so the text is tested again.
  if (!IsEmailAddress(address)) return;
  Preferences& preferences = Client::Instance().machine.preferences;
  // Set before the callback runs, so EnteredBefore already answers true inside it.
  preferences.SetInt(kEmailPrefKey, 1);
  preferences.Save();
  vorn::TrackEvent(Online().Context(), "email.update", {{"email1", address}});
  Object().Destroy();
  if (successCallback_) successCallback_();
}

REGISTER_COMPONENT(EmailAccessDialog);

}  // namespace vorn
