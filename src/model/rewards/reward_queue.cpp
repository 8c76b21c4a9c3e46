/*
 * Decides which rewards share a dialog, in what order the dialogs come and when each may open.
 * Enqueue joins a reward to a waiting collection or starts a new one, and EnqueueDialog shows it
 * on the spot or sorts it into waiting_. The first collection to wait starts ServeLater, which
 * holds back news-related prizes and passes on to Serve; the callback of each dialog shown there
 * calls ServeLater again. A collection stays in waiting_ until it is shown, so later rewards can
 * still join it.
 */
#include "model/rewards/reward_queue.h"

#include <algorithm>
#include <utility>

#include "config/operations/rewards.h"
#include "foundation/collections/lists.h"
#include "model/contests/user_contests.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/events/user_event_news.h"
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
  // One gift is enough to take this path, so a gift never shares a dialog with an ordinary reward.
  if (IsGift(a) || IsGift(b)) return CanCombineGifts(a, b);
  if (!a || !b || a->sourceType != b->sourceType) return false;
  const RewardClaimMode mode = GetRewardClaimMode(context, a);
  if (mode != GetRewardClaimMode(context, b)) return false;
  // The dialog's buttons are then for the quest that it reveals.
  if (As<config::SwitchReward>(a) || As<config::SwitchReward>(b)) return false;
  // What one battle of a campaign or one promo code brings comes together.
  const bool isAtOnce = a->sourceType == RewardSourceType::CampaignReward ||
                        a->sourceType == RewardSourceType::PromoCode;
  // This comes before the check for troops, so a troop may share a dialog with the rest of the
  // same battle or code, provided that the claim modes agree.
  if (isAtOnce && a->sourceId == b->sourceId) return true;
  const auto standsAlone = [](const config::BaseReward* reward) {
    return As<config::TroopSparkReward>(reward) || As<config::TroopUnlockReward>(reward);
  };
  if (standsAlone(a) || standsAlone(b)) return false;
  // Different items may be stashed together if their source type is the same. Claimed rewards
  // share a dialog only if they can be added up.
  return mode == RewardClaimMode::Stash || CanAggregateWithSource(a, b);
}

bool IsOfEvent(const config::BaseReward* reward) {
  return reward && (reward->sourceType == RewardSourceType::PointsEvent ||
                    reward->sourceType == RewardSourceType::PointsEventLeaderboard);
}

// What the player has just asked for is shown on the spot.
bool CanShowImmediate(const ModelContext& context, const config::BaseReward* reward) {
  // Even a purchase has to queue when the screen can't show rewards or notifications are still
  // being processed.
  if (!reward || !context.Ui().CanShowRewardsNow()) return false;
  if (context.Notifications().IsCurrentlyProcessing()) return false;
  return reward->sourceType == RewardSourceType::IAP ||
         reward->sourceType == RewardSourceType::Quest ||
         reward->sourceType == RewardSourceType::SrcDispatchMission;
}

}  // namespace

// Only chests with the same id combine, and both need a gift tag with the same sender and message,
// since one dialog can name just one of each.
bool CanCombineGifts(const config::BaseReward* a, const config::BaseReward* b) {
  const auto* chest = As<config::ChestReward>(a);
  const auto* other = As<config::ChestReward>(b);
  return chest && other && chest->chestId_id == other->chestId_id && a->giftTag && b->giftTag &&
         a->giftTag->senderClide == b->giftTag->senderClide &&
         a->giftTag->senderMessage == b->giftTag->senderMessage;
}

void RewardQueue::Enqueue(GrantedReward reward) {
  // Kept as a raw pointer because the reward is moved away below; the collection then holds the
  // shared reward that owns the record.
  const config::BaseReward* record = reward->rewardTemplate.get();
  const auto* found = Find(waiting_, [this, record](const auto& waiting) {
    return RewardSharesDialog(user_.Context(), waiting->FirstReward(), record);
  });
  const auto collection = found ? *found : std::make_shared<RewardDialogCollection>();
  collection->AddReward(std::move(reward), GetRewardClaimMode(user_.Context(), record));
  EnqueueDialog(collection);
}

