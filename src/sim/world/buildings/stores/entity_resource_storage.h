// What an attacker can take out of a building.
#pragma once

#include <cstdint>

#include "model/profile/stored_resources.h"
#include "sim/world/entity/entity_component.h"

namespace vorn {

class EntityResourceStorage : public EntityComponent {
 public:
  StoredResources resources;  // what is left

  // That share, from 0 to 1, of every resource; rounded up.
  void TransferResourcePercent(float percent, EntityOwner& targetOwner);

 private:
  static constexpr int32_t kFillSteps = 3;

  void RecordFill(config::ResourceType type, bool always);

  StoredResources stolen_;
  int32_t lastReportedStep_ = kFillSteps;  // one for all types
};

}  // namespace vorn
