/*
 * Runs the two dialogs that come before a league's wars. Both check the current league on each
 * frame and close themselves when its stage no longer suits them. The inactive dialog redraws
 * itself until a league has begun, then opens the main dialog if that is still due. They share the
 * stage's userHaveSeen flag, which keeps the waiting stage from being presented twice. A claimed
 * promotion is followed through leagueLeft_ until the alliance's data shows the outcome.
 */
#include "screens/together/leagues/kingdom_league_dialogs.h"

#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/leagues.h"
#include "model/contests/user_contests.h"
#include "model/profile/user_profile.h"
#include "net/commands/alliance/membership_commands.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/leagues/league_promotion_confirmation.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/counters/countdown.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

// Needs a profile. It is asked for again at each use, so no reference is kept from one frame to
// the next.
KingdomLeagueStage& CurrentLeague() {
  return User().Contests().KingdomLeague();
}

bool IsWaiting(const KingdomLeagueStage& league) {
  return league.StageTemplate().type == config::ContestStageType::ContestStageWaiting;
}

// Takes null as well, so the result of a lookup can be passed straight in.
bool HasBonuses(const config::LeagueLevelConfig* league) {
  return league && !league->additionalEffects.empty();
}

}  // namespace

// ---- KingdomLeagueInactiveDialog ----

void KingdomLeagueInactiveDialog::Declare(Settings& settings) {
  OwnAllianceDialog::Declare(settings);
  settings.Require("ways", ways_);
  settings.Require("promotionAvailable", promotionAvailable_);
  settings.Require("noPromotion", noPromotion_);
  settings.Require("leadersButtons", leadersButtons_);
  settings.Require("disabledReason", disabledReason_);
  settings.Require("promoteFrame", promoteFrame_);
  settings.Require("promoteDescription", promoteDescription_);
  settings.Require("promoteStats", promoteStats_);
  settings.Require("membersLbl", membersLbl_);
  settings.Require("promotionConfirmation", promotionConfirmation_);
  settings.Action("StartClicked", this, &KingdomLeagueInactiveDialog::StartClicked);
  settings.Action("PromoteClicked", this, &KingdomLeagueInactiveDialog::PromoteClicked);
}

void KingdomLeagueInactiveDialog::OnCreated() {
  OwnAllianceDialog::OnCreated();
  UpdateInterface();
}

// An officer may have become the leader by now, and the alliance risen.
void KingdomLeagueInactiveDialog::OnFrame() {
  OwnAllianceDialog::OnFrame();
  // The base class may have closed the dialog just now, and then nothing more should be drawn or
  // opened.
  if (IsClosed()) return;
  KingdomLeagueStage& league = CurrentLeague();
  if (!league.IsWaitingActiveOrPost()) return UpdateInterface();
  // Unless the news of it has already opened the next dialog.
  if (IsWaiting(league) && !std::exchange(league.userHaveSeen, true)) ShowMainDialog(league);
  // Closes whether or not a dialog was opened above: one is opened only in the waiting stage, and
  // only if the flag wasn't set yet.
  Close();
}

void KingdomLeagueInactiveDialog::UpdateInterface() {
  const Alliance* alliance = User().GetAlliance();
  if (!alliance) return;
  const AllianceInfo& info = alliance->info;
  if (info.leaguePromotionEarned) promotionConfirmation_->Object().SetActive(false);  // refused
  // Has to follow the line above, which may just have hidden the confirmation and so brings the
  // ways back.
  SceneObjectUtils::SetAllActive(!promotionConfirmation_->Object().IsActive(), ways_);
  SceneObjectUtils::SetAllActive(info.leaguePromotionEarned, promotionAvailable_);
  SceneObjectUtils::SetAllActive(!info.leaguePromotionEarned, noPromotion_);
  ShowBonuses(info);
  membersLbl_->SetText(
      Lang::Tran("alliance-members-available",
                 {{"count", AddCommasToNumber(alliance->GetMemberCount())},
                  {"total", AddCommasToNumber(alliance->Members().GetMaxMemberCount())}},
                 "[count]/[total] MEMBERS AVAILABLE"));

  // If the alliance left league 3, is still in 3 and has no promotion to claim, the claim is under
  // way. Reaching league 4 ends this, and so does the promotion becoming available again. Before
  // any claim leagueLeft_ is empty and equals no level.
  const bool isRising = leagueLeft_ == info.leagueLevel && !info.leaguePromotionEarned;
  const KingdomLeagueStage::EnrollCheck check = CurrentLeague().CheckCanEnroll();
  for (ButtonSymbol* button : leadersButtons_) {
    // The same condition holds for starting and for rising, so neither can be done while a claim
    // is pending. The label below then gives that as the reason, ahead of the one from the check.
    button->SetClickable(check.canEnroll && !isRising);
  }
  PopulateUtil::Activate(
      disabledReason_,
      isRising ? Lang::Tran("promoted-waiting", "Waiting for promotion") : check.failureReason);
}