void RewardQueue::EnqueueNoClaim(const std::vector<veskel::Box<config::BaseReward>>& rewards,
                                 const std::vector<veskel::Box<config::BaseReward>>& duplicates) {
  const auto collection = std::make_shared<RewardDialogCollection>();
  const auto add = [&](const auto& each, RewardClaimMode mode) {
    for (const auto& reward : each) {
      // Experience is left out, so a list of nothing else opens no dialog.
      if (!reward || As<config::PlayerXPReward>(reward.get())) continue;
      auto granted = std::make_shared<commands::RewardTO>();
      granted->rewardTemplate = reward;
      collection->AddReward(std::move(granted), mode);
    }
  };
  // Added first, so that they supply the first reward, which sets the dialog and its place. A
  // duplicate that aggregates with one of them joins its entry and takes on NoClaim.
  add(rewards, RewardClaimMode::NoClaim);
  add(duplicates, RewardClaimMode::Duplicate);
  if (!collection->Counts().empty()) EnqueueDialog(collection);
}

void RewardQueue::EnqueueDialog(std::shared_ptr<RewardDialogCollection> collection) {
  user_.Context().Ui().PreloadRewards(*collection);
  if (CanShowImmediate(user_.Context(), collection->FirstReward())) {
    // The collection may have been waiting already when this reward joined it. Left in the list,
    // it would be shown a second time.
    RemoveFirst(waiting_, collection);
    user_.Context().Ui().ShowRewards(std::move(collection), [] {});
    return;
  }
  // A collection that gained a reward keeps its place: the sort value depends on its first entry,
  // which additions don't change.
  if (Contains(waiting_, collection)) return;

  // The list runs from the highest value to the lowest, and equal values keep their order of
  // arrival. Into 96, 32, 11 a new 32 goes between 32 and 11.
  const auto place = std::upper_bound(waiting_.begin(), waiting_.end(), collection,
                                      [](const auto& added, const auto& waiting) {
                                        return added->GetSortValue() > waiting->GetSortValue();
                                      });
  waiting_.insert(place, std::move(collection));
  // With more than one, the dialog before it brings up the next.
  if (waiting_.size() == 1) ServeLater();
}

void RewardQueue::ServeLater() {
  user_.QueueNonBattle([this] {
    // The list can have been emptied between queuing and running, for instance by a dialog that
    // was shown at once.
    if (waiting_.empty()) return;
    // How a league has ended comes before what it brought, and waits for the home base.
    if (user_.Contests().HasUnshownLeagueChange()) {
      return user_.QueueHomeBase([this] { Serve(); });
    }
    // So does word of an event. What was bought meanwhile doesn't wait behind its prizes.
    if (IsOfEvent(waiting_.front()->FirstReward()) &&
        user_.EventNews().HasWordBefore(*waiting_.front()->Counts().front().rewards.front())) {
      // The prizes leave the list and are enqueued afresh at the home base, where they are sorted
      // in again. Serving then goes on with whatever is next, so the chain doesn't stall on them.
      const auto prizes = waiting_.front();
      waiting_.erase(waiting_.begin());
      user_.QueueHomeBase([this, prizes] { EnqueueDialog(prizes); });
      return ServeLater();
    }
    Serve();
  });
}

void RewardQueue::Serve() {
  if (waiting_.empty()) return;
  // Holds its own share of the collection, which therefore survives even if it is removed from the
  // list before this runs.
  const auto show = [this, next = waiting_.front()] {
    const auto serveNext = [this] { ServeLater(); };
    // Removal happens only now, at the moment of showing, and its result tells whether the
    // collection was still waiting. Either way serveNext keeps the queue moving.
    if (RemoveFirst(waiting_, next)) {
      user_.Context().Ui().ShowRewards(next, user_.WhileAlive(serveNext));
    } else {
      serveNext();  // this one was shown meanwhile
    }
  };
  user_.QueueNonBattle(show, {}, PlayerUi::Priority::Reward);
}

}  // namespace vorn
