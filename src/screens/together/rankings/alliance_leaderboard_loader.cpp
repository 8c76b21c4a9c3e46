/*
 * Feeds the alliance rankings with rows read from the server's boards. The first board and each
 * later page take the same path through ReadRows, and each also refreshes the user's own row.
 * Alliances are entered in the shared registry, and a row only points to its entry there.
 */
#include "screens/together/rankings/alliance_leaderboard_loader.h"

#include "engine/templates/component_class.h"
#include "model/alliance/alliance_registry.h"
#include "records/net/contest.h"
#include "session/session.h"

namespace vorn {

namespace {

RankedAlliance Read(const model::AllianceSearchTO& item, config::LeaderboardType board) {
  RankedAlliance row{&Online().Context().Alliances().PopulateFromTO(*item.alliance)};
  // Only this board's score travels with the row. On the others it stays empty, and the cell takes
  // its number from the alliance.
  if (board == config::LeaderboardType::CollectionPointsAllianceLeaderboard) row.score = item.score;
  return row;
}

std::vector<RankedAlliance> ReadRows(const model::LeaderboardDataTO& board) {
  std::vector<RankedAlliance> rows;
  for (const model::AllianceSearchTO& item : board.allianceItems) {
    // Read dereferences the alliance, so items without one must be left out first.
    if (item.alliance) rows.push_back(Read(item, board.type));
  }
  return rows;
}

}  // namespace

void AllianceLeaderboardLoader::ContinueBoard(const model::LeaderboardDataTO& top) {
  LeaderboardLoader::ShowBoard(top.type, ReadRows(top));
  ShowOwnRow(top);
}

void AllianceLeaderboardLoader::SendNextRequest(LeaderboardPage page) {
  RequestBoard(page, [this](const model::LeaderboardDataTO& board) {
    ShowOwnRow(board);
    ReceivePage(ReadRows(board));
  });
}

void AllianceLeaderboardLoader::ShowOwnRow(const model::LeaderboardDataTO& board) {
  const auto& mine = board.myAllianceItem;
  // The server counts places from 1, the rows from 0: place 1 becomes index 0.
  if (mine && mine->alliance) ShowMyItem(Read(*mine, board.type), mine->position - 1);
}

void AllianceLeaderboardLoader::Fill(LeaderboardItem& cell, const RankedAlliance& row,
                                     int32_t positionIndex) {
  cell.Populate(*row.alliance, positionIndex, row.score);
}

REGISTER_COMPONENT(AllianceLeaderboardLoader);

}  // namespace vorn
