// The rankings of alliances: by honour, by wars and by their members' collections.
#pragma once

#include <optional>
#include <string>

#include "screens/together/rankings/leaderboard_loader.h"

namespace vorn {

struct RankedAlliance {
  const Alliance* alliance;
  std::optional<int32_t> score = {};  // on a board that counts what the alliance itself doesn't
};

class AllianceLeaderboardLoader : public LeaderboardLoader<RankedAlliance> {
 public:
  void ContinueBoard(const model::LeaderboardDataTO& top) override;

 private:
  void SendNextRequest(LeaderboardPage page) override;
  void Fill(LeaderboardItem& cell, const RankedAlliance& row, int32_t positionIndex) override;
  std::string TrackingTag() const override { return "leaderboard_alliance_tab"; }
  void ShowOwnRow(const model::LeaderboardDataTO& board);
};

}  // namespace vorn
