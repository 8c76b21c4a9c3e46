// The scene's service by which the battle's HUD has troops show their techniques. Until it is
// filled in, as in a replay, they show nothing of that.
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
  // Of UIConfig.troopTargetOverlay, with the troop's portrait. It is a component; null for none.
  std::function<TechniqueTargetFlag*(const TileEntity& troop)> makeTargetFlag;
};

}  // namespace vorn
