// The user's recent history, and the one place where a reward takes effect on the player.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/profile/player_component.h"
#include "model/rewards/reward_queue.h"
#include "model/rewards/reward_results.h"
#include "records/net/model.h"

namespace vorn {

// What has brought rewards that come by themselves.
struct RewardOrigin {
  config::RewardSourceType type = config::RewardSourceType::UnknownRewardSourceType;
  std::string_view id;
};

class UserRecords : public PlayerComponent {
 public:
  explicit UserRecords(PlayerProfile& profile);

  void PopulateFromTO(const model::PlayerTO& to) override;
  void PopulateToTO(model::PlayerTO& to) const override;

  // ---- Rewards ----
  // What his stores have no room for. It is lost only where the player has been asked.
  enum class Surplus : uint8_t { GoesToInventory, IsLost };

  // Not applied are chests, which the server opens, and what fails, such as an unknown troop.
  RewardResults ApplyReward(const config::BaseReward& reward,
                            Surplus surplus = Surplus::GoesToInventory);
  // Gives those that were applied. The server grants him the others, to be claimed.
  std::vector<veskel::Box<config::BaseReward>> ApplyRewards(
      const std::vector<veskel::Box<config::BaseReward>>& rewards, const RewardOrigin& origin = {});
  // They take effect at once; the player sees what came of it later.
  void Grant(const std::vector<veskel::Box<config::BaseReward>>& rewards,
             const RewardOrigin& origin);
  Event<const config::BaseReward&> rewardApplied;
  // By ApplyRewards; and by Grant for a troop that he has, in whose place he gets something else.
  Event<const veskel::Box<config::BaseReward>&, const RewardOrigin&> rewardLeftOut;

  RewardQueue rewardQueue;
  std::vector<GrantedReward> recentRewards;  // as they came from the server, the newest last

  // ---- Battles ----
  std::vector<model::BattleResultTO> recentAttacks;   // the user's own
  std::vector<model::BattleResultTO> recentDefences;  // in the order in which they became known

  // Ignores one that is known. The user's losses are settled at once.
  void AddDefenceBattle(model::BattleResultTO battleResult);

  int32_t GetAttackCountSinceTime(int64_t timestamp) const;  // [Unix ms]

  // The last defence since this was last asked, if the player should see it again; else null. For
  // when the home base opens. It holds until another one becomes known.
  const model::BattleResultTO* TryGetAutoReplayableDefence();

  int32_t battleStreak = 0;
  bool lastBattleWonInCurrentSession = false;

  // ---- The rest ----
  DateTime shieldExpiryTime = kMinDateTime;
  int64_t lastPollTime = 0;  // of the last news from the server [Unix ms]

  // The message of the day of the user's alliance, if the chat hasn't had it; else empty. The chat
  // has it from now on.
  std::string TakeNewMotd();

 private:
  RewardResults Apply(const config::BaseReward& reward, Surplus surplus);
  void ApplyCurrencyReward(const config::Resource& resource, Surplus surplus);
  int32_t AddRaidTokens(int32_t amount);
  RewardResults ApplyBuildingReward(const config::BuildingReward& reward);

  int64_t lastDefenceCheckTime_ = 0;  // [Unix ms]
  std::string lastMotd_;
};

}  // namespace vorn
