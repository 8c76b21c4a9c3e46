/*
 * Rebuilds the attacker's stock from what he owned before: first less what he spent, then plus
 * what the battle brought.
 */
#include "gateway/game/battles/battle_gains.h"

#include "model/profile/user_profile.h"

namespace vorn {

void TakeBattleGains(UserProfile& user, std::span<const config::Resource> ownedBefore,
                     const commands::VornServiceReq& save) {
  StoredResources owned;
  owned.Restore(ownedBefore);
  // Spending may go below zero for now, since the gains come only afterwards.
  owned.negativeAllowed = true;
  owned.Spend(save.preResources);
  owned.negativeAllowed = false;
  owned.Add(save.postResources);
  user.resources.Restore(owned.List());
}

}  // namespace vorn
