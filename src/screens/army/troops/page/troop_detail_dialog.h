// A line of troops at length: ui/army/troops/page/story. It can page through several.
#pragma once

#include <string>

#include "screens/army/troops/page/troop_pager.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class TroopDetailPanel;

class TroopDetailDialog : public BaseDialog {
 public:
  void SetTroops(TroopPager::Lines lines, const config::TroopUpgradePath& shown);
  void ShowUpgradeButtons(bool show);

  bool IsBlocking() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  std::string GetTrackingAppFunnelPage() const override { return "troop_detail"; }
  void ShowTroop();

  Handle<TroopDetailPanel> details_;
  Handle<TroopPager> pager_;
  bool showsButtons_ = true;
};

}  // namespace vorn
