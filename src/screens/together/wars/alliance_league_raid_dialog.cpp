/*
 * Shows the war of the user's alliance and redraws it as it changes. OnFirstFrame calls Setup,
 * which checks that there is a war to show, keeps it in war_, fills the parts that are set up once
 * per stage and subscribes to the war's signals. Those signals and the end of the countdown run
 * ShowWar, which redraws the maps, the countdown, the user's own progress and the costs. ShowWar
 * and ShowOwnProgress read war_, so Setup has to set it first. The buttons start a routine that
 * leads to a battle or to a base to look at.
 */
#include "screens/together/wars/alliance_league_raid_dialog.h"

#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/picture.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/requirements/requirements.h"
#include "net/commands/contests/war_commands.h"
#include "records/config/ui.h"
#include "screens/shared/showcase/troop_select_view.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/wars/alliance_league_raid_maps.h"
#include "screens/together/wars/alliance_raid_score_summary.h"
#include "screens/together/wars/next_war_node.h"
#include "screens/together/wars/war_players_leaderboard.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/counters/countdown.h"
#include "ui/labels/populate_util.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// Of the strikes for each base that he has taken. A win costs one less than it counts.
int64_t CountStrikesSaved(const WarProgress& war, const WarProgress::Player& player) {
  // Each base won adds the strikes left under the cap, plus one for the win itself, which is why
  // the sum starts at the number of wins. With a cap of 5 and two bases won in 1 and 3 attempts,
  // it is 2 + 4 + 2 = 8.
  int64_t saved = player.wins;
  for (const model::WarNodeProgressTO& node : player.progress) {
    if (node.state == model::WarNodeState::Won) saved += war.GetStrikeCap() - node.attempts;
  }
  return saved;
}

// The server may be yet to say that it is over.
bool IsFought(const WarContestStage& war) {
  return war.IsInProgress() && !war.IsExpired();
}

// With as many points on both sides it is won by who had them first.
std::string GetExplanationKey(const WarContestStage& war, const std::string& outcome) {
  const WarProgress::Side* side = war.GetProgressOfPlayerAlliance();
  const WarProgress::Side* rival = side ? war.Progress().GetRivalOf(side->alliance->id) : nullptr;
  // The text about a tie is used only once the fighting has ended and a winner is known. In other
  // cases, also without a rival, the key is built from the outcome, such as "war-lost_desc".
  const bool isTied = rival && rival->points == side->points;
  return isTied && !IsFought(war) && war.GetWinningAlliance() ? "war-tied_desc" : outcome + "_desc";
}

}  // namespace

bool IsWarOver(const WarContestStage& war) {
  return war.StageTemplate().type == config::ContestStageType::ContestStagePost;
}

ToldResult OutcomeOf(const WarContestStage& war) {
  return {User(), RoosterType::WarToldTime, war.StartTime()};
}

std::string GetWarOutcomeKey(const WarContestStage& war) {
  const Alliance* winner = war.GetWinningAlliance();
  // Alliances are compared by pointer. A user without an alliance gets "war-lost" as soon as there
  // is a winner, since null can't equal it.
  if (!winner) return "war-without-winner";
  return winner == User().GetAlliance() ? "war-won" : "war-lost";
}

void AllianceLeagueRaidDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("map", map_);
  settings.Require("defenceMap", defenceMap_);
  settings.Require("scoreSummary", scoreSummary_);
  settings.Require("leaderboard", leaderboard_);
  settings.Require("countdown", countdown_);
  settings.Require("playerPointsEarnedThisRaid", playerPointsEarnedThisRaid_);
  settings.Require("playerAttemptsLeftTotalThisRaid", playerAttemptsLeftTotalThisRaid_);
  settings.Require("battleButton", battleButton_);
  settings.Require("battleRequireStonesButton", battleRequireStonesButton_);
  settings.Require("raidIncomplete", raidIncomplete_);
  settings.Require("raidComplete", raidComplete_);
  settings.Require("raidFailed", raidFailed_);
  settings.Require("endedDetails", endedDetails_);
  settings.Require("congratulationsMessage", congratulationsMessage_);
  settings.Require("outcomeTitle", outcomeTitle_);
  settings.Require("outcome", outcome_);
  settings.Add("greyScaleOnLoss", greyScaleOnLoss_);
  settings.Action("BattleClicked", this, &AllianceLeagueRaidDialog::BattleClicked);
  settings.Action("RefuelClicked", this, &AllianceLeagueRaidDialog::RefuelClicked);
  settings.Action("ScoutClicked", this, &AllianceLeagueRaidDialog::ScoutClicked);
  settings.Action("StandingsClicked", this, &AllianceLeagueRaidDialog::StandingsClicked);
}

