// The power core of a building, within the building's own panel.

#include "engine/templates/settings.h"
#include "model/army/power_cores/power_core.h"
#include "screens/army/power_cores/panels/power_core_slot.h"
#include "screens/army/power_cores/power_core_menu_item.h"
#include "screens/home/buildings/panel/canvas_context_base.h"

namespace vorn {

class CanvasCtxPowerCore : public CanvasContextBase {
 public:
  void Declare(Settings& settings) override {
    CanvasContextBase::Declare(settings);
    settings.Require("coreItem", coreItem_);
    settings.Action("CycleCore", this, &CanvasCtxPowerCore::CycleCore);
  }

  void Populate(TileEntity& entity) override {
    CanvasContextBase::Populate(entity);
    slot_ = PowerCoreSlot(entity);
    coreItem_->Populate(slot_.CurrentPowerCore().get(), /*canChangeCore=*/true, slot_.UnlocksAt());
  }

 private:
  // The menu ends, and with it this panel.
  void CycleCore() {
    if (!slot_.CanAssignPowerCore()) return;
    slot_.CycleCores(*this, {});
    End();
  }

  Handle<PowerCoreMenuItem> coreItem_;
  PowerCoreSlot slot_;
};

REGISTER_COMPONENT(CanvasCtxPowerCore);

}  // namespace vorn
