/*
 * Runs the main dialog of an event and decides, for callers elsewhere, between it and the upcoming
 * dialog. Show copies the event, and SetPointsEvent spreads it over the title, countdown, raid
 * controls, panels and tabs. OnFrame then watches the event: it closes the dialog when the full
 * view no longer applies, and sets everything up once more when the results can be shown. Changes
 * in resources and raid bases refresh only their own buttons. The clicks lead on to zones, raids
 * and the invitation.
 */
#include "screens/together/events/points_events_dialog.h"

#include <algorithm>

#include "config/entities/assets.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_env.h"
#include "records/config/ui.h"
#include "screens/battle/selection/battle_choice.h"
#include "screens/battle/selection/battle_zones_dialog.h"
#include "screens/battle/setup/battle_shuttle_transition.h"
#include "screens/together/events/points_event_panel.h"
#include "screens/together/events/points_event_upcoming_dialog.h"
#include "screens/together/raids/raid_bases_dialog.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/counters/countdown.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/requirements/requirement_dialog.h"
#include "ui/tabs/qv_tabbed_ui.h"

namespace vorn {
namespace {

using config::ResourceType;

const PointsEventConfig& Events() {
  return Online().Context().PointsEvents();
}

}  // namespace

void ShowEventDialog(const liveconfig::PointsEvent* event) {
  if (!event) return;
  // The choice uses the same test as OnFrame, so the full dialog isn't opened only to close itself
  // on its next frame.
  if (Events().ShouldShowFullDialog(event)) {
    PointsEventsDialog::Show(*event);
  } else {
    PointsEventUpcomingDialog::Show(*event, /*shouldOpenNew=*/true);
  }
}

void QueueEventDialog() {
  const auto show = [] {
    // Looked up when the queue comes to it, not when it was queued, so it is the event visible at
    // that moment.
    const liveconfig::PointsEvent* event = Events().GetCurrentVisiblePointsEvent();
    if (!Events().IsEventOver(event)) ShowEventDialog(event);  // its end is told by itself
  };
  Session::Instance().Queues().QueueCanvas(show, "ShowEventDialog");
}

PointsEventsDialog* PointsEventsDialog::Show(const liveconfig::PointsEvent& event) {
  auto* dialog = RootUI::LoadShowDialog<PointsEventsDialog>(&config::UIConfig::pointsEventDialog);
  if (!dialog) return nullptr;
  // A copy, so the dialog doesn't depend on how long the caller's event lives. SetPointsEvent and
  // the listeners read it, hence it comes first.
  dialog->event_ = event;
  dialog->SetPointsEvent();
  dialog->Listen(User().resources.changed, [dialog](const auto&...) { dialog->ShowRaidTokens(); });
  dialog->Listen(User().EventPoints().raidBaseStatsChanged,
                 [dialog] { dialog->ShowWhetherBasesStand(); });
  // Last, when this dialog is complete, since it may open another one.
  dialog->InviteOnce();
  return dialog;
}

void PointsEventsDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("tabs", tabs_);
  settings.Require("battleTab", battleTab_);
  settings.Require("finishedTab", finishedTab_);
  settings.Require("rankRewardsTab", rankRewardsTab_);
  settings.Require("alliancesTab", alliancesTab_);
  settings.Require("membersTab", membersTab_);
  settings.Require("battleContent", battleContent_);
  settings.Require("finishedContent", finishedContent_);
  settings.Require("timeLeft", timeLeft_);
  settings.Require("countdown", countdown_);
  settings.Require("battleZonesPrefab", battleZonesPrefab_);
  settings.Require("raidBasesPrefab", raidBasesPrefab_);
  settings.Require("eventBattleHolder", eventBattleHolder_);
  settings.Require("raidBattleHolder", raidBattleHolder_);
  settings.Require("raidButton", raidButton_);
  settings.Require("raidGetTokenButton", raidGetTokenButton_);
  settings.Action("GetTokenClicked", this, &PointsEventsDialog::GetTokenClicked);
  settings.Action("RaidClicked", this, &PointsEventsDialog::RaidClicked);
  settings.Action("BattleClicked", this, &PointsEventsDialog::BattleClicked);
  settings.Action("GoToInfoScreen", this, &PointsEventsDialog::GoToInfoScreen);
}

// It may end, or the user may leave what lets him take part.
void PointsEventsDialog::OnFrame() {
  BaseDialog::OnFrame();
  // Events are judged for the user, so without a profile nothing is asked, and a dialog that has
  // closed isn't closed again.
  if (!Session::HasProfile() || IsClosed()) return;
  if (!Events().ShouldShowFullDialog(&event_)) return Close();
  // Happens once: SetPointsEvent sets `isFinished_` from the same test, and the condition is false
  // from then on.
  if (!isFinished_ && Events().CanShowLeaderBoardWhenEventFinished(&event_)) SetPointsEvent();
}

