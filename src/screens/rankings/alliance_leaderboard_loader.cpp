/*
 * Turns a leaderboard reply into rows of alliances and passes them to the base loader, the
 * player's own alliance separately and first.
 */
#include "screens/rankings/alliance_leaderboard_loader.h"

#include "engine/templates/component_class.h"
#include "model/alliance/alliance_registry.h"
#include "records/net/contest.h"
#include "session/session.h"

namespace vorn {

RankedAlliance AllianceLeaderboardLoader::Read(const model::AllianceSearchTO& item) const {
  RankedAlliance row{&Online().Context().Alliances().PopulateFromTO(*item.alliance)};
  // For other types the score keeps its default.
  if (Type() == config::LeaderboardType::CollectionPointsAllianceLeaderboard) {
    row.score = item.score;
  }
  return row;
}

void AllianceLeaderboardLoader::SendNextRequest(LeaderboardPage page) {
  RequestBoard(page, [this](const model::LeaderboardDataTO& board) {
    if (const auto& mine = board.myAllianceItem; mine && mine->alliance) {
      // Positions in the reply start at 1, indices at 0: position 1 becomes index 0.
      ShowMyItem(Read(*mine), mine->position - 1);
    }
    std::vector<RankedAlliance> rows;
    for (const model::AllianceSearchTO& item : board.allianceItems) {
      // Read dereferences the alliance, so an item without one is left out and the page may have
      // fewer rows than the reply.
      if (item.alliance) rows.push_back(Read(item));
    }
    ReceivePage(std::move(rows));
  });
}

void AllianceLeaderboardLoader::Fill(LeaderboardItem& cell, const RankedAlliance& row,
                                     int32_t positionIndex) {
  cell.Populate(*row.alliance, positionIndex, row.score);
}

REGISTER_COMPONENT(AllianceLeaderboardLoader);

}  // namespace vorn
