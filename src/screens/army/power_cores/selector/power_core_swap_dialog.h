// A carrier is to get another power core: both cores, who has them, and what the exchange costs.
#pragma once

#include <memory>
#include <vector>

#include "screens/army/power_cores/power_core_steps.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class MultiCostButton;
class PowerCoreMenuItem;
class PowerCoreOwnerPanel;

class PowerCoreSwapDialog : public BaseDialog {
 public:
  // Null if the config names no dialog.
  static PowerCoreSwapDialog* Show(std::shared_ptr<PowerCore> present,
                                   std::shared_ptr<PowerCore> incoming,
                                   const PowerCoreCarrier& carrier);

  void Declare(Settings& settings) override;

 private:
  void Setup();
  void SwapClicked();

  Handle<PowerCoreMenuItem> core1_, core2_;
  Handle<PowerCoreOwnerPanel> owner1_, owner2_;
  Handle<MultiCostButton> actionButton_;

  std::shared_ptr<PowerCore> present_, incoming_;
  PowerCoreCarrier carrier_;
};

}  // namespace vorn
