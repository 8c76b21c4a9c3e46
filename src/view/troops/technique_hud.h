// The scene's service by which the screens have troops show their techniques. The flag serves every
// battle and replay; the rest is filled in by the HUD of a battle that the player fights.
#pragma once

#include <functional>

#include "engine/templates/object_template.h"

namespace vorn {

class TileEntity;

// Stands over the target of a technique. The troop's view destroys its object.
class TechniqueTargetFlag {
 public:
  virtual void MoveTo(Vector3 modelPosition) = 0;
  virtual SceneObject& FlagObject() const = 0;

 protected:
  ~TechniqueTargetFlag() = default;
};

struct TechniqueHud {
  Handle<const ObjectTemplate> readyMark;  // under each troop whose technique can be used now
  bool hasSelectedUnit = false;            // while the player aims one, none is marked
  // Of UIConfig.troopTargetOverlay, with the unit's portrait. It is a component; null for none.
  std::function<TechniqueTargetFlag*(const TileEntity& unit)> makeTargetFlag;
};

}  // namespace vorn
