/*
 * Answers questions about a war's standings and applies changes to them, both the server's and
 * those that the client expects from its own attack. Nodes are won in the order of their side's
 * list, so a player's wins are also the index of his next node, and most questions about nodes
 * come down to comparing the two. For an attack, SpendStrike has to come before
 * ScorePointsForWinningNode, because the points depend on the strikes already counted. A later
 * player record from the server replaces what the client had worked out for him.
 */
#include "model/contests/war_progress.h"

#include <algorithm>
#include <iterator>

#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "foundation/text/markup.h"
#include "model/alliance/alliance.h"

namespace vorn {
namespace {

// The numbers are the server's and may be anything.
void AddWithinRange(int32_t& counter, int32_t amount) {
  // The sum is made in 64 bits, where two 32-bit numbers can't overflow, and only then brought
  // back into range.
  counter = Saturate(int64_t{counter} + amount);
}

// Side may be const or not, and the pointer found follows it; the change methods and the queries
// share the lookups that way.
template <class Side>
auto* FindSidePlayer(Side& side, std::string_view clide) {
  return Find(side.playerProgress, [clide](const auto& player) { return player.clide == clide; });
}

const WarProgress::Node* FindSideNode(const WarProgress::Side& side, std::string_view nodeId) {
  return Find(side.nodes, [nodeId](const auto& node) { return node.nodeId == nodeId; });
}

template <class Player>
auto* FindAttempts(Player& player, std::string_view nodeId) {
  return Find(player.progress, [nodeId](const auto& node) { return node.nodeId == nodeId; });
}

model::WarNodeProgressTO& GetOrAddAttempts(WarProgress::Player& player, std::string_view nodeId) {
  model::WarNodeProgressTO* node = FindAttempts(player, nodeId);
  if (!node) {
    // Adding an entry may move the others, so pointers into this player's progress don't survive
    // the call.
    node = &player.progress.emplace_back();
    node->nodeId = nodeId;
  }
  return *node;
}

template <class Match>
WarProgress::Players SelectPlayers(const WarProgress::Side& side, Match match) {
  WarProgress::Players players;
  for (const WarProgress::Player& player : side.playerProgress) {
    if (match(player)) players.push_back(&player);
  }
  return players;
}

}  // namespace

// ---- The alliances ----

bool WarProgress::IsOf(const Side& side, const Alliance& alliance) {
  if (!side.alliance) return false;
  // With an id on the side the names aren't compared at all. Without one, its name is put into the
  // quoted form before it is compared with the alliance's.
  return side.alliance->id.empty() ? AsQuoted(side.alliance->name) == alliance.Name()
                                   : side.alliance->id == alliance.Id();
}

const WarProgress::Side* WarProgress::GetProgressOfAlliance(std::string_view allianceId) const {
  return Find(sides_,
              [&](const Side& side) { return side.alliance && side.alliance->id == allianceId; });
}

const WarProgress::Side* WarProgress::GetRivalOf(std::string_view allianceId) const {
  // Takes the first side with another id. In a war of A and B the rival of A is B, but an alliance
  // that isn't in the war gets A, if that is listed first.
  return Find(sides_,
              [&](const Side& side) { return side.alliance && side.alliance->id != allianceId; });
}

const WarProgress::Side* WarProgress::GetLeader() const {
  if (sides_.empty()) return nullptr;
  // The comparison puts the better side first, so the minimum is the leader: of 30 points reached
  // at 100 and 30 at 200, the former. If the times are equal too, the side listed first leads.
  return &*std::ranges::min_element(sides_, [](const Side& a, const Side& b) {
    return a.points != b.points ? a.points > b.points : a.lastScoreChangeTS < b.lastScoreChangeTS;
  });
}

// ---- The nodes ----

const WarProgress::Side* WarProgress::FindSideOfNode(std::string_view nodeId) const {
  return Find(sides_, [nodeId](const Side& side) { return FindSideNode(side, nodeId) != nullptr; });
}

const WarProgress::Node* WarProgress::FindNode(std::string_view nodeId) const {
  const Side* side = FindSideOfNode(nodeId);
  return side ? FindSideNode(*side, nodeId) : nullptr;
}

int32_t WarProgress::FindNodeIndex(std::string_view nodeId) const {
  const Side* side = FindSideOfNode(nodeId);
  // FindSideNode points into the side's own vector, so the distance from its start is the index.
  return side ? static_cast<int32_t>(FindSideNode(*side, nodeId) - side->nodes.data()) : -1;
}

template <class Match>
WarProgress::Players WarProgress::SelectAtNode(std::string_view nodeId, Match match) const {
  // Only players of the side that attacks this node are considered, since wins count along that
  // side's list.
  const Side* side = FindSideOfNode(nodeId);
  if (!side) return {};
  const int32_t index = FindNodeIndex(nodeId);
  return SelectPlayers(*side, [&](const Player& player) { return match(player, index); });
}

WarProgress::Players WarProgress::GetPlayersAtNode(std::string_view nodeId) const {
  // A player with 2 wins has won the nodes 0 and 1 and stands at node 2.
  return SelectAtNode(nodeId,
                      [](const Player& player, int32_t index) { return player.wins == index; });
}

WarProgress::Players WarProgress::GetPlayersWonAtNode(std::string_view nodeId) const {
  return SelectAtNode(nodeId,
                      [](const Player& player, int32_t index) { return player.wins > index; });
}

WarProgress::Players WarProgress::GetPlayersFoughtAtNode(std::string_view nodeId) const {
  return SelectAtNode(nodeId, [nodeId](const Player& player, int32_t index) {
    // At the node where he stands, an entry shows that he has tried it. An entry for a node
    // further on doesn't count.
    return player.wins > index || (player.wins == index && FindAttempts(player, nodeId));
  });
}

std::vector<BattleReplayId> WarProgress::FindReplaysForNode(std::string_view nodeId) const {
  const Side* side = FindSideOfNode(nodeId);
  if (!side) return {};
  std::vector<BattleReplayId> replays;
  for (const Player& player : side->playerProgress) {
    const auto* attempts = FindAttempts(player, nodeId);
    // An entry that SpendStrike has added carries no battle id, so there is no replay to offer for
    // it.
    if (!attempts || attempts->lastBattleId.empty()) continue;
    replays.push_back({player.clide, attempts->lastBattleId, config::BattleType::BTWar});
  }
  return replays;
}

WarProgress::Players WarProgress::GetPlayersWhoFinished(const Side& side) {
  return SelectPlayers(side,
                       [&](const Player& player) { return player.wins == std::ssize(side.nodes); });
}

// ---- The players ----

const WarProgress::Node* WarProgress::FindNextNode(const Side& side, const Player& player) {
  // Wins may come from the server, so both ends are checked: a negative number would become a huge
  // index in the cast below.
  const bool hasNext = player.wins >= 0 && player.wins < std::ssize(side.nodes);
  return hasNext ? &side.nodes[static_cast<size_t>(player.wins)] : nullptr;
}

const WarProgress::Side* WarProgress::FindWarProgressOfPlayer(std::string_view clide) const {
  return Find(sides_, [clide](const Side& side) { return FindSidePlayer(side, clide) != nullptr; });
}

const WarProgress::Player* WarProgress::FindPlayerProgress(std::string_view clide) const {
  const Side* side = FindWarProgressOfPlayer(clide);
  return side ? FindSidePlayer(*side, clide) : nullptr;
}

const WarProgress::Player* WarProgress::FindPlayerProgress(std::string_view clide,
                                                           std::string_view allianceId) const {
  // Looks at this alliance's side alone, while the other overload takes the first side that has
  // the player.
  const Side* side = GetProgressOfAlliance(allianceId);
  return side ? FindSidePlayer(*side, clide) : nullptr;
}

int32_t WarProgress::GetNumberOfPointsForPlayer(std::string_view clide) const {
  const Player* player = FindPlayerProgress(clide);
  return player ? player->points : 0;
}

int32_t WarProgress::GetNumberOfStrikesRemainingForPlayer(std::string_view clide) const {
  const Player* player = FindPlayerProgress(clide);
  return player ? Saturate(strikeCap_ - player->strikes) : 0;
}

int32_t WarProgress::GetStrikesLeftForNode(const Player& player, std::string_view nodeId,
                                           bool isFought) const {
  const auto* node = FindAttempts(player, nodeId);
  // The entry for the node may lag behind the strikes during a fight, so the larger number counts.
  // With a cap of 5 and 3 strikes spent, a fought node without an entry leaves 2.
  const int32_t attempts = std::max(node ? node->attempts : 0, isFought ? player.strikes : 0);
  // The winning attack is given back: with a cap of 5, a node won at the second attempt leaves 5 +
  // 1 - 2 = 4, while two lost attempts leave 3.
  const int32_t back = node && node->state == model::WarNodeState::Won ? 1 : 0;
  return Saturate(strikeCap_ + back - attempts);
}

int32_t WarProgress::GetStrikesLeftForNextNode(const Side& side, const Player& player,
                                               bool isFought) const {
  const Node* next = FindNextNode(side, player);
  return GetStrikesLeftForNode(player, next ? next->nodeId : std::string_view(), isFought);
}

int32_t WarProgress::GetPossiblePointsRemainingForPlayer(std::string_view clide) const {
  const Side* side = FindWarProgressOfPlayer(clide);
  if (!side) return 0;
  // The side was found by this player, so the lookup can't fail.
  const Player& player = *FindSidePlayer(*side, clide);
  const Node* next = FindNextNode(*side, player);
  // His next attack is one strike beyond those spent. With a cap of 3, one strike spent and a node
  // of 100 points, it brings 100 * (3 - 2 + 1) = 200.
  return next ? PointsForWin(*next, player.strikes + 1) : 0;
}

int32_t WarProgress::GetPointsPlayerEarnedForNode(std::string_view clide,
                                                  std::string_view nodeId) const {
  const Player* player = FindPlayerProgress(clide);
  const Node* node = FindNode(nodeId);
  const auto* attempts = player && node ? FindAttempts(*player, nodeId) : nullptr;
  if (!attempts) return 0;
  // Either sign is enough: the state is set before CountBattle raises the wins, and the wins cover
  // an entry that isn't marked as won. Without an entry the strike isn't known, and the answer
  // above is 0.
  const bool isWon =
      attempts->state == model::WarNodeState::Won || FindNodeIndex(nodeId) < player->wins;
  return isWon ? PointsForWin(*node, attempts->attempts) : 0;
}

int32_t WarProgress::PointsForWin(const Node& node, int32_t strike) const {
  // With a cap of 3 and a node of 10 points, the strikes 1, 2 and 3 pay 30, 20 and 10. The product
  // is made in 64 bits before it is brought into range.
  return Saturate(int64_t{node.rewardPoints} * Saturate(strikeCap_ - strike + 1));
}

// ---- Changes ----

WarProgress::Player* WarProgress::FindPlayerToChange(std::string_view clide) {
  // The cast is allowed because sides_ isn't const and neither is this method; it saves a second
  // set of lookups.
  return const_cast<Player*>(FindPlayerProgress(clide));
}

bool WarProgress::UpdatePlayerProgress(const model::WarPlayerProgressUpdateTO& update) {
  auto* side = const_cast<Side*>(GetProgressOfAlliance(update.participantId));
  if (!side) return false;
  // The server sends the total, so it replaces the points instead of adding to them.
  side->points = update.pointsTotal;
  if (!update.playerProgress) return true;

  Player player = *update.playerProgress;
  std::vector<Player>& players = side->playerProgress;
  const auto old = std::ranges::find(players, player.clide, &Player::clide);
  if (old != players.end()) {
    // An update may come without the name, so the known one is kept; it has to be read before the
    // old entry is erased.
    if (player.name.empty()) player.name = old->name;
    players.erase(old);
  }
  // The player moves to the end of the list, so neither his index nor earlier pointers to players
  // of this side hold any more.
  players.push_back(std::move(player));
  return true;
}

void WarProgress::LoseMorale(std::string_view clide) {
  // Morale stops at 0: 3 becomes 2, while 0 and anything below it become 0.
  if (Player* player = FindPlayerToChange(clide)) player->morale = std::max(player->morale, 1) - 1;
}

void WarProgress::SpendStrike(std::string_view clide, std::string_view nodeId) {
  Player* player = FindPlayerToChange(clide);
  if (!player) return;
  // A strike counts twice, in the player's total and at the node: the total sets what a win pays,
  // the node's count what is shown for it later.
  AddWithinRange(player->strikes, 1);
  AddWithinRange(GetOrAddAttempts(*player, nodeId).attempts, 1);
}

void WarProgress::ScorePointsForWinningNode(std::string_view clide, std::string_view nodeId) {
  Player* player = FindPlayerToChange(clide);
  if (!player) return;
  if (const Node* node = FindNode(nodeId)) {
    // The strikes must already include this attack. With a cap of 3 and a node of 10 points, a win
    // with the first strike pays 30; at 0 strikes the same formula would give 40.
    AddWithinRange(player->points, PointsForWin(*node, player->strikes));
  }
  model::WarNodeProgressTO& attempts = GetOrAddAttempts(*player, nodeId);
  // A won node has taken at least one attempt, and GetPointsPlayerEarnedForNode works out its
  // points from this number.
  attempts.attempts = std::max(attempts.attempts, 1);
  attempts.state = model::WarNodeState::Won;
}

void WarProgress::CountBattle(std::string_view clide, bool won) {
  Player* player = FindPlayerToChange(clide);
  if (!player) return;
  // A further win also moves the player on to his next node, so each battle may be counted only
  // once.
  AddWithinRange(won ? player->wins : player->losses, 1);
  if (won) AddWithinRange(player->morale, 1);
}

}  // namespace vorn
