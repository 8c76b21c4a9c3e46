// How strong the opponents of a battle zone are for the user, and how hard he will find them.
#pragma once

#include "records/forward.h"

namespace vorn {

class UserProfile;

namespace BattleZoneUtils {

// The recommended power of the zone or, without one, an estimate by its weakest opponents and the
// user's skill: a multiple of 25. It is 0 for null.
float GetPower(const config::BattleZoneTemplate* zone, const UserProfile& user);

// Of a battle that asks for this power: with `useMax` for the strongest squad that the user could
// field, else for the one he has chosen. Null, and logged, when the config has no band for it.
const config::BattleDifficultyTemplate* GetDifficulty(float power, const UserProfile& user,
                                                      bool useMax);

}  // namespace BattleZoneUtils
}  // namespace vorn
