// On the ring under what is selected: one look outside edit mode, and another in it for a building
// that is selected alone.
#pragma once

#include "engine/scene/scene_object.h"
#include "view/world/world_dependent.h"

namespace vorn {

class SelectionEffect : public WorldDependent {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void Show(bool editing, bool alone);

  Handle<SceneObject> normalMode_, editMode_;
};

}  // namespace vorn
