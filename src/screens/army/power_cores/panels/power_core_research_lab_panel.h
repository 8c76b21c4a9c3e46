// The power core of one troop in the research lab, ui/army/workshop/core, where it can always be
// changed.
#pragma once

#include <functional>

#include "screens/army/power_cores/panels/power_core_info_panel.h"

namespace vorn {

class PowerCoreResearchLabPanel : public PowerCoreInfoPanel {
 public:
  std::function<bool()> pressChecker;  // of the menu that it is part of; empty: every press counts

  void Declare(Settings& settings) override;

 private:
  void SetUpCore() override;
  bool CanChangeCores() const override { return true; }
  bool AllowPress() override { return !pressChecker || pressChecker(); }

  Handle<Label> coreName_, emptyPowerCoreDescription_;
  Handle<SceneObject> equipped_, empty_;
};

}  // namespace vorn
