/*
 * Shows the message boxes around start-up and leaving: errors, upgrades, an unsupported device, a
 * lost identity, quitting and permissions. What follows a message hangs either on a button's
 * callback or on the dialog's closed event, which fires whichever way it goes. KeepOpen holds the
 * messages that the player must not get past. A dialog may fail to appear, so the returned pointer
 * is tested before it is used.
 */
#include "screens/player/start/start_dialogs.h"

#include <fmt/format.h>

#include <string_view>
#include <utility>

#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "net/client/error_incidents.h"
#include "platform/analytics/analytics.h"
#include "platform/application.h"
#include "screens/player/account/recovery_code_dialog.h"
#include "session/client.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

// The address is moved into the returned function, which may therefore run long after the caller's
// string is gone.
std::function<void()> Opening(std::string url) {
  return [url = std::move(url)] { Client::Instance().urlOpener.Open(url); };
}

void AskWhetherToBeginAnew() {
  const auto beginAnew = [] {
    // Cleared before the restart, so that the next start no longer finds the old login data.
    Client::Instance().process.authSettings.Clear();
    Service<Application>().restart();
  };
  BasicDialog::Show(Lang::Tran("login-begin-anew-confirm",
                               "This device then forgets the island that it had. Only a recovery "
                               "code leads back there."),
                    {{Lang::Tran("cancel", "Cancel"), {}},
                     {Lang::Tran("login-begin-anew", "Begin anew"), beginAnew}});
}

void ShowWaysIn(const std::string& whyRefused) {
  BasicDialog* dialog = BasicDialog::Show(
      whyRefused,
      {{Lang::Tran("login-try-again", "Try again"), Service<Application>().restart},
       {Lang::Tran("login-enter-code", "Enter a code"), [] { RecoveryCodeDialog::Show(); }},
       {Lang::Tran("login-begin-anew", "Begin anew"), AskWhetherToBeginAnew}});
  // Two of the buttons open another dialog. This one stays behind it, so a player who cancels
  // there still has the other ways in.
  if (dialog) dialog->KeepOpen();
}

}  // namespace

void ShowIncidentDialog(const ErrorIncident& incident) {
  const std::string text = incident.DialogText();
  Logger::InfoCh(LogChannels::UI,
                 fmt::format("Show error incident dialog: {}\n{}", text, incident.debugMessage));
  // Comes first, so a refused login gets its own choices even if the incident also carries an
  // upgrade address.
  if (incident.loginRefused) return ShowWaysIn(text);
  // Without an upgrade address the button has no action of its own; its click only closes the
  // dialog.
  const auto onClick = incident.upgradeUrl ? Opening(*incident.upgradeUrl) : nullptr;
  BasicDialog* dialog = BasicDialog::Show(text, {{incident.ButtonText(), onClick}});
  if (!dialog) return;
  // With an upgrade address the dialog stays, so a player who comes back from the link can't go on
  // with this version but can open the link again.
  if (incident.upgradeUrl) {
    Service<Analytics>().TrackEvent("force.upgrade");
    dialog->KeepOpen();
  } else {
    // Hooked to the closing and not to the button, so that every way of closing it restarts.
    dialog->closed.Add(*dialog, Service<Application>().restart);
  }
}

void ShowUpgradeOffer(const std::string& upgradeUrl) {
  BasicDialog::Show(
      {.body = Lang::Tran("gateway-upgrade-available", "A new version is available. Upgrade now?"),
       .title = Lang::Tran("gateway-upgrade-available-title", "Update!!"),
       .headline = Lang::Tran("gateway-upgrade-available-headline", "A NEW UPDATE IS AVAILABLE!"),
       .type = BasicDialog::DialogType::TwoButtons,
       .buttons = {{Lang::Tran("button-upgradenow", "Upgrade"), Opening(upgradeUrl)},
                   {Lang::Tran("button-upgradelater", "Later")}}});
}

void ShowUnsupportedDeviceDialog() {
  BasicDialog* dialog =
      BasicDialog::Show(Lang::Tran("unsupported-device-prompt",
                                   "Sorry - Zarnites Ostvale does not support your device model."),
                        {{Lang::Tran("quit-confirm", "Yes")}});
  if (dialog) dialog->closed.Add(*dialog, Service<Application>().quit);
}

void TellOfLostIdentity() {
  DeviceSettings& settings = Client::Instance().settings;
  if (!settings.hasLostIdentity.Get()) return;
  // Cleared and saved before the message appears, so it isn't shown again even if the application
  // ends while it is open.
  settings.hasLostIdentity.Set(false);
  settings.Save();
  BasicDialog::Show(
      Lang::Tran("identity-lost",
                 "The file that tells this device which account is yours was damaged. A recovery "
                 "code leads back there. Enter it now, or later in the settings."),
      {{Lang::Tran("login-enter-code", "Enter a code"), [] { RecoveryCodeDialog::Show(); }},
       {Lang::Tran("button-upgradelater", "Later"), {}}});
}

void AskWhetherToQuit() {
  BasicDialog::Show(
      {.body = Lang::Tran("quit-prompt", "Do you really want to quit now?"),
       .type = BasicDialog::DialogType::Even,
       .buttons = {{Lang::Tran("quit-confirm", "Yes"), [] { Service<Application>().quit(); }},
                   {Lang::Tran("quit-cancel", "No, don't quit!"), {}}}});
}

// A mail's address goes on with what it is to say.
void ShowUnopenedAddress(const std::string& url) {
  // Cuts a mail address down to what stands between the scheme and the question mark. In
  // "mailto:abc?subject=Hi" the scheme takes 7 characters and the mark is at 10, so 3 are kept:
  // "abc". Without a mark, find returns npos, and the huge count that is left takes the whole
  // rest.
  constexpr std::string_view kMail = "mailto:";
  const std::string address =
      url.starts_with(kMail) ? url.substr(kMail.size(), url.find('?') - kMail.size()) : url;
  BasicDialog::Show(Lang::Tran("address-not-opened", {{"address", address}},
                               "This device can't open it. You'll find it at: [address]"));
}

FrameRoutine ExplainPermissions() {
  // The dialog is shown by the call itself, and the returned routine only waits. It holds a
  // handle, so the wait also ends if the dialog never loaded or has been destroyed.
  const Handle<BasicDialog> dialog = BasicDialog::Show(
      {.body = Lang::Tran("required-permissions-fail-body",
                          "We require access to your phone's storage to download and install the "
                          "content needed to play. Please select ALLOW to continue. Selecting DENY "
                          "will close the game."),
       .title = Lang::Tran("required-permissions-fail-title", "Zarnites: Ostvale"),
       .headline = " ",
       .type = BasicDialog::DialogType::OneButton,
       .buttons = {{Lang::Tran("continue-caps", "CONTINUE")}}});
  return Until([dialog] { return !dialog || dialog->IsClosed(); });
}

}  // namespace vorn
