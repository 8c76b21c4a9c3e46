// What the views of buildings and of their selection share.
#pragma once

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class TileEntity;
class TileWorld;

bool IsAtHome(const TileWorld& world);
bool IsBeforeBattle(const TileWorld& world);  // the attacker is still looking the base over
bool IsBeingBuiltOrUpgraded(const TileEntity& entity);
float BuildingViewScale(const TileEntity& entity);  // that its model has at rest

// ---- Copies of an asset. Null for no asset, and for one that doesn't load ----
// A child of the model, in the model's own space and on its layer.
SceneObject* AddToModel(SceneObject& model, const config::MavelAsset* asset);
// For the rare ones that no pool is made for, such as rubble; VFXUtils::Spawn is for all others. It
// ends by itself, or else with that world.
SceneObject* ShowInWorld(const config::MavelAsset* asset, Vector3 position);

}  // namespace vorn
