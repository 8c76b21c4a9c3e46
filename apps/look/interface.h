// Shows a template of widgets as the game would: under a root, over a world, with the demo's texts.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

bool IsInterface(const SceneObject& object);  // rather than a model with a text on it
void ShowAsInterface(SceneObject& object);
void ReportFlaws();  // of every root, as errors

}  // namespace vorn
