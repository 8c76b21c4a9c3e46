/*
 * Shows the end of a league in two parts that draw on different sources. ShowPlace takes the place
 * and the rewards from the finished stage; ShowLeagueChange takes the move between leagues from a
 * notification, or from the alliance's present state if there is none. Setup runs them in this
 * order because the verdict needs isFirst_, and it sets contestId_ before the notification is
 * looked up. When news of the same contest comes later, the listener runs ShowLeagueChange again.
 */
#include "screens/together/leagues/alliance_league_result_dialog.h"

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
#include "model/rewards/reward_dialog_collection.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/rewards/reward_info.h"
#include "screens/together/leagues/alliance_league_stars.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

using commands::AllianceLeagueChangeTO;

// Without news of a change the alliance is where it was.
AllianceLeagueChangeTO DescribeStandstill(const AllianceInfo& info) {
  // Old and new are equal, so ShowLeagueChange counts 0 steps and the stars don't move.
  return {.newLeague = info.leagueLevel,
          .previousLeague = info.leagueLevel,
          .newLeagueProgress = info.leagueLevelProgress,
          .previousLeagueProgress = info.leagueLevelProgress,
          .newLeaguePromotionEarned = info.leaguePromotionEarned};
}

// Gives how many stars the league has.
int32_t ShowLeague(const std::vector<Handle<PortraitPanelSymbol>>& portraits, int32_t level) {
  const config::LeagueLevelConfig* league = FindLeagueLevel(Data(), level);
  // A level without a league hides the portraits, and the 0 returned leaves its row of stars
  // empty.
  SceneObjectUtils::SetAllActive(league != nullptr, portraits);
  if (!league) return 0;
  for (PortraitPanelSymbol* portrait : portraits) portrait->SetTemplate(*league);
  return league->maxProgress;
}

}  // namespace

void AllianceLeagueResultDialog::Declare(Settings& settings) {
  ContestStageDialog::Declare(settings);
  settings.Require("placeLabels", placeLabels_);
  settings.Require("leaguePromotion", leaguePromotion_);
  settings.Require("leagueDemotion", leagueDemotion_);
  settings.Require("leagueSameLevel", leagueSameLevel_);
  settings.Require("stayedVerdict", stayedVerdict_);
  settings.Require("leaguePrevious", leaguePrevious_);
  settings.Require("leagueNext", leagueNext_);
  settings.Require("leagueProgress", leagueProgress_);
  settings.Require("newLeagueProgress", newLeagueProgress_);
  settings.Require("tableNotes", tableNotes_);
  settings.Require("earned", earned_);
  settings.Require("rewardsGrid", rewardsGrid_);
}

void AllianceLeagueResultDialog::Setup(ContestStageBase& stage) {
  // A cast to a reference throws if the stage is of another kind, so this dialog may be set up
  // only with a KingdomLeagueStage.
  const auto& league = dynamic_cast<const KingdomLeagueStage&>(stage);
  const Alliance* alliance = User().GetAlliance();
  // -1 stands for no place: ShowPlace then leaves the labels empty and doesn't count the alliance
  // as first.
  ShowPlace(league, alliance ? league.GetPositionIndex(alliance->Id()) : -1);
  contestId_ = league.Id();
  // Who comes home later finds the next league there, or none.
  const KingdomLeagueStage& current = User().Contests().KingdomLeague();
  // The notes depend on the league that is current now, not on the stage passed in. They are
  // hidden once that league is another one or no longer runs.
  SceneObjectUtils::SetAllActive(current.IsWaitingActiveOrPost() && current.Id() == contestId_,
                                 tableNotes_);
  ShowLeagueChange();
  // This signal is sent for other contests too, hence the comparison of ids.
  Listen(User().Contests().newLeagueChangeNotification, [this](const std::string& contestId) {
    if (contestId == contestId_) ShowLeagueChange();
  });
}

void AllianceLeagueResultDialog::ShowPlace(const ContestStageBase& stage, int32_t positionIndex) {
  // The index counts from 0 and the place from 1: index 0 is first, and index 2 is given to
  // AddOrdinalLoc as 3.
  isFirst_ = positionIndex == 0;
  const std::string place = positionIndex < 0 ? "" : AddOrdinalLoc(positionIndex + 1);
  for (Label* label : placeLabels_) {
    PopulateUtil::Activate(label,
                           place.empty() ? "" : Lang::Tran("league-place", {{"position", place}}));
  }
  auto rewards = stage.GetRewardsForPosition(positionIndex);
  std::erase_if(rewards, IsAllianceReward);
  // Judged after the alliance's rewards have been removed, so a place that earns only those hides
  // this part.
  earned_->SetActive(!rewards.empty());
  rewardsGrid_->Populate(
      std::move(rewards),
      [](RewardInfo& cell, const config::BaseReward* reward) { cell.Setup(reward, 1); });
}

void AllianceLeagueResultDialog::ShowLeagueChange() {
  const auto news = User().Contests().ConsumeLeagueChangeNotification(contestId_);
  const Alliance* alliance = User().GetAlliance();
  // News comes first, then the present state. With neither, the dialog stays as it is.
  if (!news && !alliance) return;
  AllianceLeagueChangeTO change = news ? *news : DescribeStandstill(alliance->info);
  // Its leader may have taken it up before the user came home.
  if (alliance && change.newLeaguePromotionEarned &&
      alliance->info.leagueLevel > change.newLeague) {
    // Say the news keeps the alliance in league 3 with a promotion earned, and it is in league 4
    // by now: the new league becomes 4, steps is 1, and the dialog shows a promotion. Level and
    // progress are replaced together, since the progress counts within its league.
    change.newLeague = alliance->info.leagueLevel;
    change.newLeagueProgress = alliance->info.leagueLevelProgress;
  }
  const int32_t steps = change.newLeague - change.previousLeague;
  leaguePromotion_->SetActive(steps > 0);
  leagueDemotion_->SetActive(steps < 0);
  leagueSameLevel_->SetActive(steps == 0);
  // With all its stars it rises as soon as its leader wants.
  const bool isAtTop = isFirst_ && !FindLeagueLevel(Data(), change.newLeague + 1);
  // A promotion that can be claimed goes before the other verdicts. The top verdict takes both the
  // first place and the lack of a league one level higher.
  PopulateUtil::Tran(stayedVerdict_, change.newLeaguePromotionEarned ? "league-may-rise"
                                     : isAtTop                       ? "league-top"
                                                                     : "league-stayed");

  // Who leaves a league fills its stars or loses them all, and comes to the other from there.
  const int32_t oldStars = ShowLeague(leaguePrevious_, change.previousLeague);
  const int32_t newStars = ShowLeague(leagueNext_, change.newLeague);
  // Rising from 4 of 5 stars to 1 of 6, the old row goes from 4 to 5 and the new one from 0 to 1.
  // Falling from 1 of 5 to 2 of 3, the old row goes from 1 to 0 and the new one from 3 to 2.
  // Without a step both rows go from the previous progress to the new one.
  const int32_t left = steps > 0 ? oldStars : steps < 0 ? 0 : change.newLeagueProgress;
  const int32_t entered = steps > 0 ? 0 : steps < 0 ? newStars : change.previousLeagueProgress;
  for (AllianceLeagueStars* stars : leagueProgress_) {
    stars->Setup(change.previousLeagueProgress, left, oldStars);
  }
  for (AllianceLeagueStars* stars : newLeagueProgress_) {
    stars->Setup(entered, change.newLeagueProgress, newStars);
  }
}

REGISTER_COMPONENT(AllianceLeagueResultDialog);

}  // namespace vorn
