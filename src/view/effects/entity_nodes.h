// The effect nodes of an entity in the shown world.
#pragma once

#include <cstdint>

#include "records/config/enums.h"

namespace vorn {

class SceneObject;
class TileEntity;

// On the form or variant that is shown. NoType stands for the muzzle. Null without such a node, a
// view or an entity.
SceneObject* FindEntityNode(const TileEntity* entity, config::VFXNodeType type,
                            int32_t cyclePosition = 0);

}  // namespace vorn
