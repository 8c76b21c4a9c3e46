/*
 * Sums up a finished personal tournament or kingdom league in one dialog. GetStanding brings both
 * to the same pair of place and points; Setup holds the points against the template's minimum,
 * gathers the currency earned for the place, and derives title, bars and effects from the two.
 * Setup must run before the leaderboard can be opened, since the click uses the stage kept there.
 */
#include "screens/together/contests/contest_finished_dialog.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/profile/user_profile.h"
#include "records/record.h"
#include "session/session.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {
namespace {

// The place counts from 0. Rewards are looked up by it as it is, and 1 is added for the label.
struct Standing {
  int32_t positionIndex;
  int64_t points;
};

// Who is in no list of standings comes after all who are.
Standing GetStanding(const PersonalTournamentStage& tournament) {
  const model::PTProgressItemTO* own = tournament.FindPlayerProgress(User().clide);
  // With 12 players listed the index is 12, which the label shows as the 13th place.
  if (!own) return {static_cast<int32_t>(tournament.Progresses().size()), 0};
  return {tournament.GetPositionIndex(User().clide), own->points};
}

Standing GetStanding(const KingdomLeagueStage& league) {
  const Alliance* alliance = User().GetAlliance();
  const model::KLProgressItemTO* own = alliance ? league.FindProgress(alliance->Id()) : nullptr;
  // Unlike the 0 points in a tournament, -1 stays below even a minimum of 0, so an unlisted
  // alliance can't count as having won. This also returns when there is no alliance, before the
  // line below uses it.
  if (!own) return {static_cast<int32_t>(league.Progresses().size()), -1};
  return {league.GetPositionIndex(alliance->Id()), own->points};
}

// The first place needs only the minimum score for its title; the others must earn something too.
// Index 3 with enough points but no currency reward reads as defeated.
std::string ResultTitle(const Standing& standing, bool won, bool earns) {
  if (won && standing.positionIndex == 0) return Lang::Tran("pt-end-epic-victory", "EPIC VICTORY!");
  return won && earns ? Lang::Tran("pt-end-victory", "VICTORY!")
                      : Lang::Tran("pt-end-failed", "DEFEATED");
}

}  // namespace

void ContestFinishedDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("victorOrLostTitle", victorOrLostTitle_);
  settings.Require("positionLabel", positionLabel_);
  settings.Require("resourceBars", resourceBars_);
  settings.Add("earnedHolder", earnedHolder_);
  settings.Add("victoryVfx", victoryVfx_);
  settings.Action("LeaderboardClicked", this, &ContestFinishedDialog::LeaderboardClicked);
}

void ContestFinishedDialog::Setup(ContestStageBase& stage) {
  stage_ = &stage;
  const auto* tournament = dynamic_cast<const PersonalTournamentStage*>(&stage);
  // These two kinds alone have a standing here: the cast to a reference throws std::bad_cast for
  // any other stage.
  const Standing standing = tournament
                                ? GetStanding(*tournament)
                                : GetStanding(dynamic_cast<const KingdomLeagueStage&>(stage));
  const config::ContestTemplate& contest = *stage.ContestTemplate();
  // Reaching the minimum exactly is enough.
  const bool won = standing.points >= contest.minScoreRequired;
  std::vector<config::Resource> earned;
  if (won) {
    for (const config::BaseReward* reward : stage.GetRewardsForPosition(standing.positionIndex)) {
      // Rewards of other kinds are left out, and so don't count as earned for the title or the
      // effects either.
      const auto* currency = veskel::As<config::CurrencyReward>(reward);
      if (currency && currency->resource) earned.push_back(*currency->resource);
    }
  }
  Frame()->SetTitle(Lang::Tran(contest.name));
  positionLabel_->SetText(AddOrdinalLoc(standing.positionIndex + 1));
  victorOrLostTitle_->SetText(ResultTitle(standing, won, !earned.empty()));
  ShowCosts(resourceBars_, earned);
  SceneObjectUtils::SetActiveIfExists(earnedHolder_, !earned.empty());
  // The same condition as for the two victory titles, so effects and title agree; change them
  // together.
  SceneObjectUtils::SetActiveIfExists(victoryVfx_,
                                      won && (!earned.empty() || standing.positionIndex == 0));
}

void ContestFinishedDialog::LeaderboardClicked() {
  ShowStandings(*stage_);
}

REGISTER_COMPONENT(ContestFinishedDialog);

}  // namespace vorn
