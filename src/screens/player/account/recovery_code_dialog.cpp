/*
 * Hands the typed code to a routine of the session that swaps the device's login for the recovered
 * one. The routine puts up a curtain, drains the queue, waits for a connection, sends the code and
 * keeps a progress bar moving. TakeRecoveredIdentity judges the answer: a good one replaces the
 * stored identity and restarts the application, a bad one shows a note in the dialog.
 */
#include "screens/player/account/recovery_code_dialog.h"

#include <cmath>

#include "config/game_data.h"
#include "config/settings/device_settings.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/split.h"
#include "net/client/vorn_network.h"
#include "platform/application.h"
#include "records/config/ui.h"
#include "session/session.h"
#include "ui/curtain/transition.h"
#include "ui/labels/fading_note.h"

namespace vorn {
namespace {

constexpr int32_t kLongestRecoveryCode = 24;
constexpr float kLeastRecoverySeconds = 3;  // and the time in which the bar fills once

void TakeRecoveredIdentity(const userservice::BaseResp* reply, FadingNote* errorText) {
  // An empty token would cost the player the account that he has.
  if (!reply || !reply->respRecoverLogin || reply->respRecoverLogin->pelno.empty()) {
    // The dialog may have closed during the request, and its note with it.
    if (!errorText) return;
    return errorText->Show(reply ? Lang::Tran("error-recover-account", "Account not found")
                                 : Lang::Tran("promocode-network-error"));
  }
  // A kind of login chosen in an earlier conflict belongs to the old account. UNKNOWN also lets
  // ShouldShowConflicts ask again.
  Online().Settings().SetAuthLoginBy(userservice::LoginBy::UNKNOWN);
  AuthSettings& identity = Online().Process().authSettings;
  identity.SetUsername({});
  identity.Update(reply->respRecoverLogin->pelno, /*clide=*/{});  // in one write: a code works once
  Service<Application>().restart();
}

FrameRoutine RecoverLoginRoutine(std::string code, Handle<FadingNote> errorText) {
  const Transition::Lock curtain = Transition::Show(TransitionType::Default);
  co_await Online().DrainQueue();  // what is queued belongs to the account that he leaves

  const UserServiceListener onReply = [errorText](const userservice::BaseResp* reply) {
    TakeRecoveredIdentity(reply, errorText);
  };
  // Who couldn't log in has no connection yet.
  Online().Network().GoOnline();
  while (!Online().Network().IsOnline() && !Online().Mocked()) co_await NextFrame();

  // Started beside this routine and not awaited, so that the loop below can move the bar
  // meanwhile.
  const RoutineHandle request =
      Session::Instance().Start(Online().Network().SendToUserService(RecoverLogin(code), onReply));

  Transition::SetText(Lang::Tran("loading-recover-account", "Recovering Account..."));
  // Goes on until the request is done and 3 seconds have passed. The bar starts over each time it
  // is full: at 4.5 seconds fmod leaves 1.5, which is half of it.
  for (float waited = 0; request.IsRunning() || waited < kLeastRecoverySeconds;) {
    Transition::SetProgress(std::fmod(waited, kLeastRecoverySeconds) / kLeastRecoverySeconds);
    co_await NextFrame();
    waited += SceneClock().DeltaTime();
  }
  // Progress and text are set by static calls and not through the lock, so they are put back by
  // hand.
  Transition::SetProgress(-1);
  Transition::SetText({});
}

}  // namespace

RecoveryCodeDialog* RecoveryCodeDialog::Show() {
  return RootUI::LoadShowDialog<RecoveryCodeDialog>(&config::UIConfig::recoveryCodeDialog);
}

void RecoveryCodeDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("input", input_);
  settings.Require("errorText", errorText_);
  settings.Action("ConfirmClicked", this, &RecoveryCodeDialog::ConfirmClicked);
}

void RecoveryCodeDialog::OnCreated() {
  input_->SetLimit(kLongestRecoveryCode);
}

void RecoveryCodeDialog::ConfirmClicked() {
  // Outer white space and case don't matter: " ab12 " is sent as "AB12".
  const std::string code = ToUpper(Trim(input_->Text()));
  if (code.empty()) return errorText_->Show(Lang::Tran("invalid-code", "That code is not valid"));
  Session::Instance().Start(RecoverLoginRoutine(code, errorText_));
}

REGISTER_COMPONENT(RecoveryCodeDialog);

}  // namespace vorn
