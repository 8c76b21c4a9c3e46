/*
 * Sends the player's claims, and applies them to his profile inside the builder of the request, so
 * that body and profile come from the same step and don't wait for the server. Two helpers serve
 * both forms of claim: BuildClaim fills the body and HandleClaim treats the answer. The other
 * commands are enqueued without a handler. Builders hold references to their arguments, which must
 * therefore last until the builder has run.
 */
#include "net/commands/rewards/reward_commands.h"

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "model/context/player_actions.h"
#include "model/notifications/notifications_manager.h"
#include "model/rewards/reward_claims.h"
#include "net/client/refusal.h"
#include "net/online_state.h"

namespace vorn {
namespace {

BuildRequest BuildClaim(OnlineState& online, commands::RewardTO& reward,
                        std::string_view duplicateTroopId) {
  return [&online, &reward, duplicateTroopId](VornServiceReq& req) {
    auto& body = req.claimReward.Ensure();
    body.rewardId = reward.id;
    body.harvestTime = online.NowMs();
    // Uses the time just put in the body, so that profile and server reckon with the same moment.
    body.data =
        ClaimReward(online.User(), reward, body.harvestTime, duplicateTroopId).PopulateToTO();
  };
}

CommandHandlers HandleClaim(OnlineState& online,
                            std::function<void(const VornServiceResp&)> onResponse = {}) {
  CommandHandlers handlers;
  // Copies the callback, and so must stand before the next line, which moves it away. Offline it
  // gets an empty reply.
  if (onResponse) handlers.onOffline = [onResponse] { onResponse({}); };
  handlers.onResponse = [&online, onResponse = std::move(onResponse)](const VornServiceResp& resp) {
    if (onResponse) {  // who asks for it shows what he has won, whatever the answer
      // Raised before the callback, which runs in either case.
      if (WasRefused(resp)) online.stepRefused.Raise();
      onResponse(resp);
    }
    // A reply may lack the claim's part; then there are no duplicates to tell of.
    if (!resp.claimReward) return;
    for (const auto& notification : resp.claimReward->duplicateRewardNotifications) {
      online.Context().Notifications().Add(notification, NotificationPeriod::Live);
    }
  };
  return handlers;
}

}  // namespace

void ClaimRewardCommand::CreateAndEnqueue(OnlineState& online, commands::RewardTO& reward,
                                          std::string_view duplicateTroopId) {
  // No caller waits for this one, so HandleClaim gets no callback and just passes on the
  // notifications for duplicates.
  online.Enqueue(ReqRepType::ClaimReward, BuildClaim(online, reward, duplicateTroopId),
                 HandleClaim(online));
}

VornServiceResult ClaimRewardCommand::Request(
    OnlineState& online, commands::RewardTO& reward,
    std::function<void(const VornServiceResp&)> onResponse) {
  return online.Execute(ReqRepType::ClaimReward, BuildClaim(online, reward, {}),
                        HandleClaim(online, std::move(onResponse)));
}

void StashRewardCommand::CreateAndEnqueue(OnlineState& online, commands::RewardTO& reward) {
  online.Enqueue(ReqRepType::StashReward, [&](VornServiceReq& req) {
    req.stashReward.Ensure().rewardId = reward.id;
    StashReward(online.User(), reward);
  });
}

void ConsumeInventoryCommand::CreateAndEnqueue(OnlineState& online,
                                               const veskel::Box<config::BaseReward>& reward) {
  online.Enqueue(ReqRepType::ConsumeInventory, [&](VornServiceReq& req) {
    auto& body = req.consumeInventory.Ensure();
    body.reward = reward;
    // May give nothing; the request still goes out then, without data.
    const std::optional<RewardResults> results = ConsumeInventory(online.User(), reward);
    if (results) body.data = results->PopulateToTO();
  });
}

void CompleteQuestCommand::CreateAndEnqueue(OnlineState& online,
                                            const config::QuestTemplate& quest) {
  online.Enqueue(ReqRepType::CompleteQuest, [&](VornServiceReq& req) {
    req.completeQuest.Ensure().questId = quest.id;
    PlayerActions().CompleteQuest(online.User(), quest);
  });
}

void ClaimTutorialGiftCommand::CreateAndEnqueue(OnlineState& online,
                                                const config::TutorialGift& gift) {
  // Tested before Enqueue, so a repeated call neither sends a request nor applies the gift again.
  if (HasClaimedTutorialGift(online.User(), gift)) {
    Logger::InfoCh(LogChannels::Actions, "Already claimed gift '" + gift.id + "'");
    return;
  }
  online.Enqueue(ReqRepType::ClaimTutorialGift, [&](VornServiceReq& req) {
    req.claimTutorialGift.Ensure().tutorialGiftId = gift.id;
    ClaimTutorialGift(online.User(), gift);
  });
}

}  // namespace vorn
