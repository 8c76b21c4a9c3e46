// Whether a unit can use a technique now, and at what. Asking changes nothing in the battle.
#pragma once

#include <optional>
#include <vector>

#include "foundation/math/vector3.h"
#include "records/forward.h"

namespace vorn {

class TileEntity;

enum class TechniqueDeployabilityState {
  CanDeploy,
  WeAreDead,  // or not on the field yet
  WorldMissingOrSaysNo,
  NotEnoughPoints,
  WeAreBusy,  // it may be aimed meanwhile
  WeCannotFindATarget,
  WeAreOutOfRange,
  WeCanNotDeployItThere
};

// The first that applies. Without a position, only what doesn't depend on one is asked.
TechniqueDeployabilityState GetTechniqueDeployability(const TileEntity* unit,
                                                      const config::TechniqueTemplate& technique,
                                                      std::optional<Vector3> position = {});

// What is in its range: those that it prefers or, if there are none, all others.
std::vector<TileEntity*> GetValidTargetsForTroop(const TileEntity& unit,
                                                 const config::TechniqueTemplate& technique);

}  // namespace vorn
