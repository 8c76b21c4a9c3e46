// Which entity gets which views: the one place that knows both the simulation's components and
// those that show them.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class TileEntity;
class TileWorld;

// At each binding: adds to the model those that it lacks, in the order of the entity's components.
// Then the screens add their overlays; see WorldViewEvents::entityPopulated.
void PopulateViewComponents(TileEntity& entity, SceneObject& model);

// ---- Once for each instance that a pool makes ahead ----
void PrepareEntityModel(SceneObject& model, const TileWorld& world);
void PrepareEffect(SceneObject& effect);  // or projectile

}  // namespace vorn
