// The castle's panel: to its upgrade it adds what the next level unlocks.

#include "engine/templates/settings.h"
#include "model/army/power_cores/power_core_rules.h"
#include "records/config/entity.h"
#include "screens/home/buildings/panel/canvas_context_upgrade.h"
#include "screens/home/buildings/upgrade/castle_unlock_cell.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

class CanvasCtxCastle : public CanvasContextUpgrade {
 public:
  void Declare(Settings& settings) override {
    CanvasContextUpgrade::Declare(settings);
    settings.Require("unlocks", unlocks_);
    settings.Require("unlocksHolder", unlocksHolder_);
  }

  void Populate(TileEntity& entity) override {
    const bool isAnother = &entity != CurrentEntity();
    CanvasContextUpgrade::Populate(entity);
    if (!isAnother) return;
    CastleUnlockCell::PopulateGrid(*unlocks_, entity.Building()->Template().level + 1);
    unlocksHolder_->SetActive(unlocks_->NumberOfCells() > 0);
  }

 private:
  // Not before it is open: until then there is more to say about the castle itself.
  bool ShowsPowerCore(const config::BuildingTemplate& castle) const override {
    return HasPowerCoreSlotsUnlocked(Online().Context(), &castle);
  }

  Handle<QVUIGrid> unlocks_;
  Handle<SceneObject> unlocksHolder_;
};

REGISTER_COMPONENT(CanvasCtxCastle);

}  // namespace vorn
