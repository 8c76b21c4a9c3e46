// The troops that the user lacks, for the end of his lists.
#pragma once

#include "model/army/troops/troop_roster.h"

namespace vorn {

class UserProfile;

// One for each line of the faction that he could still get, those with most stars first. Of the
// other side only troops of two stars and more are on offer.
TroopList FindMissingTroops(UserProfile& user, const config::FactionConfig& faction);

}  // namespace vorn
