// A power core's time is up, and its troop has lost it: ui/army/power_cores/expired.
#pragma once

#include <memory>

#include "records/forward.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {

class PowerCore;
class RewardInfo;

class PowerCoreExpiredDialog : public BasicDialog {
 public:
  // `troop` is null for a core that none carried. Null if the config names no dialog.
  static PowerCoreExpiredDialog* Show(const std::shared_ptr<PowerCore>& core,
                                      const config::TroopTemplate* troop);

  void Declare(Settings& settings) override;

 private:
  Handle<RewardInfo> singleReward_;
};

}  // namespace vorn
