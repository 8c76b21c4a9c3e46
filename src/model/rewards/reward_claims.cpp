/*
 * Carries out what taking a reward does to the user: the effect itself comes from the user's
 * records or inventory, and the bookkeeping around it is done here. ClaimReward and StashReward
 * both end in MarkAsClaimed, which sets the flag and reports the event. Currency that came from a
 * chest is added to the statistics both on a direct claim and on use from the inventory. Duplicate
 * troops and tutorial gifts take paths of their own, without a RewardTO.
 */
#include "model/rewards/reward_claims.h"

#include <utility>
#include <vector>

#include "config/game_data.h"
#include "config/operations/resources.h"
#include "config/operations/rewards.h"
#include "foundation/collections/lists.h"
#include "model/army/troops/player_troops.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_inventory.h"
#include "model/rewards/user_records.h"
#include "records/net/envelope.h"

namespace vorn {
namespace {

// Null for a reward of another kind.
const config::Resource* GetCurrency(const config::BaseReward* reward) {
  const auto* currency = veskel::As<config::CurrencyReward>(reward);
  return currency ? currency->resource.get() : nullptr;
}

// Counts only currency whose source is a chest and whose resource template names a statistic for
// it; anything else passes through without effect.
void CountCurrencyFromChest(UserProfile& user, const config::BaseReward* reward) {
  const config::Resource* currency = GetCurrency(reward);
  if (!currency || reward->sourceType != config::RewardSourceType::Chest) return;
  const auto* kind = GetResourceTemplateByType(user.Context().Data(), currency->type);
  if (!kind || kind->chestStatId_id.empty()) return;
  user.Stats().AddStat(kind->chestStatId_id, currency->amount);
}

// Only stones and alliance raid tokens have a harvest time to reset; for other types the profile
// stays as it is.
void RestartRegeneration(UserProfile& user, config::ResourceType type, int64_t now) {
  if (type == config::ResourceType::Stones) user.profileExtra.stonesHarvestTime = now;
  if (type == config::ResourceType::AllianceRaidToken) {
    user.profileExtra.allianceRaidTokenHarvestTime = now;
  }
}

void MarkAsClaimed(UserProfile& user, commands::RewardTO& reward,
                   std::string_view duplicateTroopId) {
  reward.claimed = true;
  TrackEvent(user.Context(), "reward.receive",
             GetAwardEventParameters(reward.rewardTemplate.get(), duplicateTroopId));
}

}  // namespace

RewardResults ClaimReward(UserProfile& user, commands::RewardTO& reward, int64_t nowMs,
                          std::string_view duplicateTroopId) {
  const config::BaseReward* content = reward.rewardTemplate.get();
  const RewardResults results = content ? user.Records().ApplyReward(*content) : RewardResults();
  // A chest counts as taken even if applying it did nothing. Anything else without effect leaves
  // here, before the statistics, harvest times and claimed flag are touched, so it can be claimed
  // again later.
  if (!results.applied && !veskel::As<config::ChestReward>(content)) return results;
  CountCurrencyFromChest(user, content);
  if (const auto* currency = GetCurrency(content)) RestartRegeneration(user, currency->type, nowMs);
  MarkAsClaimed(user, reward, duplicateTroopId);
  return results;
}

void StashReward(UserProfile& user, commands::RewardTO& reward) {
  user.Inventory().Add(reward.rewardTemplate);
  MarkAsClaimed(user, reward, {});
}

std::optional<RewardResults> ConsumeInventory(UserProfile& user,
                                              const veskel::Box<config::BaseReward>& reward) {
  const veskel::Box<config::BaseReward> consumed = reward;  // it may be the item's own
  const std::optional<RewardResults> results = user.Inventory().Consume(consumed);
  if (results) CountCurrencyFromChest(user, consumed.get());
  return results;
}

void PutBackChest(UserProfile& user, veskel::Box<config::BaseReward> chest) {
  // One item was consumed, so one goes back, whatever quantity the chest carried.
  if (auto* one = veskel::As<config::ChestReward>(chest.get())) one->quantity = 1;
  user.Inventory().Add(chest);
}

std::vector<veskel::Box<config::BaseReward>> GetRewardsForDuplicate(
    const UserProfile& user, const config::BaseReward& reward) {
  const config::TroopUpgradePath* line = user.Troops().FindDuplicate(reward);
  const auto& instead = user.Context().Data().duplicateRewards;
  if (!line || !instead) return {};

  // The last row for its stars that his castle has reached.
  const config::CastleLevelRewardSet* reached = nullptr;
  // Each matching row replaces the one before, so the rows must be in ascending order of castle
  // level. With rows for levels 1, 5 and 10, a castle of level 7 ends up with the row for 5; below
  // level 1 none matches and the result is empty.
  for (const config::StarLevelRewardSet* set : instead->defaultRewards()) {
    if (!set || std::cmp_not_equal(set->starLevel, line->troopStars)) continue;
    for (const config::CastleLevelRewardSet& row : set->castleLevelRewards) {
      if (std::cmp_less_equal(row.castleLevel, user.CastleLevel())) reached = &row;
    }
  }
  if (!reached) return {};
  return reached->duplicateRewards;
}

bool HasClaimedTutorialGift(const UserProfile& user, const config::TutorialGift& gift) {
  return Contains(user.claimedTutorialGiftIds, gift.id);
}

void ClaimTutorialGift(UserProfile& user, const config::TutorialGift& gift) {
  if (HasClaimedTutorialGift(user, gift)) return;
  // Noted before anything is given, so a second call for the same gift returns at the check above.
  user.claimedTutorialGiftIds.push_back(gift.id);
  std::vector<veskel::Box<config::BaseReward>> others = gift.rewards;
  // The predicate also does the work: it stashes each chest as it drops it from the copy. What
  // remains is applied at once, in one go.
  std::erase_if(others, [&user](const auto& reward) {
    if (!veskel::As<config::ChestReward>(reward.get())) return false;
    user.Inventory().Add(reward);
    return true;
  });
  user.Records().ApplyRewards(others);
}

}  // namespace vorn
