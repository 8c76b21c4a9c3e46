// The settings of the user's alliance, ui/together/alliance/settings. They are sent when he saves
// them.
#pragma once

#include "screens/together/alliance/own_alliance_dialog.h"

namespace vorn {

class AllianceSettingsComponent;

class AllianceProfileSettingsDialog : public OwnAllianceDialog {
 public:
  static AllianceProfileSettingsDialog* Show();  // the user must be in an alliance

  void Declare(Settings& settings) override;

 private:
  void Submit();

  Handle<AllianceSettingsComponent> form_;
};

}  // namespace vorn
