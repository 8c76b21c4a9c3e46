/*
 * Queues the requests for the player's own offers and brings the user's model in line with them.
 * The timelines and the free refill change the model in the same builder that fills the request,
 * without waiting for a reply. The recommended bundle changes it when the reply arrives. The
 * timelines first pass through a routine that waits for the curtain.
 */
#include "net/commands/offers/offer_commands.h"

#include <memory>
#include <utility>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "model/context/player_actions.h"
#include "model/offers/user_recommended_bundles.h"
#include "net/online_state.h"

namespace vorn {
namespace {

// The builder borrows `timers`, so the list has to live until the request is built.
void EnqueueTimelines(OnlineState& online, const std::vector<model::TimelineStatusTO>& timers) {
  online.Enqueue(ReqRepType::SetInAppPurchaseTimelines, [&](VornServiceReq& req) {
    req.setInAppPurchaseTimelines.Ensure().timers = timers;
    PlayerActions().SetInAppPurchaseTimelines(online.User(), timers);
  });
}

// The callback sends them itself, or newer ones could get ahead and be overwritten. The curtain may
// outlast the session, so it does so only while this routine lives.
FrameRoutine SendTimelinesWhenCurtainIsGone(OnlineState& online,
                                            std::vector<model::TimelineStatusTO> timers) {
  // Owned by the routine's frame, as `timers` is. Once the routine is destroyed the weak handle no
  // longer locks, and the callback stops before it touches either.
  const auto sent = std::make_shared<bool>(false);
  online.ports.whenCurtainReleased([&online, &timers, handle = std::weak_ptr(sent)] {
    const auto isSent = handle.lock();
    // The flag is set before the sending, so a second call of the callback sends nothing. It also
    // ends the loop below.
    if (isSent && !std::exchange(*isSent, true)) EnqueueTimelines(online, timers);
  });
  while (!*sent) co_await NextFrame();
}

void HandleRecommendation(UserRecommendedBundles& bundles,
                          const commands::RespMachineLearnedBundle* body) {
  using Result = commands::RequestMachineLearnedBundleResult;
  // A reply without a body counts as an error, and so does each result not named below. In the
  // second branch `body` is therefore never null.
  const Result result = body ? body->result : Result::ERROR;
  if (result == Result::REQUESTING) {
    Logger::InfoCh(LogChannels::IAPTimeline, "Server confirms, request in progress");
  } else if (result == Result::STILL_ON_PREVIOUS_BUNDLE) {
    Logger::InfoCh(LogChannels::IAPTimeline,
                   "Already assigned machine learned bundle, snycing details");
    bundles.SetBundleIdFromServer(body->currentRecommendedBundleId,
                                  body->currentRecommendedBundleIdStartTime);
  } else {
    Logger::InfoCh(LogChannels::IAPTimeline, "ERROR getting Machine Learned Bundle");
    bundles.OnErrorRecieved();
  }
}

}  // namespace

void SetInAppPurchaseTimelinesCommand::CreateAndEnqueue(
    OnlineState& online, const std::vector<model::TimelineStatusTO>& timers) {
  // The routine takes its own copy of the list, because it goes on after this call has returned.
  online.routines.Start(SendTimelinesWhenCurtainIsGone(online, timers));
}

void RequestMachineLearnedBundleCommand::Enqueue(OnlineState& online) {
  // The user is looked up when the reply arrives, not when the request is queued.
  const auto onResponse = [&online](const VornServiceResp& resp) {
    HandleRecommendation(online.User().RecommendedBundles(), resp.machineLearnedBundle.get());
  };
  online.Enqueue(ReqRepType::MachineLearnedBundle,
                 [](VornServiceReq& req) { req.machineLearnedBundle.Ensure(); },
                 {.onResponse = onResponse});
}

void FreeTopupCommand::CreateAndEnqueue(OnlineState& online) {
  online.Enqueue(ReqRepType::FreeTopup, [&](VornServiceReq& req) {
    auto& body = req.freeTopup.Ensure();
    body.resource = config::ResourceType::Stones;
    // Asks for the whole cap, not for the part that is missing from it.
    body.amount = static_cast<int32_t>(online.Data().Globals().stonesCap);
    PlayerActions().FreeTopup(online.User());
  });
}

}  // namespace vorn
