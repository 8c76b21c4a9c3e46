// Loads the templates of models and effects. What can't be loaded is logged and has a substitute,
// so that a world stays playable without it. Both give the template's root.
#pragma once

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

struct GameFeatures;

const SceneObject& LoadEntityModel(const config::MavelAsset& asset, const GameFeatures& tunables);
const SceneObject& LoadEffectModel(const config::MavelAsset& asset);  // or else an empty object

}  // namespace vorn
