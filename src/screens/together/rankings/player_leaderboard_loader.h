// The rankings of players; also those of one day, whose boards have types of their own.
#pragma once

#include <string>
#include <vector>

#include "records/net/contest.h"
#include "screens/together/rankings/leaderboard_loader.h"

namespace vorn {

// On a button that leaves only the players of one faction, or without a faction all.
class FactionFilter : public Component {
 public:
  const std::string& FactionId() const { return factionId_; }
  void SetChosen(bool chosen);

  void Declare(Settings& settings) override;

 private:
  std::string factionId_;
  Handle<SceneObject> whenChosen_;
};

class PlayerLeaderboardLoader : public LeaderboardLoader<model::PlayerLeaderBoardItemTO> {
 public:
  // Of the rows that have come. An empty id stands for all.
  void SetSelectedFaction(const std::string& factionId);

  void ContinueBoard(const model::LeaderboardDataTO& top) override;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void SendNextRequest(LeaderboardPage page) override;
  bool ShowItem(const model::PlayerLeaderBoardItemTO& item) const override;
  void Fill(LeaderboardItem& cell, const model::PlayerLeaderBoardItemTO& item,
            int32_t positionIndex) override;
  std::string TrackingTag() const override;

  void ShowOwnRow(const model::LeaderboardDataTO& board);
  void MarkFilters();

  std::vector<Handle<FactionFilter>> factionFilters_;
  std::string selectedFactionId_;
};

}  // namespace vorn