void PointsEventsDialog::SetPointsEvent() {
  // Set before the rest, as the time left and the choice of tabs depend on it.
  isFinished_ = Events().CanShowLeaderBoardWhenEventFinished(&event_);
  Frame()->SetTitle(Lang::Tran(event_.eventName));
  timeLeft_->SetActive(!isFinished_);
  const bool isRaid = PointsEventConfig::IsRaid(event_);
  eventBattleHolder_->SetActive(!isRaid);
  raidBattleHolder_->SetActive(isRaid);
  ShowRaidTokens();
  ShowWhetherBasesStand();
  countdown_->SetTargetTime(UnixMsToDateTime(static_cast<int64_t>(event_.eventEndTime)));
  // Includes inactive panels, because those in tabs that aren't open need the event as well.
  for (auto* panel : Object().GetAllInChildren<PointsEventPanel>(Inactive::kInclude)) {
    panel->SetEvent(event_);
  }
  SetUpTabs(!isFinished_);
}

// The first tab is the battle, and its results once there is nothing left to fight for. An event
// with neither ranks nor an alliance has no other, and so needs none.
void PointsEventsDialog::SetUpTabs(bool isRunning) {
  const bool hasRanks = Events().HasLeaderboard(&event_);
  // Members are shown for every alliance event, even one without ranks, so the bar can appear with
  // the members' tab as its only extra.
  const bool hasMembers = event_.eventType == liveconfig::PointsEventType::Alliance;
  battleTab_->SetActive(isRunning);
  finishedTab_->SetActive(!isRunning);
  rankRewardsTab_->SetActive(hasRanks);
  alliancesTab_->SetActive(hasRanks);
  membersTab_->SetActive(hasMembers);
  tabs_->Object().SetActive(hasRanks || hasMembers);
  // Index 0 is the battle and 1 the results. It is set even if the bar is hidden, since the
  // content still has to be chosen.
  tabs_->SetActiveTab(isRunning ? 0 : 1);
}

// Unless he has seen the invitation since the program began, or takes part.
void PointsEventsDialog::InviteOnce() {
  // The first is remembered on the device, the second only while the program runs. The upcoming
  // dialog notes itself as shown, so opening this one again in the same run doesn't invite twice.
  if (PointsEventUpcomingDialog::HasAccepted(event_) ||
      PointsEventUpcomingDialog::WasShown(event_)) {
    return;
  }
  if (User().EventPoints().ShouldShowTakePartDialog()) GoToInfoScreen();
}

void PointsEventsDialog::GoToInfoScreen() {
  // This dialog is already open, so taking part there need only close the invitation.
  PointsEventUpcomingDialog::Show(event_, /*shouldOpenNew=*/false);
}

// The squad first and then the zone, or the other way round.
void PointsEventsDialog::BattleClicked() {
  // Holds its own copies of the template and the event, not `this`, because it may be called on
  // confirming a squad, when this dialog may be gone.
  const auto chooseZone = [zones = battleZonesPrefab_, event = event_] {
    BattleZonesDialog::Show(zones, &event);
  };
  // With the squad already chosen the zones come at once; otherwise they wait for `onConfirm`.
  if (IsSquadChosenLast(User())) return chooseZone();
  BattleShuttleTransition::Show(
      {.isOnLadder = true, .onConfirm = chooseZone, .leadsToTravel = true});
}

void PointsEventsDialog::RaidClicked() {
  RaidBasesDialog::Show(raidBasesPrefab_, event_);
}

// Fallen ones can still be looked at.
void PointsEventsDialog::ShowWhetherBasesStand() {
  const auto& bases = event_.allianceRaidBases;
  // all_of is true for an empty list, so without the first check an event that has no bases would
  // count as having lost them all.
  const bool haveFallen = !bases.empty() && std::ranges::all_of(bases, [](const auto& base) {
    return User().EventPoints().GetAllianceRaidBaseStats(base.id).destroyed;
  });
  raidButton_->SetKey(haveFallen ? "event-raid-done" : "event-raid");
  // Both branches leave a button that can be pressed; only its look differs.
  haveFallen ? raidButton_->EnableUsingDisabledState() : raidButton_->Enable();
}

void PointsEventsDialog::ShowRaidTokens() {
  raidGetTokenButton_->Object().SetActive(Events().DoRaidTokensRegen());
  // Below the cap only: with a cap of 5 it can be clicked at 4 tokens and not at 5. The listener
  // on resources keeps this up to date.
  raidGetTokenButton_->SetClickable(User().resources.Get(ResourceType::AllianceRaidToken) <
                                    Events().GetAllianceRaidTokenCap());
}

// How one comes by another, which he may ask with some left.
void PointsEventsDialog::GetTokenClicked() {
  // Whole minutes, the rest dropped: 1500 and 1559 seconds both give 25.
  const std::string minutes = std::to_string(Events().SecondsToRaidTokenRegen() / 60);
  RequirementDialog::Show(
      {.title = Lang::Tran("raid-more-tokens"),
       .body = Lang::Tran("allianceRaidToken-maincopy-noxml",
                          {{"raidTokenRechargeTimeMinutes", minutes}}),
       .image = GetResourceIcon(GetQueryEnv(User()), ResourceType::AllianceRaidToken)},
      {});
}

REGISTER_COMPONENT(PointsEventsDialog);

}  // namespace vorn
