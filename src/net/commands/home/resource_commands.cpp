/*
 * Enqueues what adds to the player's resources: harvests from buildings, battle stones and
 * purchases. Each builder fills the request and makes the same change locally, so the stock
 * doesn't wait for the answer. The two harvests go through HomeRequests and HomeEffects and are
 * then tracked; a purchase goes through PlayerActions.
 */
#include "net/commands/home/resource_commands.h"

#include "model/context/analytics.h"
#include "model/context/player_actions.h"
#include "net/online_state.h"
#include "sim/home/effects/home_effects.h"
#include "sim/home/effects/home_requests.h"
#include "sim/home/home_base.h"
#include "sim/host/battle_host.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"

namespace vorn {

void HarvestResourceCommand::CreateAndEnqueue(OnlineState& online,
                                              const ResourceHarvestEntity& producer) {
  if (!StandsInHomeBase(online.User(), producer.Entity())) return;
  online.Enqueue(ReqRepType::HarvestResource, [&](VornServiceReq& req) {
    req.harvestResource = HomeRequests::Harvest(producer);
    const commands::ReqHarvestResource& harvest = *req.harvestResource;
    // Logged before Apply, so that the last harvest time is the one from before this harvest.
    Logger::InfoCh(LogChannels::Comms, "Harvest resource:", harvest.harvested->amount,
                   Name(harvest.harvested->type),
                   "lastHarvestTime =", DateTimeToUnixMs(producer.LastHarvestTime()),
                   "harvestAt:", harvest.harvestTime);
    HomeEffects::Apply(online.User(), harvest);
    online.Host().Battle().InvalidateContext();
    // What is tracked is the amount in the request, under the id of the producing building's
    // template.
    TrackCollected(online.Context(), producer.Entity().TemplateAsBuilding()->id,
                   *harvest.harvested);
  });
}

void HarvestStonesCommand::TryCreateAndEnqueue(OnlineState& online) {
  // Mocked play is never online, but the player is to get his battle stones there as well.
  if (!online.HasProfile() || !(online.OnlineAndReady() || online.Mocked())) return;
  // Worked out before Enqueue, so that a step without a harvest puts no request in the queue. The
  // builder then sends and applies this same record.
  const auto harvest = HomeRequests::HarvestStones(online.User());
  if (!harvest) return;
  online.Enqueue(ReqRepType::HarvestStones, [&](VornServiceReq& req) {
    req.harvestStones = *harvest;
    HomeEffects::Apply(online.User(), *harvest);
    TrackCollected(online.Context(), "Stones", {config::ResourceType::Stones, harvest->harvested});
  });
}

void BuyResourceCommand::CreateAndEnqueue(OnlineState& online, const config::Resource& bought,
                                          const config::Resource& spent,
                                          const std::string& transactionId,
                                          const std::string& itemId) {
  online.Enqueue(ReqRepType::BuyResource, [&](VornServiceReq& req) {
    req.buyResource = commands::ReqBuyResource{.spendResource = spent, .purchaseResource = bought};
    // The two ids go only to PlayerActions; the request carries just what is spent and what is
    // bought.
    PlayerActions().BuyResource(online.User(), bought, spent, transactionId, itemId);
  });
}

}  // namespace vorn
