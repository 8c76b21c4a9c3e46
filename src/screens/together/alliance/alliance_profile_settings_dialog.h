// The settings of the user's alliance, ui/together/alliance/settings. They are sent when he saves
// them. What he hasn't changed stays as it is then: another member may have done so meanwhile.
#pragma once

#include "model/alliance/alliance_effects.h"
#include "screens/together/alliance/own_alliance_dialog.h"

namespace vorn {

class AllianceSettingsComponent;

class AllianceProfileSettingsDialog : public OwnAllianceDialog {
 public:
  static AllianceProfileSettingsDialog* Show();  // the user must be in an alliance

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void Submit();

  Handle<AllianceSettingsComponent> form_;
  AllianceCharter shown_;  // at first
};

}  // namespace vorn
