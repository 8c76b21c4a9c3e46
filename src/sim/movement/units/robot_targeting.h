// Whom a ground robot goes for. Unlike other navigations it goes by true distances, which the kind
// of a target and its place in the base may stretch or shrink.
#pragma once

#include "sim/movement/entity_navigation.h"

namespace vorn {

TileEntity* FindRobotTarget(const EntityNavigation& robot, const config::AbilityTemplate& ability,
                            const TargetSearch& search);

// What a troop that defends a base finds with its abilities against enemy troops. It takes no new
// target while its present one is in a technique, unless the client's features allow that.
FoundTarget FindDefenderTarget(const EntityNavigation& defender,
                               const config::AbilityTemplate* preferAbility);

bool IsTechniqueInProgress(const TileEntity* entity);  // false for null

}  // namespace vorn
