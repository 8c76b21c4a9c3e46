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

void UpdateAllianceInfo(AllianceInfo& info, const AllianceCharter& charter) {
  if (info.motd == charter.motd && info.motto == charter.motto && info.type == charter.type) return;
  info.motd = charter.motd;
  info.motdDate = Online().Context().Now();
  info.motto = charter.motto;
  info.type = charter.type;
  UpdateAllianceSettingsCommand::CreateAndEnqueue(Online());
}

void UpdateFlag(AllianceInfo& info, const config::AllianceFlag& flag) {
  const auto isSame = [&flag](const config::AllianceFlag& other) {
    return other.emblem_id == flag.emblem_id && other.foreground_id == flag.foreground_id &&
           other.background_id == flag.background_id;
  };
  if (info.flag && isSame(*info.flag)) return;
  if (SetAllianceFlagCommand::CreateAndEnqueue(Online(), flag)) info.SetFlag(flag);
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

void AllianceProfileSettingsDialog::Submit() {
  if (Alliance* alliance = User().GetAlliance()) {
    UpdateAllianceInfo(alliance->info, form_->Charter());
    UpdateFlag(alliance->info, form_->Charter().flag);
  }
  Close();
}

REGISTER_COMPONENT(AllianceProfileSettingsDialog);

}  // namespace vorn
