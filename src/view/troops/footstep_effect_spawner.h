// Watches the feet of a model, and tells each time that one comes down on the ground.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class FootstepEffectSpawner : public Component {
 public:
  void AddFoot(SceneObject& foot);  // unless it has it
  void ClearFeet() { feet_.clear(); }

  Event<SceneObject&> stepped;

 private:
  struct Foot {
    Handle<SceneObject> node;
    bool isDown = false;
  };

  void OnLateFrame() override;

  std::vector<Foot> feet_;
};

}  // namespace vorn