// Those of its league. Before a step up only the first that the alliance will have at all.
void KingdomLeagueInactiveDialog::ShowBonuses(const AllianceInfo& info) {
  const auto* league = FindLeagueLevel(Data(), info.leagueLevel);
  bool isShown = HasBonuses(league);
  if (info.leaguePromotionEarned) {
    league = FindLeagueLevel(Data(), info.leagueLevel + 1);
    // With a promotion earned, bonuses in league 3 hide the frame whatever league 4 has. If 3 has
    // none and 4 does, the frame shows those of 4.
    isShown = !isShown && HasBonuses(league);
  }
  promoteFrame_->SetActive(isShown);
  // Past this line the league can't be null, because HasBonuses is false for null.
  if (!isShown) return;
  promoteDescription_->SetText(Lang::Tran("league-bonus-description",
                                          {{"league", Lang::Tran(league->name)}},
                                          "This league has the following bonuses currently:"));
  promoteStats_->SetText(DescribeLeagueEffects(*league));
}

void KingdomLeagueInactiveDialog::StartClicked() {
  EnterContest(CurrentLeague());
}

void KingdomLeagueInactiveDialog::PromoteClicked() {
  const Alliance* alliance = User().GetAlliance();
  // A tap that comes after the promotion has gone is ignored, so no second claim is sent.
  if (!alliance || !alliance->info.leaguePromotionEarned) return;
  // Must be noted before the command is queued: it is the level that UpdateInterface compares with
  // to tell whether the step has been taken.
  leagueLeft_ = alliance->info.leagueLevel;
  promotionConfirmation_->Refresh();
  promotionConfirmation_->Object().SetActive(true);
  ClaimAlliancePromotionCommand::Enqueue(Online());
  // UpdateInterface hides the confirmation while a promotion is still marked as earned, so it
  // stays open here only if queuing the command has already cleared that mark.
  UpdateInterface();
}

REGISTER_COMPONENT(KingdomLeagueInactiveDialog);

// ---- KingdomLeagueWaitingDialog ----

void KingdomLeagueWaitingDialog::Declare(Settings& settings) {
  OwnAllianceDialog::Declare(settings);
  settings.Require("rivalsSought", rivalsSought_);
  settings.Require("nextWar", nextWar_);
  settings.Require("countdown", countdown_);
}

void KingdomLeagueWaitingDialog::OnCreated() {
  OwnAllianceDialog::OnCreated();
  // Set only once, for the stage at creation. OnFrame hides the countdown outside the waiting
  // stage, where this time would no longer apply.
  countdown_->SetTargetTime(CurrentLeague().ExpireTime());
}

void KingdomLeagueWaitingDialog::OnFrame() {
  OwnAllianceDialog::OnFrame();
  if (IsClosed()) return;
  const KingdomLeagueStage& league = CurrentLeague();
  rivalsSought_->SetActive(IsWaiting(league));
  nextWar_->SetActive(!IsWaiting(league));
  // Once the time has run out the dialog stays open without a countdown, as long as the league
  // still awaits a war.
  const bool isTimeKnown = IsWaiting(league) && !league.IsExpired();  // until the next news of it
  countdown_->Object().SetActive(isTimeKnown);
  if (!league.IsAwaitingWar()) Close();
}

void KingdomLeagueWaitingDialog::Close() {
  OwnAllianceDialog::Close();
  // Marks the stage as seen, so that the inactive dialog won't open it again. In a later stage the
  // flag is left alone. The profile is checked because CurrentLeague can't do without one.
  if (Session::HasProfile() && IsWaiting(CurrentLeague())) CurrentLeague().userHaveSeen = true;
}

REGISTER_COMPONENT(KingdomLeagueWaitingDialog);

}  // namespace vorn
