// The start for a player without an alliance, ui/together/alliance/join: he looks for one or founds
// his own.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ResourceAmountSymbol;

class JoinAllianceDialog : public BaseDialog {
 public:
  static JoinAllianceDialog* Show();

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void JoinClicked();
  void CreateClicked();

  Handle<ResourceAmountSymbol> createPrice_;
};

}  // namespace vorn