// It is filled only now: the news of a war, which opens it, comes in several pieces at once, and
// each would fill it anew.
void AllianceLeagueRaidDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  Setup();
  // A new stage can mean closing the dialog or subscribing afresh, so it runs all of Setup, where
  // the war's own signals need no more than ShowWar.
  Listen(User().Contests().stageChanged, [this](config::ContestType type) {
    if (type == config::ContestType::War) Setup();
  });
  Listen(User().resources.changed, [this](auto...) { ShowCosts(); });
  // When the time runs out, IsFought turns false even if the server has sent nothing yet, so the
  // view has to be redrawn here.
  Listen(countdown_->finished, [this] { ShowWar(); });
  if (Scenes().AtHomeLand(/*allowInactive=*/true)) return;
  Scenes().Start(TroopSelectView::Show(&config::UIConfig::postBattleTroopView, this, [] {}));
}

// ---- What it shows ----

void AllianceLeagueRaidDialog::Setup() {
  WarContestStage& war = User().Contests().War();
  const Alliance* alliance = User().GetAlliance();
  // The early exits come before war_ and the subscriptions are touched. On a first run war_ is
  // null, so a war without a map closes the dialog; on a later run ShowWar draws from the war it
  // already has.
  if (!alliance || !war.ContestTemplate()) return Close();
  // The next war has no map at first. Until then he can go on looking at how the last one ended.
  if (!war.CanGoToWarMap()) return war_ ? ShowWar() : Close();
  war_ = &war;
  scoreSummary_->Setup(war);
  leaderboard_->Setup(*alliance, war);
  war.userHaveSeen = true;  // so it needs no announcement
  if (IsWarOver(war)) OutcomeOf(war).Tell();
  // Setup can run several times for one dialog. Dropping the old subscriptions first keeps each
  // signal from running ShowWar once more for every earlier run.
  onWar_.clear();
  onWar_.push_back(war.changed.Subscribe([this] { ShowWar(); }));
  onWar_.push_back(war.progressUpdated.Subscribe([this] { ShowWar(); }));
  ShowWar();
}

void AllianceLeagueRaidDialog::ShowWar() {
  const WarContestStage& war = *war_;
  const Alliance* alliance = User().GetAlliance();
  // If the user has no alliance any more, the view stays as it was last drawn.
  if (!alliance) return;
  map_->Setup(war, alliance->Id(), User().clide);
  if (const Alliance* rival = war.GetRivalAlliance()) defenceMap_->Setup(war, rival->Id());
  // Unlike IsFought, this doesn't look at the expiry. Between the deadline and the server's word
  // that the war is over, the countdown still aims at the end of this war.
  const bool isOver = !war.IsInProgress();
  // After the war the clock counts down to the next one, so it is then shown only if the league
  // has another round.
  countdown_->Object().SetActive(war.HasExpireTime() && war.IsCurrent() &&
                                 (!isOver || User().Contests().KingdomLeague().HasNextRound()));
  countdown_->SetFormatTran(isOver ? "war-next-in" : "war-time-left");
  countdown_->SetTargetTime(isOver ? war.CalcFinalEndTime() : war.ExpireTime());
  ShowOwnProgress();
  ShowCosts();
}

