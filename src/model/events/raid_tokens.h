// Raid tokens pay for attacks on raid bases. While a raid runs they come back one by one, up to a
// cap; the profile's `allianceRaidTokenHarvestTime` says until when they were collected.
#pragma once

#include <optional>

#include "records/net/battle_ops.h"

namespace vorn {

class UserProfile;

// Those that are due now; none when there is no whole one, or no room for it.
std::optional<commands::ReqHarvestAllianceRaidTokens> GetRaidTokenHarvest(const UserProfile& user);

// The clock has moved by the time at which the stock tells of its change.
void ApplyRaidTokenHarvest(UserProfile& user,
                           const commands::ReqHarvestAllianceRaidTokens& harvest);

}  // namespace vorn
