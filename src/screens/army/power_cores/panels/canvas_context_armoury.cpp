// The main section of the armoury's panel: the ways to the power cores for troops and for
// buildings, which are shut while there is work on it.

#include "engine/templates/settings.h"
#include "screens/army/power_cores/selector/power_core_category_selector_dialog.h"
#include "screens/home/buildings/panel/canvas_context_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

class CanvasContextArmoury : public CanvasContextBase {
 public:
  void Declare(Settings& settings) override {
    CanvasContextBase::Declare(settings);
    settings.Require("troopButton", troopButton_);
    settings.Require("buildingButton", buildingButton_);
    settings.Action("OpenArmouryForTroops", this, &CanvasContextArmoury::OpenArmouryForTroops);
    settings.Action("OpenArmouryForBuildings", this,
                    &CanvasContextArmoury::OpenArmouryForBuildings);
  }

  void Populate(TileEntity& entity) override {
    CanvasContextBase::Populate(entity);
    const bool isOpen = !entity.Building()->WorkInProgress();
    troopButton_->SetClickable(isOpen);
    buildingButton_->SetClickable(isOpen);
  }

 private:
  void OpenArmouryForTroops() { Open(/*isTroop=*/true); }
  void OpenArmouryForBuildings() { Open(/*isTroop=*/false); }
  void Open(bool isTroop) {
    PowerCoreCategorySelectorDialog::Show(isTroop);
    End();
  }

  Handle<ButtonSymbol> troopButton_, buildingButton_;
};

REGISTER_COMPONENT(CanvasContextArmoury);

}  // namespace vorn
