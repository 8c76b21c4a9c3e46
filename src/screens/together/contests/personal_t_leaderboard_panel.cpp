/*
 * Shows a tournament's standings in sections by reward and lets the player see what has changed
 * since he last looked. The standings he saw are kept in the session. Populate copies them to
 * before_ and fills the table, whose cells count their points up from the old ones. When the table
 * reports its visible cells, SlideRows moves the rows from their old places and stores the new
 * standings as seen.
 */
#include "screens/together/contests/personal_t_leaderboard_panel.h"

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "foundation/collections/lists.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/reward_buckets.h"
#include "screens/together/contests/leaderboard_section_cell.h"
#include "screens/together/rankings/leaderboard_item.h"
#include "session/session.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

using Entry = model::PTProgressItemTO;
using Standings = std::vector<Entry>;  // by place

// As the player has last seen them, so that he sees what has changed.
struct SeenStandings {
  std::string contestId;
  Standings entries;

  // Made on first use and held by the session, so it outlasts the panel, which is needed to
  // compare with an earlier visit.
  static SeenStandings& Current() {
    auto* seen = Session::Instance().Get<SeenStandings>();
    return seen ? *seen : Session::Instance().Keep<SeenStandings>();
  }
};

// The view points into the entry's profile, so it mustn't be kept longer than that.
std::string_view ClideOf(const Entry& entry) {
  return entry.player && entry.player->profile ? entry.player->profile->clide : std::string_view();
}

// The result points into the given standings, from which SlideRows works out the former place.
const Entry* FindSame(const Standings& standings, const Entry& entry) {
  return Find(standings, [&](const Entry& each) { return ClideOf(each) == ClideOf(entry); });
}

}  // namespace

void PersonalTLeaderboardPanel::OnCreated() {
  Listen(table_->visibleCellsChanged, [this] { SlideRows(); });
}

void PersonalTLeaderboardPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("table", table_);
}

void PersonalTLeaderboardPanel::Populate(const PersonalTournamentStage& tournament) {
  static const RankedRewards kNone;
  const config::ContestStage* end =
      tournament.FindStage(config::ContestStageType::ContestStagePost);
  // Shared because the table's callbacks hold on to the buckets after Populate has returned.
  const auto buckets = std::make_shared<const std::vector<RewardBucket<Entry>>>(
      GenerateRewardBucket(tournament.Progresses(), end ? end->stageSuccessfulRewards : kNone));
  std::vector<std::vector<Entry>> sections;
  for (const RewardBucket<Entry>& bucket : *buckets) sections.push_back(bucket.items);
  SeenStandings& seen = SeenStandings::Current();
  // Standings of another tournament are dropped, so nobody counts up or slides from a place he had
  // there.
  if (seen.contestId != tournament.Id()) seen = {.contestId = tournament.Id()};
  before_ = std::make_shared<const Standings>(seen.entries);
  now_ = tournament.Progresses();
  table_->PopulateSections(
      std::move(sections),
      [buckets](LeaderboardSectionCell& header, int32_t section) {
        header.PopulateReward((*buckets)[section].rewards);
      },
      [buckets, before = before_](LeaderboardItem& cell, const Entry& entry, int32_t section,
                                  int32_t row) {
        cell.SetLeaderboardType(config::LeaderboardType::PlayerHonour);  // that's what it counts
        // In a section that begins at rank 4, row 2 is rank 6.
        cell.Populate(entry, (*buckets)[section].minRank + row);
        const Entry* known = FindSame(*before, entry);
        // Who is new, or has no more points than before, gets his points without counting.
        if (known && known->points < entry.points) cell.CountUpFrom(known->points);
      });
}

// Whoever has overtaken others comes from where he stood.
void PersonalTLeaderboardPanel::SlideRows() {
  constexpr float kSlideSeconds = 0.8f;
  // Taking before_ away makes the rows slide once for each Populate. Later signals of the table
  // find it empty and leave.
  const auto before = std::exchange(before_, nullptr);
  if (!before) return;
  const auto rows = table_->Cells<LeaderboardItem>();
  for (size_t place = 0; place < std::min(rows.size(), now_.size()); ++place) {
    const Entry* known = FindSame(*before, now_[place]);
    // Who wasn't there before gets his present place and so doesn't slide. Who rose from index 5
    // to index 2 starts at the height of row 5.
    const size_t from = known ? static_cast<size_t>(known - before->data()) : place;
    SceneObject* face = rows[place]->Object().FindChild("face");
    // A former place beyond the rows has no cell to measure from. A face still in motion isn't at
    // its resting place, and taking that position for it would leave the face displaced.
    if (from == place || from >= rows.size() || !face || Service<Tweens>().AnyOn(*face)) continue;
    const Vector3 rest = face->LocalPosition();
    const float way =
        rows[from]->Object().LocalPosition().y - rows[place]->Object().LocalPosition().y;
    face->SetLocalPosition(rest + Vector3{0, way, 0});
    TweenTo(*face, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, rest,
            kSlideSeconds);
  }
  // Stored here and not in Populate, so that changes count as seen only once the rows are there.
  SeenStandings::Current().entries = now_;
}

REGISTER_COMPONENT(PersonalTLeaderboardPanel);

void PersonalTLeaderboardDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("leaderboard", leaderboard_);
}

void PersonalTLeaderboardDialog::Setup(ContestStageBase& stage) {
  // The cast throws for a stage of another kind, so this dialog must be set up with a personal
  // tournament.
  leaderboard_->Populate(dynamic_cast<const PersonalTournamentStage&>(stage));
}

REGISTER_COMPONENT(PersonalTLeaderboardDialog);

}  // namespace vorn
