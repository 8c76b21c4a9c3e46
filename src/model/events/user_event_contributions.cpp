/*
 * Keeps the score board of one event for the user's alliance, fetched when first asked for and
 * then patched as scores come in. GetContributions answers from the stored board or joins the
 * request under way; HandleBoard stores the reply, adds the missing members and ranks the rows
 * before those who wait hear of it. A change in the alliance drops the board, and the next
 * question fetches it anew.
 */
#include "model/events/user_event_contributions.h"

#include <algorithm>
#include <utility>

#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/alliance/alliance.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/events/points_event_config.h"
#include "model/profile/user_profile.h"

namespace vorn {

using model::PlayerLeaderBoardItemTO;

UserEventContributions::UserEventContributions(UserProfile& user, std::string eventId)
    : user_(user), eventId_(std::move(eventId)) {
  WatchMembers();
  membershipChanged_ = user_.allianceMembershipChanged.Subscribe([this] {
    WatchMembers();
    request_.Finish(nullptr);  // what is on its way is the former alliance's
    // Comes after Finish: a listener that asks again at once would otherwise join the request for
    // the former alliance.
    MarkLeaderboardOutOfDate();
  });
}

void UserEventContributions::WatchMembers() {
  membersChanged_.Reset();
  if (Alliance* alliance = user_.GetAlliance()) {
    membersChanged_ = alliance->Members().changed.Subscribe([this] { MarkLeaderboardOutOfDate(); });
  }
}

void UserEventContributions::MarkLeaderboardOutOfDate() {
  board_.reset();
  leaderboardOutOfDate.Raise();
}

Subscription UserEventContributions::GetContributions(std::function<void(const Board*)> done) {
  Alliance* alliance = user_.GetAlliance();
  if (!alliance) return {};
  if (board_) {
    const Board board = *board_;
    done(&board);
    return {};
  }
  return request_.Await(std::move(done), [&] {
    // The board is padded from the member list, and either may arrive first. If the members come
    // last, this callback pads the board again; if the board does, HandleBoard finds them there.
    if (!alliance->Members().Loaded()) {
      membersLoaded_ = alliance->Members().Load([this](bool online) {
        if (online && board_) PublishUpdate();
      });
    }
    return user_.Context().Actions().RequestEventContributions(
        user_, alliance->Id(), eventId_, [this](const Board* board) { HandleBoard(board); });
  });
}

void UserEventContributions::HandleBoard(const Board* received) {
  if (!received) return request_.Finish(nullptr);
  board_ = *received;
  PadAndSortData();
  const Board board = *board_;  // whoever hears of it may make it out of date
  request_.Finish(&board);
}

void UserEventContributions::ContributorUpdate(std::string_view clide, int32_t score) {
  if (!board_) return;
  auto* row = Find(board_->items, [clide](const auto& each) { return each.clide == clide; });
  // A scorer without a row means that the board no longer matches the alliance, so it is dropped
  // rather than patched.
  if (!row) return MarkLeaderboardOutOfDate();
  row->score = score;
  if (user_.Context().PointsEvents().IsRaidBattle()) row->score2 = Saturate(row->score2 + 1LL);
  PublishUpdate();
}

void UserEventContributions::PublishUpdate() {
  PadAndSortData();
  leaderboardUpdated.Raise(Board(*board_));
}

void UserEventContributions::PadAndSortData() {
  const Alliance* alliance = user_.GetAlliance();
  if (!alliance) return;
  std::vector<PlayerLeaderBoardItemTO>& rows = board_->items;
  for (const AllianceMember* member : alliance->Members().All()) {
    if (Find(rows, [member](const auto& row) { return row.clide == member->clide; })) continue;
    PlayerLeaderBoardItemTO& row = rows.emplace_back();
    row.clide = member->clide;
    row.playerName = member->name;
    row.player.Ensure().profile = member->ToLightProfileTO();
    row.player->profile->faction = alliance->info.factionId;
    row.alliance = alliance->PopulateToTO();
  }
  // Equal scores are ranked by `score2`: (50, 2) comes before (50, 1), and both before a padded
  // (0, 0). Full ties keep their order but still get different positions.
  std::ranges::stable_sort(rows, std::greater(), [](const PlayerLeaderBoardItemTO& row) {
    return std::pair(row.score, row.score2);
  });
  int32_t position = 0;
  for (PlayerLeaderBoardItemTO& row : rows) row.position = ++position;
}

}  // namespace vorn
