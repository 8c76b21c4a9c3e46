// Names what a player would see as broken in a tree of widgets, as it is shown now. Tests run it on
// every screen, at several window sizes.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

// A line for each, with the object's path: texts that are cut off, smaller than 16, untranslated,
// without a glyph or over one another; controls off the screen or covered; panels that reach
// beyond it; missing sprites. A veil over the whole screen excuses the controls behind it, if it is
// in the tree itself.
std::vector<std::string> FindFlaws(const SceneObject& tree);

}  // namespace vorn
