/*
 * Lists the leagues from the lowest level up and shows what the first place in the chosen one
 * earns. OnEnabled first settles on a level that exists, then fills the grid and the rewards. A
 * tap on a cell leads to SetSelected, which stores the level, refreshes the grid and shows the new
 * rewards. The choice is kept as a level in selectedLeagueLevel_, which both FillCell and
 * ShowRewards read, so it has to be set before either runs.
 */
#include "screens/together/leagues/alliance_league_info_panel.h"

#include <algorithm>
#include <optional>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/contests/contest_stage.h"
#include "model/contests/leagues.h"
#include "model/contests/reward_buckets.h"
#include "model/profile/user_profile.h"
#include "model/rewards/reward_dialog_collection.h"
#include "screens/shop/rewards/reward_info.h"
#include "screens/together/leagues/alliance_league_info.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

using League = config::LeagueLevelConfig;

// Points into the user's alliance, so it is fetched anew for each use and not kept. Null without a
// profile or an alliance.
const AllianceInfo* GetOwnAlliance() {
  const Alliance* alliance = Session::HasProfile() ? User().GetAlliance() : nullptr;
  return alliance ? &alliance->info : nullptr;
}

// Without an alliance this is 0, which OnEnabled then tries as the first choice.
int32_t GetOwnLevel() {
  return GetOwnAlliance() ? GetOwnAlliance()->leagueLevel : 0;
}

// The pointers lead into the game data and are handed on to the grid, so they are good only as
// long as that data stays in place.
std::vector<const League*> SortLeagues() {
  std::vector<const League*> leagues;
  for (const League& league : Data().leagueLevels) leagues.push_back(&league);
  // Leagues of equal level would keep the order that they have in the data.
  std::ranges::stable_sort(leagues, {}, &League::level);
  return leagues;
}

// What the first place earns for each member.
std::vector<const config::BaseReward*> ListRewards(const League& league) {
  // A league without a contest, or whose contest lacks the stage named for rewards, simply has
  // none to show.
  const config::ContestTemplate* contest = league.contest();
  const auto* stage = contest ? FindStageOfType(*contest, league.contestStageWithRewards) : nullptr;
  if (!stage) return {};
  auto rewards = GetRewardsForRank(stage->stageSuccessfulRewards, 1);
  // What goes to the alliance as a whole is left out, since the list is about a single member.
  std::erase_if(rewards, IsAllianceReward);
  return rewards;
}

}  // namespace

void AllianceLeagueInfoPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("grid", grid_);
  settings.Require("selectedRewards", selectedRewards_);
  settings.Add("rewardsTitle", rewardsTitle_);
}

void AllianceLeagueInfoPanel::OnEnabled() {
  const std::vector<const League*> leagues = SortLeagues();
  // A choice that still exists survives closing and opening again. Otherwise the user's own level
  // is tried, then the lowest league, and with no leagues at all it becomes -1, for which
  // ShowRewards does nothing.
  if (!FindLeagueLevel(Data(), selectedLeagueLevel_)) selectedLeagueLevel_ = GetOwnLevel();
  if (!FindLeagueLevel(Data(), selectedLeagueLevel_)) {
    selectedLeagueLevel_ = leagues.empty() ? -1 : leagues.front()->level;
  }
  grid_->Populate(
      leagues, [this](AllianceLeagueInfo& cell, const League* league) { FillCell(cell, *league); });
  ShowRewards();
}

void AllianceLeagueInfoPanel::FillCell(AllianceLeagueInfo& cell, const League& league) {
  const bool isOwn = league.level == GetOwnLevel();
  // Only the user's own league gets a progress. The others get none, not 0, because 0 would show a
  // row of empty stars.
  cell.Setup(league.level, isOwn && GetOwnAlliance()
                               ? std::optional(GetOwnAlliance()->leagueLevelProgress)
                               : std::nullopt);
  cell.SetMarks(isOwn, league.level == selectedLeagueLevel_);
  if (auto* button = cell.Object().Get<ButtonSymbol>()) {
    // `league` refers to the entry in the game data and not to a local variable, so the handler
    // can run long after this call. It is reset and not added to, as a cell is filled more than
    // once.
    button->ResetOnClick(*this, [this, &league] { SetSelected(league); });
  }
}

void AllianceLeagueInfoPanel::SetSelected(const League& league) {
  selectedLeagueLevel_ = league.level;
  // The new level must be stored by now, because FillCell compares with it to place the mark.
  grid_->Refresh();
  ShowRewards();
}

void AllianceLeagueInfoPanel::ShowRewards() {
  const League* league = FindLeagueLevel(Data(), selectedLeagueLevel_);
  if (!league) return;
  const auto rewards = ListRewards(*league);
  // The template sets the number of slots. With 3 slots, 2 rewards hide the third slot, and of 5
  // rewards the last two aren't shown.
  for (size_t i = 0; i < selectedRewards_.size(); ++i) {
    const bool hasReward = i < rewards.size();
    SceneObjectUtils::SetActiveIfExists(selectedRewards_[i], hasReward);
    if (hasReward) selectedRewards_[i]->Setup(rewards[i], 1);
  }
  PopulateUtil::Populate(
      rewardsTitle_, Lang::Tran("league-name-rewards", {{"LeagueName", Lang::Tran(league->name)}},
                                "[LeagueName] Rewards"));
}

REGISTER_COMPONENT(AllianceLeagueInfoPanel);
REGISTER_COMPONENT(AllianceLeagueInfoDialog);

}  // namespace vorn
