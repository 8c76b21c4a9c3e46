// What a battle that has ended does to the player who fought it. It takes no world, only the record
// of the battle, so that a server can do the same.
#pragma once

#include <span>
#include <vector>

#include "records/box.h"
#include "records/config/reward.h"
#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

class PlayerCampaignNode;
class UserProfile;

// What an attack brings beside what its record tells.
struct AttackGains {
  std::vector<config::Resource> stolen;     // without the world: GetRaidedResources of the record
  std::vector<config::Resource> resources;  // for the win, or for the defeat; may be negative
  std::vector<veskel::Box<config::BaseReward>> rewards;  // none for a defeat
  bool advancesStreak = false;                           // it is on the ladder of battle zones
};

// An attack on a player, on a node of a war or on the base of a raid.
void ApplyAttackOutcome(UserProfile& user, const model::BattleResultTO& result,
                        const AttackGains& gains);

// The node's rewards are not part of it: the server grants them.
void ApplyCampaignOutcome(PlayerCampaignNode& node, const model::BattleResultTO& result,
                          std::span<const config::Resource> stolen);

}  // namespace vorn
