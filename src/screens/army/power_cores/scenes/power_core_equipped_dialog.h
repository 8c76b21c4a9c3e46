// A troop or a building has got a power core: ui/army/power_cores/equipped, over a stage of its own
// or, for buildings whose line says so, over the base.
#pragma once

#include <memory>

#include "records/forward.h"
#include "screens/army/power_cores/scenes/power_core_scene_dialog.h"

namespace vorn {

class Label;
class PowerCore;
class PowerCoreGridItem;
class TileEntity;

class PowerCoreEquippedDialog : public PowerCoreSceneDialog {
 public:
  // `previous` is what the troop had, or null.
  static void ShowOnTroop(const std::shared_ptr<PowerCore>& core,
                          const config::TroopUpgradePath& line,
                          const config::PowerCoreTemplate* previous);
  static void ShowOnBuilding(const std::shared_ptr<PowerCore>& core, TileEntity& building);

  void Declare(Settings& settings) override;

 private:
  static PowerCoreEquippedDialog* Open(const std::shared_ptr<PowerCore>& core,
                                       const config::EntityTemplate* carrier);
  static void ShowOnBase(const std::shared_ptr<PowerCore>& core, TileEntity& building);

  void OnEnabled() override;
  void OnDisabled() override;

  Handle<PowerCoreGridItem> coreDetails_;
  Handle<Label> coreDescription_, carrierName_;
  bool isOverBase_ = false;
};

}  // namespace vorn
