// The power core of one troop on the troop's page, ui/army/power_cores/info_panel. A tap on its
// button leads to the others, or while the troop rests to the offer to end that. Below the level
// from which the troop can carry one, it names that.
#pragma once

#include "engine/scene/component.h"
#include "screens/army/power_cores/panels/power_core_slot.h"

namespace vorn {

class Label;
class PowerCoreMenuItem;

class PowerCoreInfoPanel : public Component {
 public:
  void SetUp(const config::TroopTemplate& troop);

  void Declare(Settings& settings) override;

 protected:
  virtual void SetUpCore();
  virtual bool CanChangeCores() const;
  virtual bool AllowPress() { return true; }
  const PowerCoreSlot& Slot() const { return slot_; }

  Handle<PowerCoreMenuItem> coreItem_;

 private:
  void OnFrame() override;
  void SetUpTroopReturnTime();
  void CycleCore();

  Handle<SceneObject> returnTime_;
  Handle<Label> returnTimeLabel_;

  PowerCoreSlot slot_;
  bool hasRoom_ = false, isResting_ = false;
};

}  // namespace vorn
