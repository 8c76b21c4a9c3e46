/*
 * Edits the user's alliance by comparing two charters: the one the form held on the first frame
 * and the one it holds on submitting. Texts and type that differ are written into the local
 * alliance and then sent with one command. The flag goes by a command of its own and is stored
 * locally if that command could be enqueued.
 */
#include "screens/together/alliance/alliance_profile_settings_dialog.h"

#include "engine/templates/settings.h"
#include "model/alliance/alliance.h"
#include "model/profile/user_profile.h"
#include "net/commands/alliance/founding_commands.h"
#include "records/config/ui.h"
#include "screens/together/alliance/alliance_settings_component.h"
#include "session/session.h"

namespace vorn {
namespace {

void UpdateAllianceInfo(AllianceInfo& info, const AllianceCharter& shown,
                        const AllianceCharter& saved) {
  if (saved.motd == shown.motd && saved.motto == shown.motto && saved.type == shown.type) return;
  if (saved.motd != shown.motd) {
    info.motd = saved.motd;
    info.motdDate = Online().Context().Now();
  }
  if (saved.motto != shown.motto) info.motto = saved.motto;
  if (saved.type != shown.type) info.type = saved.type;
  // The call passes no values, so the changed fields are written into info before it.
  UpdateAllianceSettingsCommand::CreateAndEnqueue(Online());
}

void UpdateFlag(AllianceInfo& info, const config::AllianceFlag& shown,
                const config::AllianceFlag& saved) {
  const bool isSame = saved.emblem_id == shown.emblem_id &&
                      saved.foreground_id == shown.foreground_id &&
                      saved.background_id == shown.background_id;
  // An alliance without a flag was shown one drawn by chance in the form, so shown and saved can
  // match although nothing is stored. Such a flag is sent even if the user left it untouched.
  if (info.flag && isSame) return;
  if (SetAllianceFlagCommand::CreateAndEnqueue(Online(), saved)) info.SetFlag(saved);
}

}  // namespace

AllianceProfileSettingsDialog* AllianceProfileSettingsDialog::Show() {
  return RootUI::LoadShowDialog<AllianceProfileSettingsDialog>(
      &config::UIConfig::allianceSettingsDialog);
}

void AllianceProfileSettingsDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("form", form_);
  settings.Action("Submit", this, &AllianceProfileSettingsDialog::Submit);
}

void AllianceProfileSettingsDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  // The form fills its charter when it is created, so this copy is what the user sees at first, a
  // drawn flag included.
  shown_ = form_->Charter();
}

void AllianceProfileSettingsDialog::Submit() {
  if (Alliance* alliance = User().GetAlliance()) {
    UpdateAllianceInfo(alliance->info, shown_, form_->Charter());
    UpdateFlag(alliance->info, shown_.flag, form_->Charter().flag);
  }
  Close();
}

REGISTER_COMPONENT(AllianceProfileSettingsDialog);

}  // namespace vorn
