// Leagues and their wars: beginning one, attacking the rival's bases, and looking back.
#include "config/game_data.h"
#include "gateway/game/contests/league_result.h"
#include "gateway/game/contests/leagues.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

using AttackStatus = commands::RespAttackContestNode::AttackContestNodeStatus;

// What he attacks with the reply, if he may.
struct NodeTarget {
  AttackStatus status = AttackStatus::OK;
  // Filled in only when status is OK. Each refusal sets just the status, so that has to be checked
  // before this is dereferenced.
  std::optional<model::PlayerTO> defender = std::nullopt;
};

// The checks run from the general to the particular, and each relies on those before it: without a
// war there are no sides, and without sides no position. The client hears of the first one that
// fails.
NodeTarget FindNodeTarget(ServedPlayer& player, const std::string& nodeId) {
  if (!FindMembership(player)) return {AttackStatus::NotInAlliance};
  const std::optional<War> war = FindWar(player);
  if (!war) return {AttackStatus::AllianceNotInWar};
  if (!IsWarFought(player, player.nowMs)) return {AttackStatus::WarIsFinished};
  const auto sides = DescribeSides(player, *war, player.nowMs);
  const WarPosition position = FindPosition(sides, player.Clide());
  if (!position.progress) return {AttackStatus::WarProgressNotFound};
  // Only the base that is next in turn can be attacked. Naming another one of the same war also
  // gives ContestNodeNotFound.
  if (!position.next || position.next->nodeId != nodeId) return {AttackStatus::ContestNodeNotFound};
  // With three strikes allowed, a player who has used 0 to 2 may go on and one who has used 3 is
  // refused.
  if (std::cmp_greater_equal(position.progress->strikes, StrikesOf(*war))) {
    return {AttackStatus::TooManyStrikes};
  }
  auto defender = player.FindOther(position.next->clide);
  // A rival without a village layout has no base to attack, so he counts as not found.
  if (!defender || !defender->villageLayout) return {AttackStatus::RivalNotFound};
  return {AttackStatus::OK, std::move(defender)};
}

// Who is refused keeps his strike, and hears of it with the reply.
commands::RespAttackContestNode AttackNode(ServedPlayer& player,
                                           const commands::ReqAttackContestNode& request) {
  NodeTarget target = FindNodeTarget(player, request.contestNodeId);
  // This comes before an id is made or an attack is stored, so a refusal leaves an attack that was
  // offered earlier as it is.
  if (target.status != AttackStatus::OK) {
    TellOfOwnPart(player);
    return {.status = target.status};
  }
  const commands::PlayerToAttackTO attack{.battleId = player.MakeId("war"),
                                          .player = std::move(*target.defender),
                                          .villageSnapshotTimestamp = player.nowMs,
                                          .battleType = config::BattleType::BTWar};
  player.account.offeredAttack = attack;
  // Only the account's copy gets the setup. The reply goes without it, since the client has just
  // sent it.
  player.account.offeredAttack->initialBattleSetup = request.initialBattleSetup;
  return {.playerToAttack = attack};
}

// Without a player for an unknown one.
commands::RespScoutWarRival ScoutRival(ServedPlayer& player,
                                       const commands::ReqScoutWarRival& request) {
  std::optional<model::PlayerTO> rival = player.FindOther(request.clide);
  // FindOther leaves out the player himself, so his own base has to come from his record.
  if (request.clide == player.Clide()) rival = player.Store();
  if (!rival) return {};
  return {.player = ShowToVisitor(std::move(*rival))};
}

commands::RespGetWarProgress ShowWarProgress(ServedPlayer& player,
                                             const commands::ReqGetWarProgress&) {
  const std::optional<War> war = FindWar(player);
  // Unlike an attack, this doesn't ask whether the war is still being fought: as long as FindWar
  // finds one, its sides are shown. Without one the reply is empty.
  if (!war) return {};
  return {.warProgress = DescribeSides(player, *war, player.nowMs)};
}

}  // namespace

void AddWarOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  operations.Answer(ReqRepType::StartKingdomLeague, &Req::startKingdomLeague,
                    &Resp::startKingdomLeague, [](ServedPlayer& player, const auto& start) {
                      return StartLeague(player, start.contestTemplateId);
                    });
  operations.Audit(ReqRepType::ClaimAlliancePromotion, &Req::claimAlliancePromotion,
                   [](ServedPlayer& player, const auto&) { ClaimPromotion(player); });
  operations.Answer(ReqRepType::AttackContestNode, &Req::attackContestNode,
                    &Resp::attackContestNode, AttackNode);
  operations.Answer(ReqRepType::ScoutWarRival, &Req::scoutWarRival, &Resp::scoutWarRival,
                    ScoutRival);
  operations.Answer(ReqRepType::GetWarProgress, &Req::getWarProgress, &Resp::getWarProgress,
                    ShowWarProgress);
  operations.Answer(ReqRepType::GetRecentAllianceWars, &Req::getRecentAllianceWars,
                    &Resp::getRecentAllianceWars, [](ServedPlayer& player, const auto& request) {
                      // The history is that of the alliance named in the request, not one looked
                      // up from his membership.
                      return DescribeHistory(player, request.allianceId);
                    });
}

}  // namespace vorn
