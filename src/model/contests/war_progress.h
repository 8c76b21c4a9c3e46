// How a war between two alliances stands. Each member attacks the rival's bases, the nodes, in a
// fixed order and with a limited number of strikes; a win is worth more the more strikes are left.
#pragma once

#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

#include "model/profile/battle_replay_id.h"
#include "records/net/contest.h"

namespace vorn {

class Alliance;

// What isn't found gives null, 0 or an empty list. The pointers last until the next change: whoever
// needs a player or a node for longer keeps its id.
class WarProgress {
 public:
  using Side = model::WarProgressItemTO;  // an alliance, its players and the nodes they attack
  using Node = model::WarNodeTO;
  using Player = model::WarPlayerProgressTO;
  using Players = std::vector<const Player*>;

  explicit WarProgress(uint32_t strikeCap) : strikeCap_(strikeCap) {}

  int64_t GetStrikeCap() const { return strikeCap_; }  // the attacks that each player has

  // ---- The alliances ----
  const std::vector<Side>& Sides() const { return sides_; }
  // Two alliances may have one name, so that only serves where there is no id.
  static bool IsOf(const Side& side, const Alliance& alliance);
  const Side* GetProgressOfAlliance(std::string_view allianceId) const;
  const Side* GetRivalOf(std::string_view allianceId) const;
  // Of equal points, those that were reached first lead.
  const Side* GetLeader() const;

  // ---- The nodes ----
  const Node* FindNode(std::string_view nodeId) const;
  int32_t FindNodeIndex(std::string_view nodeId) const;  // among those of its side; -1 for none
  // Who have it to win next. No screen shows them yet, nor those who have won all.
  Players GetPlayersAtNode(std::string_view nodeId) const;
  static Players GetPlayersWhoFinished(const Side& side);
  Players GetPlayersWonAtNode(std::string_view nodeId) const;
  Players GetPlayersFoughtAtNode(std::string_view nodeId) const;
  // Each player's last attack on it.
  std::vector<BattleReplayId> FindReplaysForNode(std::string_view nodeId) const;

  // ---- The players ----
  static const Node* FindNextNode(const Side& side, const Player& player);  // null once he has all
  const Player* FindPlayerProgress(std::string_view clide) const;
  const Player* FindPlayerProgress(std::string_view clide, std::string_view allianceId) const;
  const Side* FindWarProgressOfPlayer(std::string_view clide) const;
  int32_t GetNumberOfPointsForPlayer(std::string_view clide) const;
  int32_t GetNumberOfStrikesRemainingForPlayer(std::string_view clide) const;
  // A win doesn't count as spent. Where he fights now, an attack spends its strike as it begins.
  int32_t GetStrikesLeftForNode(const Player& player, std::string_view nodeId, bool isFought) const;
  int32_t GetStrikesLeftForNextNode(const Side& side, const Player& player, bool isFought) const;
  // What his next attack brings if he wins it.
  int32_t GetPossiblePointsRemainingForPlayer(std::string_view clide) const;
  int32_t GetPointsPlayerEarnedForNode(std::string_view clide, std::string_view nodeId) const;

  // ---- What the server tells ----
  void SetSides(std::vector<Side> sides) { sides_ = std::move(sides); }
  // False, and nothing changes, for an alliance that isn't in the war.
  bool UpdatePlayerProgress(const model::WarPlayerProgressUpdateTO& update);

  // ---- What the client expects of an attack, until the server tells ----
  void LoseMorale(std::string_view clide);
  void SpendStrike(std::string_view clide, std::string_view nodeId);
  void ScorePointsForWinningNode(std::string_view clide, std::string_view nodeId);
  void CountBattle(std::string_view clide, bool won);

 private:
  const Side* FindSideOfNode(std::string_view nodeId) const;
  template <class Match>
  Players SelectAtNode(std::string_view nodeId, Match match) const;
  Player* FindPlayerToChange(std::string_view clide);
  // What a node pays when it is won with that strike, counted from 1.
  int32_t PointsForWin(const Node& node, int32_t strike) const;

  int64_t strikeCap_;
  std::vector<Side> sides_;
};

}  // namespace vorn
