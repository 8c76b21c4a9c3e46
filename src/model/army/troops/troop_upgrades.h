// What the upgrades of a troop do to the user: their prices, their rewards and the new level. They
// are also among the PlayerActions where the rules begin them on their own account.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/time/date_time.h"
#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

class UserProfile;

// ---- In the workshop ----

// The level that a stage in this slot would lead to. Null when there is none, and with a warning
// when the slot isn't free, the user lacks the troop or it is in the workshop already.
const config::TroopTemplate* FindTroopStageTarget(const UserProfile& user,
                                                  const config::TroopTemplate& source,
                                                  int32_t slot);
// Nothing happens without such a level.
void StartUpgradeTroopStage(UserProfile& user, const config::TroopTemplate& source, int32_t slot,
                            DateTime now);

// Gives the level that the troop has reached; null when no stage was running.
const config::TroopTemplate* FinishTroopStage(UserProfile& user, const std::string& troopId);
// Gives what was paid.
config::Resource PayToSkipTroopStage(UserProfile& user, const std::string& troopId, DateTime now);

// ---- By experience ----

// `battle` is the one that earned it, if that is known.
void UpgradeTroopInstant(UserProfile& user, std::string troopId,
                         const model::BattleResultTO* battle = nullptr);

}  // namespace vorn
