#include "model/rewards/reward_queue.h"

#include <algorithm>
#include <utility>

#include "config/operations/rewards.h"
#include "foundation/collections/lists.h"
#include "model/contests/user_contests.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/events/user_event_points.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_records.h"

namespace vorn {

using config::RewardSourceType;
using veskel::As;

namespace {

// Whether one dialog can show both.
bool RewardSharesDialog(const ModelContext& context, const config::BaseReward* a,
                        const config::BaseReward* b) {
  if (IsGift(a) || IsGift(b)) return CanCombineGifts(a, b);
  if (!a || !b || a->sourceType != b->sourceType) return false;
  const RewardClaimMode mode = GetRewardClaimMode(context, a);
  if (mode != GetRewardClaimMode(context, b)) return false;
  // What one battle of a campaign or one promo code brings comes together.
  const bool isAtOnce = a->sourceType == RewardSourceType::CampaignReward ||
                        a->sourceType == RewardSourceType::PromoCode;
  if (isAtOnce && a->sourceId == b->sourceId) return true;
  const auto standsAlone = [](const config::BaseReward* reward) {
    return As<config::TroopSparkReward>(reward) || As<config::TroopUnlockReward>(reward);
  };
  if (standsAlone(a) || standsAlone(b)) return false;
  return mode == RewardClaimMode::Stash || CanAggregateWithSource(a, b);
}

bool IsOfEvent(const config::BaseReward* reward) {
  return reward && (reward->sourceType == RewardSourceType::PointsEvent ||
                    reward->sourceType == RewardSourceType::PointsEventLeaderboard);
}

// What the player has just asked for is shown on the spot.
bool CanShowImmediate(const ModelContext& context, const config::BaseReward* reward) {
  if (!reward || !context.Ui().CanShowRewardsNow()) return false;
  if (context.Notifications().IsCurrentlyProcessing()) return false;
  return reward->sourceType == RewardSourceType::IAP ||
         reward->sourceType == RewardSourceType::Quest ||
         reward->sourceType == RewardSourceType::SrcDispatchMission;
}

}  // namespace

bool CanCombineGifts(const config::BaseReward* a, const config::BaseReward* b) {
  const auto* chest = As<config::ChestReward>(a);
  const auto* other = As<config::ChestReward>(b);
  return chest && other && chest->chestId_id == other->chestId_id && a->giftTag && b->giftTag &&
         a->giftTag->senderClide == b->giftTag->senderClide &&
         a->giftTag->senderMessage == b->giftTag->senderMessage;
}

void RewardQueue::Enqueue(GrantedReward reward) {
  const config::BaseReward* record = reward->rewardTemplate.get();
  const auto* found = Find(*waiting_, [this, record](const auto& waiting) {
    return RewardSharesDialog(context_, waiting->FirstReward(), record);
  });
  const auto collection = found ? *found : std::make_shared<RewardDialogCollection>();
  collection->AddReward(std::move(reward), GetRewardClaimMode(context_, record));
  EnqueueDialog(collection);
}

void RewardQueue::EnqueueNoClaim(const std::vector<veskel::Box<config::BaseReward>>& rewards,
                                 const std::vector<veskel::Box<config::BaseReward>>& duplicates) {
  const auto collection = std::make_shared<RewardDialogCollection>();
  const auto add = [&](const auto& each, RewardClaimMode mode) {
    for (const auto& reward : each) {
      if (!reward || As<config::PlayerXPReward>(reward.get())) continue;
      auto granted = std::make_shared<commands::RewardTO>();
      granted->rewardTemplate = reward;
      collection->AddReward(std::move(granted), mode);
    }
  };
  add(rewards, RewardClaimMode::NoClaim);
  add(duplicates, RewardClaimMode::Duplicate);
  if (!collection->Counts().empty()) EnqueueDialog(collection);
}

void RewardQueue::EnqueueDialog(std::shared_ptr<RewardDialogCollection> collection) {
  context_.Ui().PreloadRewards(*collection);
  if (CanShowImmediate(context_, collection->FirstReward())) {
    RemoveFirst(*waiting_, collection);
    context_.Ui().ShowRewards(std::move(collection), [] {});
    return;
  }
  if (Contains(*waiting_, collection)) return;

  const auto place = std::upper_bound(waiting_->begin(), waiting_->end(), collection,
                                      [](const auto& added, const auto& waiting) {
                                        return added->GetSortValue() > waiting->GetSortValue();
                                      });
  waiting_->insert(place, std::move(collection));
  // With more than one, the dialog before it brings up the next.
  if (waiting_->size() == 1) ServeLater(context_, waiting_);
}

void RewardQueue::ServeLater(ModelContext& context, std::weak_ptr<Collections> queue) {
  const auto serve = [&context, queue] {
    const std::shared_ptr<Collections> waiting = queue.lock();
    if (!context.user || !waiting || waiting->empty()) return;
    // How a league has ended comes before what it brought, and waits for the home base.
    if (context.user->Contests().HasUnshownLeagueChange()) {
      return context.Ui().QueueHomeBase([&context, queue] { Serve(context, queue); }, "");
    }
    // So does word of an event. What was bought meanwhile doesn't wait behind its prizes.
    if (IsOfEvent(waiting->front()->FirstReward()) &&
        context.user->EventPoints().HasWaitingPopUp()) {
      const auto prizes = waiting->front();
      waiting->erase(waiting->begin());
      const auto enqueueAnew = [&context, queue, prizes] {
        if (context.user && !queue.expired()) {
          context.user->Records().rewardQueue.EnqueueDialog(prizes);
        }
      };
      context.Ui().QueueHomeBase(enqueueAnew, "");
      return ServeLater(context, queue);
    }
    Serve(context, queue);
  };
  context.Ui().QueueNonBattle(serve, "", PlayerUi::Priority::Standard);
}

void RewardQueue::Serve(ModelContext& context, std::weak_ptr<Collections> queue) {
  const std::shared_ptr<Collections> waiting = queue.lock();
  if (!waiting || waiting->empty()) return;

  const auto show = [&context, queue, next = waiting->front()] {
    const std::shared_ptr<Collections> stillWaiting = queue.lock();
    if (!stillWaiting) return;
    const auto serveNext = [&context, queue] { ServeLater(context, queue); };
    if (RemoveFirst(*stillWaiting, next)) {
      context.Ui().ShowRewards(next, serveNext);
    } else {
      serveNext();  // this one was shown meanwhile
    }
  };
  context.Ui().QueueNonBattle(show, "", PlayerUi::Priority::Reward);
}

}  // namespace vorn
