/*
 * Shows the entries of a personal tournament in groups of places, each under a header with what it
 * earns. The dialog passes its stage to the panel, which sorts the entries into reward buckets and
 * hands the table one section for each, with callbacks that fill headers and rows.
 */
#include "screens/contests/personal_t_leaderboard_panel.h"

#include <memory>
#include <utility>

#include "engine/templates/settings.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/reward_buckets.h"
#include "screens/contests/leaderboard_section_cell.h"
#include "screens/rankings/leaderboard_item.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

void PersonalTLeaderboardPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("table", table_);
}

void PersonalTLeaderboardPanel::Populate(const PersonalTournamentStage& tournament) {
  static const RankedRewards kNone;
  // Without a ContestStagePost the empty kNone is used, so the entries still reach the table.
  const config::ContestStage* end =
      tournament.FindStage(config::ContestStageType::ContestStagePost);
  using Entry = model::PTProgressItemTO;
  // Shared, because both callbacks below read the buckets and may be called after this method has
  // returned.
  const auto buckets = std::make_shared<const std::vector<RewardBucket<Entry>>>(
      GenerateRewardBucket(tournament.Progresses(), end ? end->stageSuccessfulRewards : kNone));
  std::vector<std::vector<Entry>> sections;
  // The order must stay that of the buckets: the callbacks use the section's index to find its
  // bucket.
  for (const RewardBucket<Entry>& bucket : *buckets) sections.push_back(bucket.items);
  table_->PopulateSections(
      std::move(sections),
      [buckets](LeaderboardSectionCell& header, int32_t section) {
        header.PopulateReward((*buckets)[section].rewards);
      },
      [buckets](LeaderboardItem& cell, const Entry& entry, int32_t section, int32_t row) {
        cell.SetLeaderboardType(config::LeaderboardType::PlayerHonour);  // that's what it counts
        // Rows count from 0 within their section: with a minRank of 4, row 2 gets rank 6.
        cell.Populate(entry, (*buckets)[section].minRank + row);
      });
}

REGISTER_COMPONENT(PersonalTLeaderboardPanel);

void PersonalTLeaderboardDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("leaderboard", leaderboard_);
}

// The stage must be a PersonalTournamentStage; for any other the cast to a reference throws
// std::bad_cast.
void PersonalTLeaderboardDialog::Setup(ContestStageBase& stage) {
  leaderboard_->Populate(dynamic_cast<const PersonalTournamentStage&>(stage));
}

REGISTER_COMPONENT(PersonalTLeaderboardDialog);

}  // namespace vorn