void AllianceLeagueRaidDialog::ShowOwnProgress() {
  const WarContestStage& war = *war_;
  const WarProgress& progress = war.Progress();
  const WarProgress::Side* side = war.GetProgressOfPlayerAlliance();
  const WarProgress::Player* player = war.FindPlayerProgress();
  const WarProgress::Side* rival = side ? progress.GetRivalOf(side->alliance->id) : nullptr;
  const bool isComplete = player && player->wins >= std::ssize(side->nodes);
  // This groups as (isComplete || IsFought) ? strikes used up : true. During the war the user has
  // failed once the strikes reach the cap: with a cap of 3, at 3 but not at 2. When the war has
  // ended with bases left, the raid counts as failed whatever the strikes, also for a user without
  // any progress in it.
  const bool isFailed =
      isComplete || IsFought(war) ? player && player->strikes >= progress.GetStrikeCap() : true;
  const bool isForfeited = rival && rival->forfeited;

  PopulateUtil::Populate(playerPointsEarnedThisRaid_, player ? player->points : 0);
  PopulateUtil::Populate(playerAttemptsLeftTotalThisRaid_,
                         player ? CountStrikesSaved(progress, *player) : 0);
  SceneObjectUtils::SetAllActive(!isComplete && !isFailed && IsFought(war), raidIncomplete_);
  SceneObjectUtils::SetAllActive(isFailed, raidFailed_);
  SceneObjectUtils::SetAllActive(isComplete, raidComplete_);
  endedDetails_->SetActive(isFailed || (isComplete && !isForfeited));
  // While the others still fight there is no result to name, so the title only says that the raid
  // is over; the key of the war's result takes its place afterwards.
  const std::string outcome = IsFought(war) ? "war-raid-over" : GetWarOutcomeKey(war);
  outcomeTitle_->SetText(Lang::Tran(outcome));
  const std::string afterLastBase = IsFought(war) ? "war-others-fight-on" : outcome;
  // A user who has taken every base reads "war-others-fight-on" during the war and the plain
  // outcome key after it. Anyone else gets "war-raid-over_desc" at first, and later for instance
  // "war-won_desc" or "war-tied_desc".
  outcome_->SetText(Lang::Tran(isComplete ? afterLastBase : GetExplanationKey(war, outcome)));
  congratulationsMessage_->SetText(Lang::Tran(isForfeited
                                                  ? "allianceleagueraiddialog-wonforfeit"
                                                  : "allianceleagueraiddialog-woncongrats"));
  for (const auto& picture : greyScaleOnLoss_) picture->SetGrey(isFailed);
}

void AllianceLeagueRaidDialog::ShowCosts() {
  // No cost counts as one that can be paid. Both buttons get the cost, since a change in the
  // user's resources can swap them, and exactly one of them is active.
  const config::Resource* cost = GetWarBattleCost(Online());
  const bool canPay = !cost || User().resources.CanAfford(*cost);
  battleButton_->SetupCost(cost);
  battleRequireStonesButton_->SetupCost(cost);
  battleButton_->Object().SetActive(canPay);
  battleRequireStonesButton_->Object().SetActive(!canPay);
}

// ---- What the user does ----

void AllianceLeagueRaidDialog::BattleClicked() {
  // BattleClicked and ScoutClicked share way_, so while either routine runs, further clicks on
  // both buttons do nothing.
  if (!way_.IsRunning()) way_ = AttackNextWarNode();
}

void AllianceLeagueRaidDialog::RefuelClicked() {
  const config::Resource* cost = GetWarBattleCost(Online());
  if (!cost) return BattleClicked();
  // The answer may come when the dialog is gone, so the callback holds a handle and tests it
  // instead of relying on a bare this. The battle starts only if the requirement was met.
  Requirements::Act(*cost, {User()}, [self = Handle(this)](RequirementActionResult result) {
    if (self && result.success) self->BattleClicked();
  });
}

void AllianceLeagueRaidDialog::ScoutClicked() {
  if (!way_.IsRunning()) way_ = ScoutNextWarNode();
}

void AllianceLeagueRaidDialog::StandingsClicked() {
  ShowContestDialog(Data().UIConfig().kingdomLeaguePostDialog(), User().Contests().KingdomLeague());
}

REGISTER_COMPONENT(AllianceLeagueRaidDialog);

}  // namespace vorn
