// What equipping and fusing power cores does to the user, with the price.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/config/values.h"

namespace vorn {

class PowerCore;
class UserProfile;

// Both give what was paid. An id below 1, or an empty one, takes the core off.
std::vector<config::Resource> AssignPowerCoreToBuilding(UserProfile& user, const PowerCore& core,
                                                        int32_t buildingId);
std::vector<config::Resource> AssignPowerCoreToTroop(UserProfile& user, const PowerCore& core,
                                                     std::string troopUpgradePathId);

// Some cores go into another one; see PowerCore::GetCostsToAddXP for the figures.
struct PowerCoreFusion {
  std::vector<std::string> coresToFuse;  // their ids
  std::vector<config::Resource> costs;
  int32_t xpGained = 0;
  int32_t newLevel = 0;
};
void FusePowerCores(UserProfile& user, const PowerCore& target, const PowerCoreFusion& fusion);

}  // namespace vorn
