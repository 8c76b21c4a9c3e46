#include "screens/home/hub_dialog.h"

#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "config/operations/config_values.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "model/contests/elite_mode_stages.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/user_contests.h"
#include "model/progress/user_quests.h"
#include "model/rewards/user_inventory.h"
#include "records/config/ui.h"
#include "screens/army/collections/collections_overview_dialog.h"
#include "screens/army/troops/selector/troop_selector_dialog.h"
#include "screens/battle/log/battle_log_dialog.h"
#include "screens/home/quests/dispatch_mission_dialog.h"
#include "screens/player/avatars/avatar_dialog.h"
#include "screens/player/settings/settings_dialog.h"
#include "screens/player/support/contact_us_dialog.h"
#include "screens/shop/inventory/inventory_dialog.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/rankings/leaderboard_dashboard.h"
#include "session/session.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/tile_world.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {

HubDialog* HubDialog::Show() {
  return RootUI::LoadShowDialog<HubDialog>(&config::UIConfig::hubDialog);
}

void HubDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Add("eliteModeButton", eliteModeButton_);
  settings.Add("personalTournamentButton", personalTournamentButton_);
  settings.Add("avatarButton", avatarButton_);
  settings.Add("inventoryRooster", inventoryRooster_);
  settings.Add("logRooster", logRooster_);
  settings.Add("questRooster", questRooster_);
  settings.Action("OpenSettings", this, &HubDialog::OpenSettings);
  settings.Action("OpenInventory", this, &HubDialog::OpenInventory);
  settings.Action("OpenBattleHistory", this, &HubDialog::OpenBattleHistory);
  settings.Action("OpenQuests", this, &HubDialog::OpenQuests);
  settings.Action("OpenSpaceship", this, &HubDialog::OpenSpaceship);
  settings.Action("OpenCollections", this, &HubDialog::OpenCollections);
  settings.Action("OpenPersonalTournament", this, &HubDialog::OpenPersonalTournament);
  settings.Action("OpenElite", this, &HubDialog::OpenElite);
  settings.Action("OpenRankings", this, &HubDialog::OpenRankings);
  settings.Action("OpenAvatars", this, &HubDialog::OpenAvatars);
  settings.Action("ContactUsClicked", this, &HubDialog::ContactUsClicked);
  settings.Action("EditModeClicked", this, &HubDialog::EditModeClicked);
}

void HubDialog::OnCreated() {
  BaseDialog::OnCreated();
  if (!Session::HasProfile()) return;
  UserContests& contests = User().Contests();
  const bool hasElite = Resolve(Data().Features().eliteMode, false);
  SceneObjectUtils::SetActiveIfExists(eliteModeButton_,
                                      hasElite && IsContestOffered(contests.EliteMode()));
  SceneObjectUtils::SetActiveIfExists(personalTournamentButton_,
                                      IsContestOffered(contests.PersonalTournament()));
  SceneObjectUtils::SetActiveIfExists(avatarButton_, AvatarDialog::IsAvailable());
}

// Unlike other dialogs, it leaves selected what is selected at home.
void HubDialog::OnEnabled() {
  if (!Session::HasProfile()) return;
  if (inventoryRooster_) inventoryRooster_->Refresh(User().Inventory().GetRoosterCount());
  if (logRooster_) logRooster_->Refresh(BattleLogDialog::CountNewDefences());
  if (questRooster_) questRooster_->Refresh(User().Quests().GetNumberOfClaimableQuests());
}

void HubDialog::OpenSettings() {
  SettingsDialog::Show();
}

void HubDialog::OpenInventory() {
  InventoryDialog::Show();
}

void HubDialog::OpenBattleHistory() {
  BattleLogDialog::Show(/*startWithDefence=*/false);
}

void HubDialog::OpenQuests() {
  DispatchMissionDialog::Show();
}

void HubDialog::OpenSpaceship() {
  TroopSelectorDialog::ShowTeamScreen();
}

void HubDialog::OpenCollections() {
  CollectionsOverviewDialog::Show();
}

void HubDialog::OpenPersonalTournament() {
  ShowMainDialog(User().Contests().PersonalTournament());
}

void HubDialog::OpenElite() {
  ShowMainDialog(User().Contests().EliteMode());
}

void HubDialog::OpenRankings() {
  LeaderboardDashboard::Show();
}

void HubDialog::OpenAvatars() {
  AvatarDialog::Show();
}

void HubDialog::ContactUsClicked() {
  ContactUsDialog::Show();
}

void HubDialog::EditModeClicked() {
  WorldEditor* editor = PrimaryWorld() ? PrimaryWorld()->FindComponent<WorldEditor>() : nullptr;
  if (!editor) return;
  RootUI::Instance().CloseAllDialogs();
  editor->StartEditMode();
}

REGISTER_COMPONENT(HubDialog);

}  // namespace vorn
