/*
 * Leads the player through a personal tournament: entering, fighting, and waiting for the next.
 * UpdateStagePanel runs on creation and whenever the contest's stage changes. It picks the set of
 * objects to show, subscribes to the stage's own changes and has ShowStandings draw the rest. On
 * each frame just the visible entry and skip buttons are brought up to date. Clicks start actions,
 * and the panels follow when the stage reports a change.
 */
#include "screens/together/contests/personal_tournament_dialog.h"

#include <numeric>
#include <string>

#include "config/operations/pvp_battle_config.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/reward_buckets.h"
#include "model/contests/user_contests.h"
#include "model/rewards/user_records.h"
#include "net/commands/contests/contest_commands.h"
#include "records/config/combat.h"
#include "screens/battle/selection/start_battle.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/contests/personal_t_leaderboard_panel.h"
#include "screens/together/contests/prize_card.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/counters/countdown.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

using config::ContestStageType;

constexpr auto kContest = config::ContestType::PersonalTournament;

PersonalTournamentStage& Tournament() {
  return User().Contests().PersonalTournament();
}

// A stage that is neither over nor in progress counts as ready to be entered.
bool IsOver(const PersonalTournamentStage& stage) {
  return stage.StageTemplate().type == ContestStageType::ContestStagePost;
}

// Gives 0 without a contest, or if its config isn't one of a personal tournament.
int32_t FightsThatCount(const config::ContestTemplate* contest) {
  const auto* rules =
      contest ? veskel::As<config::PersonalTournamentConfig>(contest->contestConfig.get())
              : nullptr;
  return rules ? rules->fightsForScoring : 0;
}

}  // namespace

void PersonalTournamentDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("ready", ready_);
  settings.Require("inProgress", inProgress_);
  settings.Require("finished", finished_);
  settings.Require("infoButton", infoButton_);
  settings.Require("timeLeft", timeLeft_);
  settings.Require("countdown", countdown_);
  settings.Require("firstPrize", firstPrize_);
  settings.Require("prizes", prizes_);
  settings.Require("joinButton", joinButton_);
  settings.Require("nextBattle", nextBattle_);
  settings.Require("allFought", allFought_);
  settings.Require("leaderboard", leaderboard_);
  settings.Require("infoLabel", infoLabel_);
  settings.Require("stonesLeft", stonesLeft_);
  settings.Require("honourToWin", honourToWin_);
  settings.Require("endingPosition", endingPosition_);
  settings.Require("skipButton", skipButton_);
  settings.Action("JoinClicked", this, &PersonalTournamentDialog::JoinClicked);
  settings.Action("BattleNowClicked", this, &PersonalTournamentDialog::BattleNowClicked);
  settings.Action("MoreInfo", this, &PersonalTournamentDialog::MoreInfo);
}

void PersonalTournamentDialog::OnCreated() {
  BaseDialog::OnCreated();
  skipButton_->ResetOnClick(*this, [this] { SkipClicked(); });
  Listen(User().Contests().stageChanged, [this](config::ContestType type) {
    if (type == kContest) UpdateStagePanel();
  });
  // What ShowStandings draws depends on whether the time is up, so the end of the countdown has to
  // redraw it.
  Listen(countdown_->finished, [this] { ShowStandings(); });
  // The signals tell of later changes, so the first picture has to be drawn here.
  UpdateStagePanel();
}

void PersonalTournamentDialog::OnFrame() {
  BaseDialog::OnFrame();
  if (!Session::HasProfile()) return;
  // Whether he may enter can change while the dialog is open, so it is asked again on each frame,
  // but not for a hidden button.
  if (joinButton_->Object().IsActiveInHierarchy()) ShowWhetherMayEnter(Tournament(), *joinButton_);
  if (skipButton_->Object().IsActiveInHierarchy()) UpdateSkipButton();
}

void PersonalTournamentDialog::Close() {
  BaseDialog::Close();
  // The dialog may close after the profile has gone, and then there is no tournament to mark.
  if (Session::HasProfile()) Tournament().userHaveSeen = true;
}

// ---- What it shows ----

void PersonalTournamentDialog::UpdateStagePanel() {
  PersonalTournamentStage& stage = Tournament();
  const bool isOver = IsOver(stage), isRunning = stage.IsInProgress();
  // Everything is hidden before the one set is shown. Were this done set by set, an object listed
  // in two of them could be switched off again by the later one.
  for (const Panel* panel : {&ready_, &inProgress_, &finished_}) {
    SceneObjectUtils::SetAllActive(false, *panel);
  }
  SceneObjectUtils::SetAllActive(true, isRunning ? inProgress_ : isOver ? finished_ : ready_);
  Frame()->SetTitle(isOver
                        ? Lang::Tran("pt-dialog-finished", "Personal Tournament: Final Standings")
                        : Lang::Tran("pt-dialog", "Personal Tournament"));

  // This may be null. The info button is then hidden and the number of fights that count is 0.
  const config::ContestTemplate* contest = stage.FindAvailableContest();
  infoButton_->SetActive(contest && !contest->moreInfoAction.empty());
  infoLabel_->SetText(
      Lang::Tran("PT_ProgressInfo", {{"count", std::to_string(FightsThatCount(contest))}}));
  timeLeft_->SetActive(stage.HasExpireTime());
  countdown_->SetFormatTran(isOver ? "pt-time-to-next" : "pt-time-left");
  countdown_->SetTargetTime(stage.ExpireTime());

  // Prizes are drawn for who may still enter, as the other stages show standings.
  if (!isRunning && !isOver) ShowPrizes(contest);
  skipButton_->Object().SetActive(isOver);  // until the next one may begin
  // Changes within the stage come through its own signal. The direct call after it draws the
  // standings as they are now.
  onStandings_ = stage.changed.Subscribe([this] { ShowStandings(); });
  ShowStandings();
  Session::Instance().Context().InvalidateContext();
  // Sent on every rebuild, so a stage that changes while the dialog is open counts as another page
  // view.
  TrackEvent("app.view", {{"app_funnel_page", isRunning ? "personalTournamentInprogress"
                                              : isOver  ? "personalTournamentFinished"
                                                        : "personalTournamentEnroll"}});
}

