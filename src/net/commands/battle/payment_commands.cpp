/*
 * Applies a payment to the user's profile and queues the request that reports it. The battle
 * payments share one helper, to which each entry point gives its battle type and what identifies
 * the battle; skipping a troop's return has a request of its own. In both, the profile is changed
 * inside the callback that fills the request, so a battle payment can report the state after
 * spending.
 */
#include "net/commands/battle/payment_commands.h"

#include <utility>

#include "config/operations/resources.h"
#include "model/battle/battle_payments.h"
#include "model/context/analytics.h"
#include "model/progress/user_campaign.h"
#include "net/online_state.h"

namespace vorn {
namespace {

using config::BattleType;
using config::Resource;

void EnqueuePayment(OnlineState& online, commands::ReqPayForBattle payment, const Resource* cost) {
  // ApplyBattlePayment runs for a free battle too, whose request then goes out without
  // spendResource. The callback holds `payment` by reference and moves from it at the end, so it
  // counts on being run once, before this function returns.
  online.Enqueue(ReqRepType::PayForBattle, [&](VornServiceReq& req) {
    UserProfile& user = online.User();
    ApplyBattlePayment(user, payment.battleType, cost);
    if (HasCost(cost)) {
      payment.spendResource = {*cost};
      // Spending from a full stock has set these clocks going.
      payment.stoneHarvestTime = user.profileExtra.stonesHarvestTime;
      payment.allianceRaidTokenHarvestTime = user.profileExtra.allianceRaidTokenHarvestTime;
    }
    req.payForBattle = std::move(payment);
  });
}

}  // namespace

void PayForBattleCommand::EnqueueForPvP(OnlineState& online, const std::string& battleId,
                                        const Resource* cost) {
  EnqueuePayment(online, {.battleId = battleId, .battleType = BattleType::BTPvP}, cost);
}

void PayForBattleCommand::EnqueueForPointEvent(OnlineState& online, const std::string& battleId,
                                               const Resource* cost) {
  EnqueuePayment(online, {.battleId = battleId, .battleType = BattleType::BTPointEvent}, cost);
}

void PayForBattleCommand::EnqueueForWarNode(OnlineState& online, const std::string& battleId,
                                            const Resource* cost) {
  EnqueuePayment(online, {.battleId = battleId, .battleType = BattleType::BTWar}, cost);
}

void PayForBattleCommand::EnqueueForAllianceRaid(OnlineState& online, const std::string& battleId,
                                                 const Resource* cost) {
  EnqueuePayment(online, {.battleId = battleId, .battleType = BattleType::BTAllianceRaid}, cost);
}

// Unlike the other battle types, a free campaign battle returns early and queues nothing. No
// battle id is given; the group and node ids tell which battle is meant.
void PayForBattleCommand::EnqueueForCampaign(OnlineState& online, const PlayerCampaignNode& node) {
  const Resource* cost = node.GetCostToPlay();
  if (!HasCost(cost)) return;
  const model::CampaignBattleInfoTO battle{.campaignGroupId = node.Group().Template().id,
                                           .campaignNodeId = node.Template().id};
  EnqueuePayment(online, {.battleType = BattleType::BTCampaign, .campaignBattleInfo = battle},
                 cost);
}

void PayToSkipTroopReturnTimeCommand::CreateAndEnqueue(OnlineState& online,
                                                       const std::string& troopId,
                                                       const Resource* cost,
                                                       int64_t timeSkippedMs) {
  online.Enqueue(ReqRepType::PayToSkipTroopReturnTime, [&](VornServiceReq& req) {
    ApplySkipReturnTime(online.User(), troopId, cost);
    auto& skip = req.payToSkipTroopReturnTime.Ensure();
    skip.troopId = troopId;
    skip.timeSkipped = timeSkippedMs;
    // A null cost still sends the troop and the time skipped, but there is no spending to report
    // or track.
    if (!cost) return;
    skip.cost = *cost;
    TrackSpend(online.Context(), "ig.skip", *cost,
               {{"ig_item", troopId}, {"ig_item_group", "troop|returntime"}});
  });
}

}  // namespace vorn
