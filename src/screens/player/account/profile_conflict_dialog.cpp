/*
 * Lists the conflicting identities of a login as cards, and logs in again by the one that the
 * player picks and confirms. A card opens the confirmation with a closure that closes the list.
 * The confirmation hands that closure to a routine of the session, which stores the chosen kind of
 * login, authenticates behind a curtain and then closes both dialogs.
 */
#include "screens/player/account/profile_conflict_dialog.h"

#include <algorithm>

#include "config/game_data.h"
#include "config/settings/device_settings.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "net/client/vorn_network.h"
#include "platform/application.h"
#include "records/config/ui.h"
#include "screens/player/account/profile_conflict_profile.h"
#include "session/session.h"
#include "ui/curtain/transition.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

using userservice::LoginConflict;

// ---- The choice ----

bool ProfileConflictDialog::ShouldShowConflicts() {
  // Once he has chosen, each further login of the session may still name them.
  if (Online().Settings().AuthLoginBy() != userservice::LoginBy::UNKNOWN) return false;
  const std::vector<LoginConflict>& conflicts = Online().profileConflicts;
  // With fewer than two entries there is nothing to choose between, and a list that lacks the
  // loaded player's clide doesn't count.
  return conflicts.size() >= 2 &&
         std::ranges::count(conflicts, User().clide, &LoginConflict::clide) > 0;
}

void ProfileConflictDialog::Show() {
  auto* dialog =
      RootUI::LoadShowDialog<ProfileConflictDialog>(&config::UIConfig::profileConflictDialog);
  if (dialog) dialog->SetupConflicts();
}

void ProfileConflictDialog::SetupConflicts() {
  // It is called after a network wait, so it holds a handle, which can be tested, and not a bare
  // pointer.
  const auto close = [self = Handle(this)] {
    if (self) self->Close();
  };
  for (const LoginConflict& conflict : Online().profileConflicts) {
    conflictsGrid_->Add<ProfileConflictProfile>().Setup(
        conflict, [conflict, close] { ProfileConflictConfirmDialog::Show(conflict, close); });
  }
}

void ProfileConflictDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("conflictsGrid", conflictsGrid_);
}

REGISTER_COMPONENT(ProfileConflictDialog);

// ---- Its confirmation ----

void ProfileConflictConfirmDialog::Show(const LoginConflict& conflict,
                                        std::function<void()> onConfirm) {
  auto* dialog = RootUI::LoadShowDialog<ProfileConflictConfirmDialog>(
      &config::UIConfig::profileConflictConfirmDialog);
  if (!dialog) return;
  dialog->conflict_ = conflict;
  dialog->onConfirm_ = std::move(onConfirm);
  dialog->conflictsGrid_->Add<ProfileConflictProfile>().Setup(conflict,
                                                              [dialog] { dialog->Confirm(); });
}

void ProfileConflictConfirmDialog::Confirm() {
  // The routine belongs to the session and takes copies of the conflict and the callback, so it
  // can go on after this dialog has closed.
  Session::Instance().Start(ResolveLoginConflict(this, conflict_, onConfirm_));
}

// A login that fails is the network's to report.
FrameRoutine ProfileConflictConfirmDialog::ResolveLoginConflict(
    Handle<ProfileConflictConfirmDialog> dialog, LoginConflict chosen,
    std::function<void()> onConfirm) {
  // Must come before Auth, so that the new login goes by the chosen kind. Once it is set to
  // anything but UNKNOWN, ShouldShowConflicts answers false.
  Online().Settings().SetAuthLoginBy(chosen.type);
  Transition::Lock curtain = Transition::Show(TransitionType::QuickLoad);
  Logger::InfoCh(LogChannels::Comms,
                 "ProfileConflictConfirmDialog::ResolveLoginConflict - Going to auth");
  VornNetwork& network = Online().Network();
  network.Auth();
  while (network.Status() == VornNetworkStatus::Authenticating) co_await NextFrame();
  // The loop above ends on any status but Authenticating, so the curtain is let go after a failed
  // login too.
  curtain.Release();

  // The same account goes on without a restart; only another clide asks for one.
  if (chosen.clide != User().clide) Service<Application>().restart();
  if (dialog) dialog->Close();
  onConfirm();
}

void ProfileConflictConfirmDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("conflictsGrid", conflictsGrid_);
}

REGISTER_COMPONENT(ProfileConflictConfirmDialog);

}  // namespace vorn
