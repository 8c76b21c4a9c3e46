// The look that power cores give to a troop's own meshes. What he carries keeps its own.
#pragma once

#include "records/forward.h"
#include "view/effects/material_utils.h"

namespace vorn {

class SceneObject;

class TroopMaterialSwitcher {
 public:
  TroopMaterialSwitcher() = default;
  // Before anything is mounted on the model.
  TroopMaterialSwitcher(const SceneObject& model, bool lowDetail);

  void Wear(const config::PowerCoreTemplate* core);  // null, or one that changes none: his own

 private:
  MaterialUtils::SavedMaterials own_;
  bool lowDetail_ = false;
};

}  // namespace vorn
