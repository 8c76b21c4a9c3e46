// One line of buildings that a level of the castle opens up: ui/home/buildings/upgrade/unlock_cell.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"

namespace vorn {

struct BuildingCastleUnlock;
class Label;
class PortraitPanelSymbol;
class QVUIGrid;

class CastleUnlockCell : public Component {
 public:
  // A cell for each thing that the step to this level brings the user.
  static void PopulateGrid(QVUIGrid& grid, int32_t castleLevel);

  void Populate(const BuildingCastleUnlock& unlock);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> extraCount_, newLevel_, unlockName_;
  Handle<SceneObject> newTag_;
  Handle<PortraitPanelSymbol> portrait_;
};

}  // namespace vorn
