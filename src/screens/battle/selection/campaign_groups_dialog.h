// The campaigns with the player's progress, ui/battle/selection/campaigns.
#pragma once

#include <vector>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class QVPooledUITable;

class CampaignGroupsDialog : public BaseDialog {
 public:
  // It opens at the first one that isn't complete.
  static CampaignGroupsDialog* Show(const std::vector<const config::CampaignGroup*>& groups,
                                    const ObjectTemplate* look);

  void MovedDialogToTop() override;

  void Declare(Settings& settings) override;

 private:
  void Populate(const std::vector<const config::CampaignGroup*>& groups);

  Handle<QVPooledUITable> grid_;
};

}  // namespace vorn
