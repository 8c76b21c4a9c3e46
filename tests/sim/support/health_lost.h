// For tests that count damage.
#pragma once

#include "sim/world/entity/entity_status.h"

namespace vorn {

inline float HealthLost(const TileEntity& entity) {
  return entity.Status().MaxHealth() - entity.Status().Health();
}

}  // namespace vorn
