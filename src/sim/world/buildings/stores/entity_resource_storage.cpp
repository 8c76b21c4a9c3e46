/*
 * Moves a share of each stock to another owner: the amount leaves `resources`, joins `stolen_` and
 * is raised on the target owner. RecordFill comes last because it reads both stocks after the
 * move.
 */
#include "sim/world/buildings/stores/entity_resource_storage.h"

#include <algorithm>
#include <cmath>

#include "foundation/math/rounding.h"
#include "sim/battle/setups/world_session.h"
#include "sim/world/entity/entity_owner.h"

namespace vorn {

void EntityResourceStorage::TransferResourcePercent(float percent, EntityOwner& targetOwner) {
  for (size_t i = 0; i < resources.List().size(); ++i) {
    const config::ResourceType type = resources.List()[i].type;
    const int32_t stored = resources.List()[i].amount;
    // An empty stock raises no event, and RecordFill gets no total of zero to divide by.
    if (stored < 1) continue;
    // As a float a large stock may be more than it is.
    const int32_t amount =
        std::clamp(TruncateToInt(std::ceil(static_cast<float>(stored) * percent)), 0, stored);
    resources.Spend(type, amount);
    stolen_.Add(type, amount);
    targetOwner.resourceGained.Raise(type, amount);
    RecordFill(type, percent >= 1);
  }
}

void EntityResourceStorage::RecordFill(config::ResourceType type, bool always) {
  const int32_t left = resources.Get(type);
  const int64_t total = int64_t{left} + stolen_.Get(type);
  // With 700 left of 1000, 0.7 * 3 = 2.1 gives step 2, which is logged after the initial 3; at 600
  // left, 1.8 rounds to 2 again and stays silent.
  const int32_t step =
      RoundToEvenInt(static_cast<float>(left) / static_cast<float>(total) * kFillSteps);
  if (!always && step == lastReportedStep_) return;
  World().WorldSession().RecordLog("G{} {}/{}", Entity().Id(), stolen_.Get(type), total);
  lastReportedStep_ = step;
}

}  // namespace vorn
