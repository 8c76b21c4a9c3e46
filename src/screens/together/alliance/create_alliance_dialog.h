// The player founds an alliance, ui/together/alliance/found.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class AllianceSettingsComponent;
class MultiCostButton;

class CreateAllianceDialog : public BaseDialog {
 public:
  static CreateAllianceDialog* Show();  // null while one is being founded

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void RefreshButton();
  void Submit();

  Handle<AllianceSettingsComponent> form_;
  Handle<MultiCostButton> createAlliance_;
};

}  // namespace vorn
