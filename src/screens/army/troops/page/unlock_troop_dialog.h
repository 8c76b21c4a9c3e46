// The player has a new troop: ui/army/troops/page/unlocked. For callers that know only which; who
// gives it as a reward shows a RewardDialog.
#pragma once

#include <string>
#include <string_view>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;

class UnlockTroopDialog : public BaseDialog {
 public:
  static UnlockTroopDialog* Show(std::string_view troopId);  // null for an unknown one

  bool IsBlocking() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  std::string GetTrackingAppFunnelPage() const override { return "troop_unlocked"; }

  Handle<PortraitPanelSymbol> troop_;
  Handle<Label> description_;
};

}  // namespace vorn
