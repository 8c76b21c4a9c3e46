/*
 * Shows the profile of any alliance, the player's own or another, with its members and its recent
 * wars, and offers to join, leave or report it. The Show methods obtain the alliance from the
 * registry, and ShowKnown sets it on the dialog before the first frame fills in the contents.
 * Changes of membership and freshly loaded members redraw the parts that depend on them. The war
 * history is requested separately, each time its tab is opened.
 */
#include "screens/together/alliance/alliance_profile_dialog.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "config/access/config.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance_registry.h"
#include "model/profile/player_faction.h"
#include "net/client/refusal.h"
#include "net/commands/contests/war_commands.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/alliance/alliance_type_symbol.h"
#include "screens/together/alliance/join_alliance.h"
#include "screens/together/alliance/leave_alliance.h"
#include "screens/together/alliance/report_dialog.h"
#include "screens/together/rankings/member_leaderboard_loader.h"
#include "screens/together/wars/alliance_raid_score_summary.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/tables/qv_pooled_ui_table.h"
#include "ui/visibility/boolean_switcher.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

namespace {

constexpr int32_t kWars = 1;  // the tab

}  // namespace

// ---- Opening ----

AllianceProfileDialog* AllianceProfileDialog::Show(const Alliance* alliance) {
  // Null stands for the player's own alliance. The result is null if he has none, or if the
  // registry doesn't know the one that was passed.
  if (!alliance) alliance = User().GetAlliance();
  Alliance* known = alliance ? Online().Context().Alliances().Get(alliance->Id()) : nullptr;
  return known ? ShowKnown(*known) : nullptr;
}

AllianceProfileDialog* AllianceProfileDialog::Show(const model::AllianceTO& alliance) {
  // Data straight from the server is put into the registry first, so that the dialog works on the
  // registry's object here, too.
  return ShowKnown(Online().Context().Alliances().PopulateFromTO(alliance));
}

AllianceProfileDialog* AllianceProfileDialog::ShowKnown(Alliance& alliance) {
  auto* dialog =
      RootUI::LoadShowDialog<AllianceProfileDialog>(&config::UIConfig::allianceProfileDialog);
  // Set once the dialog has been loaded, so Declare must not use alliance_; OnFirstFrame is where
  // it is first needed.
  if (dialog) dialog->alliance_ = &alliance;
  return dialog;
}

void AllianceProfileDialog::Declare(Settings& settings) {
  MemberListDialog::Declare(settings);
  settings.Require("flag", flag_);
  settings.Require("picture", picture_);
  settings.Require("mottoLabel", mottoLabel_);
  settings.Require("openClose", openClose_);
  settings.Require("memberCountLabel", memberCountLabel_);
  settings.Require("allianceHonor", allianceHonor_);
  // Parts declared with Add may be missing from a layout. They are reached just through
  // PopulateUtil and SetActiveIfExists, while the required ones are used directly.
  settings.Add("eliteWars", eliteWars_);
  settings.Add("warsWonLabel", warsWonLabel_);
  settings.Add("eliteWarsWonLabel", eliteWarsWonLabel_);
  settings.Add("leagueSprite", leagueSprite_);
  settings.Require("ownAllianceSwitch", ownAllianceSwitch_);
  settings.Require("joinButton", joinButton_);
  settings.Add("reportButton", reportButton_);
  settings.Require("tabs", tabs_);
  settings.Require("warHistoryTable", warHistoryTable_);
  settings.Require("loadingWars", loadingWars_);
  settings.Require("offlineWars", offlineWars_);
  settings.Action("ShowTab", this, &AllianceProfileDialog::ShowTab);
  settings.Action("JoinClicked", this, &AllianceProfileDialog::JoinClicked);
  settings.Action("LeaveClicked", this, &AllianceProfileDialog::LeaveClicked);
  settings.Action("ReportClicked", this, &AllianceProfileDialog::ReportClicked);
}

void AllianceProfileDialog::OnFirstFrame() {
  MemberListDialog::OnFirstFrame();
  Frame()->SetTitle(alliance_->Name());
  tabs_->SetActive(Config::IsFeatureEnabled(ClientFeatureType::warHistory));
  ShowInfo();
  // A first value from the alliance's summary; the total over its members replaces it once they
  // have loaded.
  allianceHonor_->Set(config::ResourceType::Honour, alliance_->info.honor);
  // Joining or leaving turns the profile into that of one's own alliance or of a foreign one,
  // which affects the buttons as well as the list.
  Listen(User().allianceMembershipChanged, [this] {
    ShowInfo();
    ShowMembersOf(*alliance_);
  });
  Listen(Members().loaded, [this] {
    ShowMemberCount();
    allianceHonor_->Set(config::ResourceType::Honour,
                        static_cast<int32_t>(alliance_->Members().GetTotalHonor()));
  });
  // Comes after the listeners, so that a load it sets off can't finish unheard.
  ShowMembersOf(*alliance_);
}

