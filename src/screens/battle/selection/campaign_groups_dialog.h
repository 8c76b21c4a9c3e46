// The campaigns with the player's progress, ui/battle/selection/campaigns. It opens at the first
// one that isn't complete.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class QVPooledUITable;

class CampaignGroupsDialog : public BaseDialog {
 public:
  void MovedDialogToTop() override;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  Handle<QVPooledUITable> grid_;
};

}  // namespace vorn