void PersonalTournamentDialog::ShowPrizes(const config::ContestTemplate* contest) {
  const auto* end =
      contest ? FindStageOfType(*contest, ContestStageType::ContestStagePost) : nullptr;
  if (!end) return;
  std::vector<int32_t> places(contest->maxParticipantsPerRoom);
  // A room for 10 gives the places 1 to 10, which are then grouped by what they earn.
  std::iota(places.begin(), places.end(), 1);
  auto prizes = GenerateRewardBucket(places, end->stageSuccessfulRewards);
  // Places that earn nothing get no card. This has to come before the first group is taken for the
  // big card.
  std::erase_if(prizes, [](const auto& bucket) { return bucket.rewards.empty(); });
  firstPrize_->Object().SetActive(!prizes.empty());
  // Below this line the list has a first element, which front() and erase need.
  if (prizes.empty()) return;
  firstPrize_->Show(prizes.front());
  // The first group has its own card, so it is taken out before the grid shows the others.
  prizes.erase(prizes.begin());
  prizes_->Populate(prizes, &PrizeCard::Show);
}

void PersonalTournamentDialog::ShowStandings() {
  const PersonalTournamentStage& stage = Tournament();
  leaderboard_->Populate(stage);
  // Null for who takes no part. He has no fights left and his position stays empty.
  const model::PTProgressItemTO* own = stage.FindPlayerProgress(User().clide);
  const int32_t fightsLeft = own ? own->fightsRemaining : 0;
  stonesLeft_->SetText("x" + std::to_string(fightsLeft));
  // A battle that doesn't count begins elsewhere. The server may be yet to say that it is over.
  nextBattle_->SetActive(fightsLeft > 0 && !stage.IsExpired());
  // The time is up but the stage still runs, so the countdown gives way to a text saying that the
  // result is near.
  if (stage.IsInProgress() && stage.IsExpired()) {
    countdown_->OverrideLabel(Lang::Tran("pt-result-soon"));
  }
  // With 2 fights left and the time up, neither this nor nextBattle_ is shown.
  allFought_->SetActive(fightsLeft <= 0);
  // The honour at stake depends on the castle's level and the current streak. Without a matching
  // config it is shown as 0.
  const config::PVPBattleConfig* stakes =
      FindPvpBattleConfig(Data(), User().CastleLevel(), User().Records().battleStreak);
  honourToWin_->SetText(Lang::Tran(
      "pt-honour-to-win", {{"amount", std::to_string(stakes ? stakes->attackWinHonor : 0)}}));
  // The index counts from 0, so the leader's 0 becomes place 1.
  endingPosition_->SetText(
      own ? Lang::Tran("PT_LastResult",
                       {{"position", AddOrdinalLoc(stage.GetPositionIndex(User().clide) + 1)}})
          : "");
}

void PersonalTournamentDialog::UpdateSkipButton() {
  using enum MultiCostButton::ButtonUse;
  const PersonalTournamentStage& stage = Tournament();
  // Once hidden, the button is no longer updated by OnFrame, until UpdateStagePanel switches it on
  // again.
  if (stage.IsExpired()) return skipButton_->Object().SetActive(false);
  const config::Resource cost = stage.GetCostToSkip();
  // The cost is asked for on each frame while the button is visible. An amount below 1 turns it
  // into a free one.
  skipButton_->SetupCost(cost, cost.amount < 1 ? Free : Skip);
}

// ---- What the player does ----

void PersonalTournamentDialog::JoinClicked() {
  EnterContest(Tournament());
  // Shows the button's new state at once instead of on the next frame.
  ShowWhetherMayEnter(Tournament(), *joinButton_);
}

void PersonalTournamentDialog::BattleNowClicked() {
  StartPvPBattle();
}

void PersonalTournamentDialog::SkipClicked() {
  // Nothing on the screen is changed here. The panels follow when stageChanged arrives.
  PayToSkipContestCommand::TryAndEnqueue(Online(), kContest);
}

void PersonalTournamentDialog::MoreInfo() {
  const config::ContestTemplate* contest = Tournament().FindAvailableContest();
  // The contest is looked up at the click and may be gone by then, in which case nothing happens.
  if (contest) Session::Instance().Actions().Run(contest->moreInfoAction);
}

REGISTER_COMPONENT(PersonalTournamentDialog);

}  // namespace vorn
