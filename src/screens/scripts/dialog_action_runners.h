// Scripts open dialogs and wait until the player has closed them. They also put other things on the
// screen, and take them away again. The session keeps it.
#pragma once

#include <map>
#include <string>

#include "engine/scene/scene_object.h"
#include "session/actions/action_sequence.h"

namespace vorn {

class Session;

class DialogActionRunners {
 public:
  explicit DialogActionRunners(Session& session);

 private:
  void AddUiPrefab(const config::AddUiPrefabAction& action);
  void RemoveUiPrefab(const config::RemoveUiPrefabAction& action);

  std::map<std::string, Handle<SceneObject>> uiObjectsById_;
};

}  // namespace vorn
