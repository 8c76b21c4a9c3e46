/*
 * Enqueues the requests for harvesting raid tokens and for starting a raid with some, and applies
 * each to the user's profile while its body is built, without waiting for the server.
 */
#include "net/commands/raids/raid_token_commands.h"

#include "model/context/analytics.h"
#include "model/context/player_actions.h"
#include "model/events/raid_tokens.h"
#include "net/online_state.h"

namespace vorn {

void HarvestRaidTokensCommand::TryCreateAndEnqueue(OnlineState& online) {
  if (!online.OnlineAndReady() || !online.HasProfile()) return;
  const auto harvest = GetRaidTokenHarvest(online.User());
  if (!harvest) return;
  online.Enqueue(ReqRepType::HarvestAllianceRaidTokens, [&](VornServiceReq& req) {
    // One harvest, worked out beforehand, goes into the request, the profile and analytics, so the
    // three agree.
    req.harvestAllianceRaidTokens = *harvest;
    ApplyRaidTokenHarvest(online.User(), *harvest);
    TrackCollected(online.Context(), "AllianceRaidToken",
                   {config::ResourceType::AllianceRaidToken, harvest->harvested});
  });
}

void StartNewRaidEventCommand::CreateAndEnqueue(OnlineState& online, const std::string& eventId,
                                                int32_t seededTokens) {
  online.Enqueue(ReqRepType::StartNewRaidEvent, [&](VornServiceReq& req) {
    UserProfile& user = online.User();
    // Has to come first: the harvest time sent below is read from the profile as this leaves it.
    PlayerActions().StartNewRaidEvent(user, eventId, seededTokens);
    req.startNewRaidEvent.Ensure() = {
        .eventId = eventId,
        .raidTokenSeedAmount = seededTokens,
        .raidTokenHarvestTime = user.profileExtra.allianceRaidTokenHarvestTime};
  });
}

}  // namespace vorn
