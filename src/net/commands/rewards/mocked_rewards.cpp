/*
 * Makes up rewards that would otherwise need a server. The subscriber takes what the records left
 * out and tries three cases in order: a chest is opened, a duplicate is replaced by other rewards,
 * and cores without ids get some and are granted again. It holds the user by reference, so the
 * subscription mustn't outlive him.
 */
#include "net/commands/rewards/mocked_rewards.h"

#include <algorithm>
#include <string>

#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/rewards/reward_claims.h"

namespace vorn {
namespace {

using veskel::As;
using RewardBox = veskel::Box<config::BaseReward>;

// Some time and a number make an id that no core has, also after a restart.
void MakeIds(const UserProfile& user, config::PowerCoreReward& cores) {
  static int64_t coresMade = 0;
  const std::string now = std::to_string(DateTimeToUnixMs(user.Context().Now()));
  // A quantity of 0 still makes one id. Ids of one call share the time and differ in the number.
  cores.powerCoreIds.resize(std::max(cores.quantity, 1u));
  for (std::string& id : cores.powerCoreIds) {
    id = "offline-" + now + "-" + std::to_string(++coresMade);
  }
}

}  // namespace

void OpenMockedChests(UserProfile& user, int32_t count, const RewardOrigin& origin) {
  config::CurrencyReward premium;
  premium.resource = config::Resource{config::ResourceType::Premium, 100};
  // A count of 3 gives three rewards of 100 each; 0 or less gives one.
  user.Records().Grant(std::vector<RewardBox>(std::max(count, 1), premium), origin);
}

Subscription GrantWhatIsLeftOut(UserProfile& user) {
  return user.Records().rewardLeftOut.Subscribe(
      [&user](const RewardBox& reward, const RewardOrigin& origin) {
        if (const auto* chests = As<config::ChestReward>(reward.get())) {
          return OpenMockedChests(user, chests->quantity, origin);
        }
        if (const auto instead = GetRewardsForDuplicate(user, *reward); !instead.empty()) {
          return user.Records().rewardQueue.EnqueueNoClaim(
              user.Records().ApplyRewards(instead, origin));
        }
        RewardBox granted = reward;
        auto* cores = As<config::PowerCoreReward>(granted.get());
        // Cores that have ids stop here too, which keeps the Grant below from coming round again
        // and again.
        if (!cores || !cores->powerCoreIds.empty()) return;  // the config lacks it
        MakeIds(user, *cores);
        user.Records().Grant({granted}, origin);
      });
}

}  // namespace vorn
