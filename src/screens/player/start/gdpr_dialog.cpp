/*
 * Shows the request for consent and wires its buttons. Show loads the dialog, and SetUp fills in
 * the message, the accept button with the caller's callback, and the two links, with built-in
 * English for what BakedText lacks. The escape key asks about quitting, so the callback hears of
 * acceptance only.
 */
#include "screens/player/start/gdpr_dialog.h"

#include "config/game_data.h"
#include "config/language/baked_text.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "records/config/ui.h"
#include "screens/player/start/start_dialogs.h"
#include "ui/buttons/button_symbol.h"
#include "ui/links/legal_pages.h"

namespace vorn {

GDPRDialog* GDPRDialog::Show(const BakedText& texts, std::function<void()> onAccepted) {
  auto* dialog = RootUI::LoadShowDialog<GDPRDialog>(&config::UIConfig::gdprDialog);
  // If the dialog doesn't load, the callback is dropped and never runs.
  if (dialog) dialog->SetUp(texts, std::move(onAccepted));
  return dialog;
}

void GDPRDialog::SetUp(const BakedText& texts, std::function<void()> onAccepted) {
  const std::string body = texts.GetBakedText(
      "gdpr-message",
      "You must agree to us collecting your data to run the game. Tap OK to accept our Terms of "
      "Service and Privacy Policy. You must be 13 or over to play.");
  Logger::InfoCh(LogChannels::UI, "Show GDPRDialog:", body);
  Fill({.body = body, .buttons = {{texts.GetBakedText("gdpr-ok", "OK"), std::move(onAccepted)}}});

  const auto link = [this](ButtonSymbol* button, std::string text, auto open, std::string url) {
    if (!button) return;
    button->SetText(std::move(text));
    // The address is copied into the handler, because a click comes long after SetUp has returned.
    button->ResetOnClick(*this, [open, url] { open(url); });
  };
  link(termsButton_, texts.GetBakedText("terms-of-use", "Terms of Use"), TermsOfUse::Open,
       texts.GetBakedText("url-terms-of-use", TermsOfUse::kBuiltInUrl));
  link(privacyButton_, texts.GetBakedText("privacy-policy", "Privacy Policy"), PrivacyPolicy::Open,
       texts.GetBakedText("url-privacy-policy", PrivacyPolicy::kBuiltInUrl));
}

void GDPRDialog::CloseFromEscKey() {
  AskWhetherToQuit();
}

void GDPRDialog::Declare(Settings& settings) {
  BasicDialog::Declare(settings);
  // Either button may be missing from the template; the link helper then skips it.
  settings.Add("termsButton", termsButton_);
  settings.Add("privacyButton", privacyButton_);
}

REGISTER_COMPONENT(GDPRDialog);

}  // namespace vorn
