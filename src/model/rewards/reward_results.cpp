/*
 * Copies a placed building's id, position and start time into the claim data; without a building
 * the defaults stay.
 */
#include "model/rewards/reward_results.h"

#include "records/net/base_ops.h"

namespace vorn {

commands::RewardClaimDataTO RewardResults::PopulateToTO() const {
  commands::RewardClaimDataTO to;
  if (building) {
    to.buildingId = static_cast<uint32_t>(building->id);
    to.buildingPosition = building->position;
    to.startTime = DateTimeToUnixMs(building->workStartTime);
  }
  return to;
}

}  // namespace vorn
