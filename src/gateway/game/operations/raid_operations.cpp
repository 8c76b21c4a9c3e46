// Raids: their tokens, and the attacks on their bases.
#include "gateway/game/battles/battle_gains.h"
#include "gateway/game/battles/battle_records.h"
#include "gateway/game/contests/raids.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "model/battle/battle_outcome.h"
#include "model/context/player_actions.h"
#include "model/events/raid_tokens.h"

namespace vorn {
namespace {

// Raid requests mostly go straight to the functions registered for them; joining an event,
// harvesting tokens and saving a battle are adapted here. Joining starts the event for the player
// and then sets the harvest time that his request names. Saving takes the active attack out of his
// account, applies the battle's outcome and gains to him, damages the base and records the battle.
// It therefore needs an attack that was put into the account before.
void JoinRaidEvent(ServedPlayer& player, const commands::ReqStartNewRaidEvent& start) {
  PlayerActions().StartNewRaidEvent(player.User(), start.eventId, start.raidTokenSeedAmount);
  player.User().profileExtra.allianceRaidTokenHarvestTime = start.raidTokenHarvestTime;
}

void SaveRaid(ServedPlayer& player, const VornServiceReq& request, VornServiceResp& response) {
  const commands::ReqSaveRaid& save = Operations::BodyOf(request.saveRaid);
  const model::BattleResultTO& result = Operations::BodyOf(save.battleResult);
  // Taking the attack out also clears it, so the same result sent again finds none and is turned
  // down by Require. The local variable keeps it alive for KeepBattle.
  const auto attack = std::exchange(player.account.activeAttack, nullptr);
  Require(attack && attack->battleId == result.battleId, "He isn't in that battle");
  // Must be read before the outcome is applied, since TakeBattleGains needs the stock as it was
  // before the battle.
  const std::vector<config::Resource> ownedBefore = player.User().resources.List();
  ApplyAttackOutcome(player.User(), result, {});
  TakeBattleGains(player.User(), ownedBefore, request);
  response.saveRaid = commands::RespSaveRaid{DamageRaidBase(player, save)};
  KeepBattle(player.Data(), player.account.battles, result, *attack, player.User().CastleLevel());
}

}  // namespace

void AddRaidOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  operations.Audit(ReqRepType::StartNewRaidEvent, &Req::startNewRaidEvent, JoinRaidEvent);
  operations.Audit(ReqRepType::HarvestAllianceRaidTokens, &Req::harvestAllianceRaidTokens,
                   [](ServedPlayer& player, const auto& harvest) {
                     ApplyRaidTokenHarvest(player.User(), harvest);
                   });
  operations.Answer(ReqRepType::LockRaidBase, &Req::lockRaidBase, &Resp::lockRaidBase,
                    LockRaidBase);
  operations.Audit(ReqRepType::UnlockRaidBase, &Req::unlockRaidBase, UnlockRaidBase);
  operations.Answer(ReqRepType::ScoutRaidBase, &Req::scoutRaidBase, &Resp::scoutRaidBase,
                    ScoutRaidBase);
  operations.Answer(ReqRepType::AttackRaidBase, &Req::attackRaidBase, &Resp::attackRaidBase,
                    AttackRaidBase);
  // Registered with Add, as SaveRaid needs the whole request for the gains and fills the response
  // itself.
  operations.Add(ReqRepType::SaveRaid, SaveRaid);
  operations.Answer(ReqRepType::AllianceRaidBaseStats, &Req::allianceRaidBaseStats,
                    &Resp::allianceRaidBaseStats, DescribeRaidBases);
}

}  // namespace vorn
