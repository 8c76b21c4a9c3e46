/*
 * Queues the player's steps on a combiner for the server and makes the same step on the local user
 * in one go. Starting an unlock, a level or a rank, and activating, are first checked with
 * CombinerSteps, and a refused step ends quietly with nothing queued. The filler then stamps the
 * request with the current time and passes that very time on to CombinerSteps, so both sides
 * reckon from the same moment. The fillers capture by reference and so rely on Enqueue running
 * them before it returns.
 */
#include "net/commands/army/combiner_commands.h"

#include "model/army/combiners/combiner.h"
#include "model/army/combiners/combiner_steps.h"
#include "net/online_state.h"
#include "records/config/entity.h"

namespace vorn {

void StartUnlockCombinerCommand::CreateAndEnqueue(OnlineState& online, const Combiner& combiner) {
  if (!CombinerSteps::CanUnlock(combiner)) return;
  online.Enqueue(ReqRepType::UnlockCombiner, [&](VornServiceReq& req) {
    auto& body = req.unlockCombiner.Ensure();
    body.combinerId = combiner.IdentityTemplate().id;
    body.startTime = online.NowMs();
    body.costs = combiner.IdentityTemplate().unlockCosts;
    CombinerSteps::StartUnlock(online.User(), combiner, UnixMsToDateTime(body.startTime));
  });
}

void PayToSkipUnlockCombinerCommand::CreateAndEnqueue(OnlineState& online,
                                                      const Combiner& combiner) {
  // Without a level record there is no unlock to finish, so there is nothing to pay for.
  if (!combiner.LevelTO()) return;
  online.Enqueue(ReqRepType::PayToSkipUnlockCombiner, [&](VornServiceReq& req) {
    auto& body = req.payToSkipUnlockCombiner.Ensure();
    body.combinerId = combiner.IdentityTemplate().id;
    body.skipAtTime = online.NowMs();
    // FinishUnlock both completes the unlock and returns its price, so it must run exactly once
    // for each request.
    body.cost =
        CombinerSteps::FinishUnlock(online.User(), combiner, UnixMsToDateTime(body.skipAtTime));
  });
}

void LevelUpCombinerCommand::CreateAndEnqueue(OnlineState& online, const Combiner& combiner) {
  if (!CombinerSteps::CanLevelUp(combiner)) return;
  online.Enqueue(ReqRepType::LevelUpCombiner, [&](VornServiceReq& req) {
    auto& body = req.levelUpCombiner.Ensure();
    body.combinerId = combiner.IdentityTemplate().id;
    body.startTime = online.NowMs();
    // Next level and costs are read before StartLevelUp touches the user, so they describe the
    // step being started. CanLevelUp has to rule out a missing next level, as the template is
    // dereferenced unchecked.
    body.upgradeToLevel = combiner.GetNextLevelTemplate()->level;
    body.costs = combiner.GetNextLevelTemplate()->costs;
    CombinerSteps::StartLevelUp(online.User(), combiner, UnixMsToDateTime(body.startTime));
  });
}

void FinishLevelUpCombinerCommand::CreateAndEnqueue(OnlineState& online, const Combiner& combiner) {
  online.Enqueue(ReqRepType::FinishLevelUpCombiner, [&](VornServiceReq& req) {
    auto& body = req.finishLevelUpCombiner.Ensure();
    body.combinerId = combiner.IdentityTemplate().id;
    body.finishTime = online.NowMs();
    body.cost =
        CombinerSteps::FinishLevelUp(online.User(), combiner, UnixMsToDateTime(body.finishTime));
  });
}

void RankUpCombinerCommand::CreateAndEnqueue(OnlineState& online, const Combiner& combiner) {
  if (!CombinerSteps::CanRankUp(combiner)) return;
  online.Enqueue(ReqRepType::RankUpCombiner, [&](VornServiceReq& req) {
    auto& body = req.rankUpCombiner.Ensure();
    body.combinerId = combiner.IdentityTemplate().id;
    body.startTime = online.NowMs();
    // The rank being aimed at, not the present one: a combiner with rating 2 sends 3.
    body.upgradeToRank = combiner.GetStarRating() + 1;
    body.costs = combiner.GetNextStarLevelTemplate()->costs;
    CombinerSteps::StartRankUp(online.User(), combiner, UnixMsToDateTime(body.startTime));
  });
}

void FinishRankUpCombinerCommand::CreateAndEnqueue(OnlineState& online, const Combiner& combiner) {
  online.Enqueue(ReqRepType::FinishRankUpCombiner, [&](VornServiceReq& req) {
    auto& body = req.finishRankUpCombiner.Ensure();
    body.combinerId = combiner.IdentityTemplate().id;
    body.finishTime = online.NowMs();
    const config::Resource price =
        CombinerSteps::FinishRankUp(online.User(), combiner, UnixMsToDateTime(body.finishTime));
    // A price of 0 leaves the cost unset in the request instead of sending a resource with amount
    // 0.
    if (price.amount > 0) body.cost = price;
  });
}

void ActivateCombinerLabCommand::CreateAndEnqueue(
    OnlineState& online, const config::CombinerActivationTemplate& activation,
    const Combiner* combiner) {
  // This check must turn a null combiner away, because the filler dereferences it.
  if (!CombinerSteps::CanActivate(combiner)) return;
  online.Enqueue(ReqRepType::ActivateCombinerLab, [&](VornServiceReq& req) {
    auto& body = req.activateCombinerLab.Ensure();
    body.combinerId = combiner->IdentityTemplate().id;
    body.activationTime = online.NowMs();
    const std::optional<config::Resource> price = CombinerSteps::Activate(
        online.User(), activation, combiner, UnixMsToDateTime(body.activationTime));
    // Activate may return no price; the cost then stays unset.
    if (price) body.cost = *price;
  });
}

}  // namespace vorn
