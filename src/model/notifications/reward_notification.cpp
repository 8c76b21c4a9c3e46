/*
 * Takes a granted reward into the player's records and decides what becomes of it. A reward that
 * is new and unclaimed is first offered to the screen that has set a handler; if that declines, it
 * is queued for its dialog, claimed or stashed, depending on its kind and source. The reward is
 * held by shared pointer, so the records, the queues and a pending claim can outlast the
 * notification.
 */
#include "model/notifications/reward_notification.h"

#include "config/operations/rewards.h"
#include "foundation/collections/lists.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/events/user_event_points_rewards.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_records.h"

namespace vorn {
namespace {

bool IsOfFinishedContest(const config::BaseReward& reward) {
  return reward.sourceType == config::RewardSourceType::PersonalTournamentReward ||
         reward.sourceType == config::RewardSourceType::EliteModeReward;
}

// Such a one can't be given. It stays with the server, which tells of it again at the next login.
bool IsUnknownToConfig(const config::BaseReward& reward) {
  const auto* troop = veskel::As<config::TroopUnlockReward>(&reward);
  const auto* troopXp = veskel::As<config::AdminTroopXpReward>(&reward);
  const auto* core = veskel::As<config::PowerCoreReward>(&reward);
  const auto* building = veskel::As<config::BuildingReward>(&reward);
  return (troop && !troop->troopUpgradePath()) || (troopXp && !troopXp->troopUpgradePath()) ||
         (core && !core->powerCoreTemplate()) || (building && !building->building());
}

// How the contest has ended waits in that queue already, and comes first.
void EnqueueBehindResult(UserProfile& user, const GrantedReward& reward) {
  // The closure shares the reward but only refers to the user, who must outlive the queue.
  user.QueueNonBattle([&user, reward] { user.Records().rewardQueue.Enqueue(reward); });
}

}  // namespace

void RewardNotification::OnAdded(NotificationPeriod period) {
  std::vector<GrantedReward>& recent = User().Records().recentRewards;
  // The manager drops repeats by the id of the message; this drops a second message that tells of
  // the same reward.
  if (Find(recent, [this](const GrantedReward& known) { return known->id == Payload().id; }))
    return;
  const auto reward = std::make_shared<commands::RewardTO>(Payload());
  recent.push_back(reward);
  // A claimed reward is still kept in `recent`, so that a later message about it is recognized,
  // but it is neither counted nor shown.
  if (reward->claimed) return;
  // A sync brings the counts of those that were earned before it.
  const config::BaseReward& record = *reward->rewardTemplate;
  if (period == NotificationPeriod::Live &&
      record.sourceType == config::RewardSourceType::PointsEvent) {
    User().EventPointsRewards().AddReward(record.sourceId, UnixMsToDateTime(reward->timestamp));
  }

  const auto handler = Context().Notifications().rewardHandler.lock();
  // The lock keeps the handler alive during the call. Without a handler, with an empty `handle`,
  // or when it returns false, the reward takes the usual way below.
  if (handler && handler->handle && handler->handle(reward)) return;
  if (IsUnknownToConfig(record)) return;
  if (!handler && IsFromSupplyDrop(Context().Data(), record)) {
    return User().Records().rewardQueue.Enqueue(reward);  // no screen is open that would show it
  }
  DefaultRewardHandler(reward);
}

// Tests from the special to the general: silent claims first, then finished contests, then
// whatever isn't from a supply drop, which waits for its dialog. Only supply drops reach the last
// two branches, where they are claimed or stashed.
void RewardNotification::DefaultRewardHandler(const GrantedReward& reward) {
  using config::RewardSourceType;
  const config::BaseReward& record = *reward->rewardTemplate;
  if (veskel::As<config::LeagueLevelReward>(&record) ||
      record.sourceType == RewardSourceType::TroopDonation) {
    Claim(reward);
  } else if (IsOfFinishedContest(record)) {
    EnqueueBehindResult(User(), reward);
  } else if (!IsFromSupplyDrop(Context().Data(), record)) {
    User().Records().rewardQueue.Enqueue(reward);
  } else if (!Context().IsFeatureEnabled(ClientFeatureType::CanStashSupplyDrop)) {
    Claim(reward);
  } else {
    // Where the player has the choice, the supply drop's own screen asks him.
    const RewardClaimMode mode = GetRewardClaimMode(Context(), &record);
    if (mode == RewardClaimMode::Claim) Claim(reward);
    if (mode == RewardClaimMode::Stash) Context().Actions().StashReward(User(), reward);
  }
}

void RewardNotification::Claim(const GrantedReward& reward) {
  const std::weak_ptr<const RewardHandler> handle = Context().Notifications().rewardHandler;
  const auto handler = handle.lock();
  std::function<void(const commands::VornServiceResp&)> onResponse;
  // The callback stays empty unless the screen asks for troop replies and this reward is a troop.
  if (handler && handler->onTroopUnlocked &&
      veskel::As<config::TroopUnlockReward>(reward->rewardTemplate.get())) {
    onResponse = [handle, reward](const commands::VornServiceResp& reply) {
      // The reply may come after the screen has closed. The closure holds a weak pointer, as a
      // strong one would keep the handler in force until then.
      if (const auto stillThere = handle.lock()) stillThere->onTroopUnlocked(reward, reply);
    };
  }
  Context().Actions().ClaimReward(User(), reward, std::move(onResponse));
}

}  // namespace vorn
