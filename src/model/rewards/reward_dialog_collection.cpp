/*
 * Decides how a granted reward is to be taken and groups equal rewards for one dialog.
 * GetRewardClaimMode picks between claiming at once and stashing; AddReward then files the reward
 * under the first entry that it can be aggregated with. The first entry speaks for the whole
 * collection: the choice of dialog and the sort value depend on it alone, so the order of adding
 * matters.
 */
#include "model/rewards/reward_dialog_collection.h"

#include <algorithm>
#include <iterator>

#include "config/entities/query_env.h"
#include "config/game_data.h"
#include "config/operations/resources.h"
#include "config/operations/rewards.h"
#include "foundation/collections/lists.h"
#include "model/context/model_context.h"
#include "records/config/ui.h"

namespace vorn {

using config::ResourceType;
using config::RewardSourceType;
using veskel::As;

bool IsGift(const config::BaseReward* reward) {
  return reward && reward->sourceType == RewardSourceType::Gift;
}

bool IsAllianceReward(const config::BaseReward* reward) {
  return As<config::AllianceLeagueProgressReward>(reward) ||
         As<config::AllianceLeagueLevelReward>(reward);
}

RewardClaimMode GetRewardClaimMode(const ModelContext& context, const config::BaseReward* reward) {
  if (As<config::ChestReward>(reward)) return RewardClaimMode::Stash;
  const auto* currency = As<config::CurrencyReward>(reward);
  // Currency without a resource has no type to judge by, so it is claimed like the other kinds
  // that aren't chests.
  if (!currency || !currency->resource) return RewardClaimMode::Claim;

  const auto stashIf = [](bool stash) {
    return stash ? RewardClaimMode::Stash : RewardClaimMode::Claim;
  };
  // With this feature on, the config decides for each reward and the rules by type below are not
  // reached.
  if (context.IsFeatureEnabled(ClientFeatureType::DataDriveCurrencyStash)) {
    return stashIf(currency->stashed);
  }
  const ResourceType type = currency->resource->type;
  if (!GetResourceTemplateByType(context.Data(), type)) return RewardClaimMode::Claim;
  // These two are stashed only when bought; from other sources they are claimed directly. They
  // return here, so the rule about caps doesn't apply to them.
  if (type == ResourceType::Stones || type == ResourceType::AllianceRaidToken) {
    return stashIf(reward->sourceType == RewardSourceType::IAP);
  }
  // Resources with a cap are stashed, those without one are claimed at once.
  return stashIf(HasCap(context.Data(), type));
}

void RewardDialogCollection::AddReward(GrantedReward reward, RewardClaimMode claimMode) {
  RewardCount* count = Find(counts_, [&reward](const RewardCount& known) {
    return CanAggregateWithSource(known.Template(), reward->rewardTemplate.get());
  });
  // The pointer found above is null here, so growing the vector leaves no stale pointer behind.
  // The reward is pushed right after, which keeps the entry from staying empty.
  if (!count) count = &counts_.emplace_back(RewardCount{claimMode, {}});
  count->rewards.push_back(std::move(reward));
}

const config::BaseReward* RewardDialogCollection::FirstReward() const {
  return counts_.empty() ? nullptr : counts_.front().Template();
}

const config::MavelAsset* RewardDialogCollection::GetDialogAsset(const QueryEnv& env) const {
  return env.GetSharedOrBaked([this](const GameData& data) {
    return IsGift() ? data.UIConfig().crystalGiftDialog() : data.UIConfig().rewardDialog();
  });
}

// Stashed collections rank above claimed ones: 64 is more than the highest claimed value, 32 for
// anything but currency. Gold has place 11, so it gives 11 when claimed and 75 when stashed; a
// stashed chest gives 96. A type that isn't listed gives -1, or 63 when stashed.
int32_t RewardDialogCollection::GetSortValue() const {
  if (counts_.empty()) return 0;
  const int32_t stash = counts_.front().claimMode == RewardClaimMode::Stash ? 64 : 0;
  const auto* currency = As<config::CurrencyReward>(FirstReward());
  if (!currency) return stash + 32;
  if (!currency->resource) return stash;

  // The most common ones last.
  constexpr ResourceType kOrder[] = {
      ResourceType::ShardPrime,    ResourceType::Premium,  ResourceType::Morale,
      ResourceType::ContestPoints, ResourceType::Onyx,     ResourceType::Platinum,
      ResourceType::Honour,        ResourceType::Stones,   ResourceType::AllianceRaidToken,
      ResourceType::Spark,         ResourceType::Kelmite,  ResourceType::Gold,
      ResourceType::Alloy,         ResourceType::PlayerXp,
  };
  const auto* place = std::find(std::begin(kOrder), std::end(kOrder), currency->resource->type);
  return stash + (place == std::end(kOrder) ? -1 : static_cast<int32_t>(place - kOrder));
}

}  // namespace vorn
