// The navigation of a building that has abilities. It never moves; it keeps a target in range for
// the primary ability. All defences of a world share a few searches in each tick.
#pragma once

#include "sim/movement/entity_navigation.h"

namespace vorn {

class EntityNavBuildingDefence : public EntityNavigation {
 public:
  // In a peaceful world it keeps the building busy for good.
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;

 private:
  bool HasTargetInRange(const config::AbilityTemplate& ability) const;
  TileEntity* FindBestInRange(const config::AbilityTemplate& ability) const;

  float delayLeft_ = 0;  // [s] until it may search again
};

}  // namespace vorn
