// The light of a power core: effects and stages that it falls on are white, and take its colour.
#pragma once

#include "records/forward.h"

namespace vorn {

class SceneObject;

void TintForCore(const SceneObject& root, const config::PowerCoreTemplate& core);

// A copy of the effect at that place, or null without one. Without a parent it is a root.
SceneObject* SpawnCoreEffect(const config::MavelAsset* effect,
                             const config::PowerCoreTemplate& core, SceneObject* parent);

}  // namespace vorn
