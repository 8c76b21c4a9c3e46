// Shows a template of widgets as the game would: under its root, over a world.
#pragma once

#include "engine/templates/object_template.h"

namespace vorn {

bool IsInterface(const ObjectTemplate& subject);  // rather than a model with a text on it
SceneObject& ShowAsInterface(const ObjectTemplate& subject);
void ReportFlaws();  // of every root, as errors

}  // namespace vorn
