// Battles against players and in campaigns, from the search to the replay. One is active from its
// start to its save, so that a client who comes back in between can go on with it.
#include <algorithm>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "gateway/game/battles/battle_gains.h"
#include "gateway/game/battles/battle_records.h"
#include "gateway/game/battles/matchmaking.h"
#include "gateway/game/contests/leagues.h"
#include "gateway/game/contests/tournaments.h"
#include "gateway/game/event_points.h"
#include "gateway/game/grants.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "model/battle/battle_outcome.h"
#include "model/battle/battle_payments.h"
#include "model/battle/ongoing_attack.h"
#include "model/context/player_actions.h"
#include "model/progress/user_campaign.h"
#include "model/rewards/user_records.h"

namespace vorn {
namespace {

using commands::PlayerToAttackTO;
using config::BattleType;
using model::BattleResultTO;

// ---- Before a battle ----

commands::RespFindPlayerToAttack OfferAttack(ServedPlayer& player,
                                             const commands::ReqFindPlayerToAttack& search) {
  // Without an opponent the earlier offer is cleared as well, and the response carries an empty
  // playerToAttack.
  const veskel::Box<PlayerToAttackTO> found = FindOpponent(player, search);
  player.account.offeredAttack = found;
  if (found) player.account.offeredAttack->initialBattleSetup = search.battleSetup;
  return {.playerToAttack = found};
}

// The group is looked up in the game's data first, then his progress in it is found or created,
// and the node is taken from that progress. An unknown group or node throws. The result refers to
// his own state, so what a caller writes to it stays.
PlayerCampaignNode& KnownNode(ServedPlayer& player, const std::string& groupId,
                              const std::string& nodeId) {
  const auto& group = Known(player.Data().GetCampaignGroupById(groupId), "campaign", groupId);
  return Known(player.User().Campaign().FindOrAddGroup(group).FindNode(nodeId), "node", nodeId);
}

void StartCampaignBattle(ServedPlayer& player, const commands::ReqStartCampaignBattle& start) {
  // An unknown node throws here, before the attack that was active is replaced.
  KnownNode(player, start.campaignGroupId, start.campaignNodeId).started = true;
  player.account.activeAttack = BeginCampaignAttack(start);
}

// An attack that was offered becomes the active one with the first step of its battle. Before that
// it has cost him nothing: he may never have heard of it.
PlayerToAttackTO& ActiveAttack(ServedPlayer& player, const std::string& battleId) {
  gateway::Account& account = player.account;
  // If "b7" is on offer, the first request that names "b7" moves it to activeAttack and empties
  // the offer. The next one finds no offer and goes straight to the active attack, so
  // BeginWarAttack runs once for an offer.
  if (account.offeredAttack && account.offeredAttack->battleId == battleId) {
    account.activeAttack = std::exchange(account.offeredAttack, nullptr);
    if (account.activeAttack->battleType == BattleType::BTWar) {
      BeginWarAttack(player, *account.activeAttack);
    }
  }
  PlayerToAttackTO* active = account.activeAttack.get();  // a campaign's battle has no id
  // Without an active attack, or with one of another id, this throws and the step is refused.
  return Known(active && active->battleId == battleId ? active : nullptr, "active battle",
               battleId);
}

void KeepPayment(ServedPlayer& player, const commands::ReqPayForBattle& payment) {
  // This comes first: a payment for a battle that he doesn't have throws before anything is spent.
  ActiveAttack(player, payment.battleId).paid = true;

  UserProfile& user = player.User();
  // At most one resource is taken as the cost, the first. An empty list means a battle without a
  // cost.
  const auto* cost = payment.spendResource.empty() ? nullptr : &payment.spendResource.front();
  ApplyBattlePayment(user, payment.battleType, cost);
  // The harvest times are taken over only with a cost, so a free battle leaves them as they are.
  if (!cost) return;
  user.profileExtra.stonesHarvestTime = payment.stoneHarvestTime;
  user.profileExtra.allianceRaidTokenHarvestTime = payment.allianceRaidTokenHarvestTime;
}

// ---- While it runs ----

void KeepStart(ServedPlayer& player, const commands::ReqRecordOngoingBattleStart& start) {
  // This may be the first step of the battle too, and then it is what makes the offer active.
  KeepBattleStart(ActiveAttack(player, start.battleId), start);
}

void KeepInputs(ServedPlayer& player, const commands::ReqRecordOngoingBattleInput& tick) {
  KeepBattleInputs(ActiveAttack(player, tick.battleId), tick);
}

// ---- After it ----

std::vector<config::Resource> SumStolen(const BattleResultTO& result) {
  // A result without a raidable part has nothing stolen, which is an ordinary case and no error.
  if (!result.raidable) return {};
  StoredResources stolen;
  for (const model::RaidableBuildingTO& building : result.raidable->buildings) {
    stolen.Add(building.stolen);
  }
  return stolen.List();
}

// For attacks outside wars. The stakes may be null, and then there is no chest even for a victory.
void GrantPrizesOfAttack(ServedPlayer& player, const BattleResultTO& result,
                         const PlayerToAttackTO& attack, const config::PVPBattleConfig* stakes) {
  if (result.attackerWon && stakes && stakes->chest()) GrantChest(player, *stakes->chest(), {});
  // The client reports the points, but the offer limits them: with 30 on offer, a report of 50
  // gives 30 and one of 12 gives 12.
  AddEventPoints(player, std::min(result.deltaEventPoints, attack.eventPointsOnWin));
  ScoreInTournament(player, result.attackerHonourChange);
}

void SaveAttack(ServedPlayer& player, const VornServiceReq& request, VornServiceResp&) {
  const commands::ReqSaveBattle& save = Operations::BodyOf(request.reqSaveBattle);
  const BattleResultTO& result = Operations::BodyOf(save.battleResult);
  // ActiveAttack returns a reference to what activeAttack holds, so the attack is moved out before
  // the next line empties it. With that gone, a second save of the same battle throws and can't
  // pay twice.
  const PlayerToAttackTO attack = std::move(ActiveAttack(player, result.battleId));
  player.account.activeAttack = nullptr;
  // Looked up while the player is still as he was in the battle, before the outcome is applied to
  // him.
  const config::PVPBattleConfig* stakes = FindStakes(player);
  const bool isOfWar = attack.battleType == BattleType::BTWar;

  // TakeBattleGains needs the stock from before the outcome. Taken any later, it would already
  // contain what the battle has changed.
  const std::vector<config::Resource> ownedBefore = player.User().resources.List();
  // What a victory or a defeat pays comes from the stored offer and not from the report. A war
  // attack doesn't advance the streak.
  ApplyAttackOutcome(player.User(), result,
                     {.stolen = SumStolen(result),
                      .resources = result.attackerWon ? attack.winResources : attack.lossResources,
                      .rewards = save.rewards,
                      .advancesStreak = !isOfWar});
  TakeBattleGains(player.User(), ownedBefore, request);

  // A war attack brings no chest, event points or tournament score. The other prizes are granted
  // after TakeBattleGains, so they stay out of its comparison.
  if (isOfWar) {
    FinishWarAttack(player, result.battleId, result.attackerWon);
  } else {
    GrantPrizesOfAttack(player, result, attack, stakes);
  }
  // Attacks of both kinds are kept, and FindReplay later searches the same list.
  KeepBattle(player.Data(), player.account.battles, result, attack, player.User().CastleLevel());
}

void SaveCampaignBattle(ServedPlayer& player, const VornServiceReq& request, VornServiceResp&) {
  const BattleResultTO& log =
      Operations::BodyOf(Operations::BodyOf(request.saveCampaignBattle).battleLog);
  // The empty id matches a campaign's battle, so an attack on a player that is still active makes
  // this throw.
  Require(ActiveAttack(player, "").campaignGroupId == log.campaignGroupId,
          "He fights in another campaign");
  player.account.activeAttack = nullptr;

  PlayerCampaignNode& node = KnownNode(player, log.campaignGroupId, log.campaignNodeId);
  // The node's rewards are for its first victory only. This has to be tested before
  // ApplyCampaignOutcome, which is given the node to change.
  if (log.attackerWon && !node.completed) {
    Grant(player, node.Template().winRewards,
          {config::RewardSourceType::CampaignReward, log.campaignNodeId});
  }
  // Taken after the grant, so that the node's rewards don't count as gains of the battle.
  const std::vector<config::Resource> ownedBefore = player.User().resources.List();
  ApplyCampaignOutcome(node, log, SumStolen(log));
  TakeBattleGains(player.User(), ownedBefore, request);
}

// Attacks on him whose losses the client has taken into account.
void KeepReconciliation(ServedPlayer& player, const commands::ReqReconcileAttacks& request) {
  UserProfile& user = player.User();
  for (commands::RespReplay& defence : player.account.defences) {
    BattleResultTO& battle = *defence.battleResult;
    // A defence that is already reconciled is skipped, so a repeated request doesn't record it
    // twice. Ids that match no defence are ignored.
    if (battle.reconciled || !Contains(request.battleIds, battle.battleId)) continue;
    user.Records().recentDefences.push_back(battle);
    battle.reconciled = true;
  }
  // This follows the loop because it works on the user, whose records now hold the new defences.
  PlayerActions().ReconcileAttacks(user);
}

// Also that of another player, who has shared it.
veskel::Box<commands::RespReplay> FindReplay(ServedPlayer& player,
                                             const commands::ReqReplay& request) {
  veskel::Box<commands::RespReplay> found;
  const auto search = [&](const gateway::Account& account) {
    // Both lists are searched, since a replay may show him as the attacker or as the defender.
    for (const auto* battles : {&account.battles, &account.defences}) {
      for (const commands::RespReplay& battle : *battles) {
        if (battle.battleResult->battleId == request.replayId) found = battle;
      }
    }
  };
  search(player.account);
  // The other accounts are gone through only if his own has no such battle. If none has it, the
  // empty box makes Answer decline the request.
  if (!found) player.Service().Ports().forEachAccount(search);
  return found;
}

}  // namespace

void AddBattleOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  operations.Answer(ReqRepType::FindPlayerToAttack, &Req::findPlayerToAttack,
                    &Resp::findPlayerToAttack, OfferAttack);
  operations.Audit(ReqRepType::StartCampaignBattle, &Req::startCampaignBattle, StartCampaignBattle);
  operations.Audit(ReqRepType::PayForBattle, &Req::payForBattle, KeepPayment);
  operations.Audit(ReqRepType::RecordOngoingBattleStart, &Req::recordOngoingBattleStart, KeepStart);
  operations.Audit(ReqRepType::RecordOngoingBattleInput, &Req::recordOngoingBattleInput,
                   KeepInputs);
  // The two saves are added as plain handlers because TakeBattleGains needs the whole request and
  // not just its body.
  operations.Add(ReqRepType::SaveBattle, SaveAttack);
  operations.Add(ReqRepType::SaveCampaignBattle, SaveCampaignBattle);
  operations.Audit(ReqRepType::ReconcileAttacks, &Req::reconcileAttacks, KeepReconciliation);
  operations.Answer(ReqRepType::Replay, &Req::replay, &Resp::replay, FindReplay);
}

}  // namespace vorn
