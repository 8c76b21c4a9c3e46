// The start for a player without an alliance, ui/together/alliance/join: he looks for one or founds
// his own.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class MultiCostButton;

class JoinAllianceDialog : public BaseDialog {
 public:
  static JoinAllianceDialog* Show();

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void JoinClicked();
  void CreateClicked();

  Handle<MultiCostButton> createButton_;
};

}  // namespace vorn