bool AllianceProfileDialog::IsOwn() const {
  // Compares the objects and not their ids, so alliance_ must be the shared object from the
  // registry and never a copy.
  return User().GetAlliance() == alliance_;
}

// ---- What it shows ----

void AllianceProfileDialog::ShowInfo() {
  const AllianceInfo& info = alliance_->info;
  // Without a faction the picture stays as the layout has it.
  if (const config::FactionConfig* faction = info.GetFactionConfig(Data())) {
    SetUpFactionVisuals(*picture_, faction);
  }
  flag_->Setup(*alliance_);
  mottoLabel_->SetText(
      info.motto.empty() ? Lang::Tran("alliance-no-description", "There is no alliance description")
                         : info.motto);
  openClose_->Set(info.type, info.GetOpenCloseString());
  const config::LeagueLevelConfig* league = info.GetLeagueLevelConfig(Data());
  // An alliance without a league, or a league without an icon, passes an empty id.
  PopulateUtil::Activate(leagueSprite_, league && league->icon() ? league->icon()->id : "");
  PopulateUtil::Populate(warsWonLabel_, info.warsWon);
  SetActiveIfExists(eliteWars_,
                    Online().Context().IsFeatureEnabled(ClientFeatureType::DualWarWonLeaderboard));
  PopulateUtil::Populate(eliteWarsWonLabel_, info.eliteWarsWon);
  ShowMemberCount();

  ownAllianceSwitch_->SetSwitch(IsOwn());
  // Every type but ByRequest gets the wording for joining directly.
  joinButton_->SetKey(info.type == AllianceType::ByRequest ? "alliance-ask" : "alliance-join");
  joinButton_->SetClickable(AreAlliancesUnlocked(Online().Context()));
  SetActiveIfExists(reportButton_, ReportDialog::Supported());
}

void AllianceProfileDialog::ShowMemberCount() {
  // A count below 1 means that the number isn't known, since an alliance on show has members; the
  // label is left empty rather than reading 0.
  const int32_t count = alliance_->GetMemberCount();
  memberCountLabel_->SetText(
      count < 1 ? ""
                : Lang::Tran("alliance-members-count-total",
                             {{"count", std::to_string(count)},
                              {"total", std::to_string(alliance_->Members().GetMaxMemberCount())}},
                             "Alliance Members: [count]/[total]"));
}

void AllianceProfileDialog::ShowTab(int32_t index) {
  // The other tabs need nothing fetched when they are opened.
  if (index == kWars) ShowWarHistory();
}

// Anew each time, for a war may have ended meanwhile.
void AllianceProfileDialog::ShowWarHistory() {
  // Both flags off leaves the table alone on view. The callbacks below copy this helper, as they
  // run after the method has returned.
  const auto show = [this](bool isLoading, bool isOffline) {
    loadingWars_->SetActive(isLoading);
    offlineWars_->SetActive(isOffline);
  };
  // The old rows go first, so that they don't stand beside the loading sign or the offline
  // message.
  warHistoryTable_->RemoveAll();
  show(true, false);
  const VornServiceResult result = GetRecentAllianceWarsCommand::Request(Online(), *alliance_);
  onWars_ = result.Then(
      [this, show](const VornServiceResp& resp) {
        // A refusal by the server looks the same to the player as no answer at all, which the
        // second callback handles.
        const bool hasFailed = WasRefused(resp);
        show(false, hasFailed);
        if (hasFailed) return;
        // Sorts a copy and leaves the order in the model alone. The war that ends last comes
        // first: end times of 10, 30 and 20 become 30, 20, 10, and equal ones keep their order.
        std::vector<model::ContestTO> wars = alliance_->warHistory.recentWarContests;
        std::ranges::stable_sort(wars, std::greater(), &model::ContestTO::expectedEndTime);
        warHistoryTable_->Populate(
            std::move(wars), [this](AllianceRaidScoreSummary& cell, const model::ContestTO& war) {
              cell.Populate(*alliance_, war);
            });
      },
      [show] { show(false, true); });
}

// ---- In and out ----

void AllianceProfileDialog::JoinClicked() {
  AskToJoinAlliance(*alliance_);
}

void AllianceProfileDialog::LeaveClicked() {
  // Takes no alliance, unlike joining, because the only one a player can leave is his own.
  AskToLeaveAlliance();
}

void AllianceProfileDialog::ReportClicked() {
  ReportDialog::Show(ReportDialog::ReportType::Alliance, alliance_->Id());
}

REGISTER_COMPONENT(AllianceProfileDialog);

}  // namespace vorn
