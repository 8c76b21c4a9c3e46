// When the identities of a login lead to several accounts, the player picks the one to go on with
// and confirms it. There is no other way out.
#pragma once

#include <functional>

#include "records/net/user.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class QVUIGrid;

class ProfileConflictDialog : public BaseDialog {
 public:
  static bool ShouldShowConflicts();  // there are several, and the loaded player is one of them
  static void Show();

  void CloseFromEscKey() override {}
  void Declare(Settings& settings) override;

 private:
  void SetupConflicts();

  Handle<QVUIGrid> conflictsGrid_;
};

// Closing it leaves the choice open.
class ProfileConflictConfirmDialog : public BaseDialog {
 public:
  // `onConfirm` comes after the new login, and outlives its caller.
  static void Show(const userservice::LoginConflict& conflict, std::function<void()> onConfirm);

  void Declare(Settings& settings) override;

 private:
  void Confirm();
  static FrameRoutine ResolveLoginConflict(Handle<ProfileConflictConfirmDialog> dialog,
                                           userservice::LoginConflict chosen,
                                           std::function<void()> onConfirm);

  Handle<QVUIGrid> conflictsGrid_;
  userservice::LoginConflict conflict_;
  std::function<void()> onConfirm_;
};

}  // namespace vorn
