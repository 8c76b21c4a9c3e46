// The rewards that one dialog shows: equal ones together, with their number.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "records/net/notification.h"

namespace vorn {

class ModelContext;
struct QueryEnv;

bool IsGift(const config::BaseReward* reward);            // from another player
bool IsAllianceReward(const config::BaseReward* reward);  // for the player's alliance

// What happens to a reward when the player has seen it.
enum class RewardClaimMode : uint8_t {
  None,
  Claim,         // it goes into the player's stores
  Stash,         // it goes into the inventory, to be used later
  ClaimOrStash,  // the player chooses
  NoClaim,       // nothing: it has taken effect before
  Duplicate,     // nothing: he had that troop already, and something else comes in its place
};

RewardClaimMode GetRewardClaimMode(const ModelContext& context, const config::BaseReward* reward);

// A reward that the server granted. The dialog and the user's recent rewards hold the same one:
// what has been claimed in one place must not be claimed again in the other.
using GrantedReward = std::shared_ptr<commands::RewardTO>;

class RewardDialogCollection {
 public:
  struct RewardCount {
    RewardClaimMode claimMode;
    std::vector<GrantedReward> rewards;  // never empty

    const config::BaseReward* Template() const { return rewards.front()->rewardTemplate.get(); }
  };

  // The mode counts for the first of its kind.
  void AddReward(GrantedReward reward, RewardClaimMode claimMode);

  const std::vector<RewardCount>& Counts() const { return counts_; }
  const config::BaseReward* FirstReward() const;  // null for none
  bool IsGift() const { return vorn::IsGift(FirstReward()); }

  // The dialog that shows it; null when the config has none.
  const config::MavelAsset* GetDialogAsset(const QueryEnv& env) const;

  // Collections with a higher one are shown first.
  int32_t GetSortValue() const;

 private:
  std::vector<RewardCount> counts_;
};

}  // namespace vorn
