// Where the developer's tools lie: over the whole interface, whatever scene comes and goes. They
// hear touches and keys also while the game is deaf, as it is on every journey.
#pragma once

#include <string_view>

namespace vorn {

class SceneObject;

namespace ToolsRoot {

SceneObject& Add(std::string_view asset);  // a new instance of that template

}  // namespace ToolsRoot
}  // namespace vorn
