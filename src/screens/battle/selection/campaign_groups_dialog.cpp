#include "screens/battle/selection/campaign_groups_dialog.h"

#include <algorithm>
#include <vector>

#include "engine/templates/settings.h"
#include "model/progress/user_campaign.h"
#include "records/config/meta.h"
#include "screens/battle/selection/battle_choice.h"
#include "screens/battle/selection/campaign_item.h"
#include "session/session.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

void CampaignGroupsDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
}

// His squad may have changed, and with it how hard a battle is for him.
void CampaignGroupsDialog::MovedDialogToTop() {
  BaseDialog::MovedDialogToTop();
  if (Session::HasProfile()) grid_->Refresh();
}

void CampaignGroupsDialog::OnCreated() {
  BaseDialog::OnCreated();
  if (!Session::HasProfile()) return;
  const std::vector<const config::CampaignGroup*> groups = GetVisibleCampaigns(User());
  grid_->Populate(groups, [](CampaignItem& cell, const config::CampaignGroup* group) {
    PlayerCampaignGroup untouched(User(), *group);
    PlayerCampaignGroup* played = User().Campaign().FindGroup(group->id);
    cell.Setup(played ? *played : untouched);
  });
  const auto inProgress = std::ranges::find_if(groups, [](const config::CampaignGroup* group) {
    const PlayerCampaignGroup* played = User().Campaign().FindGroup(group->id);
    return !played || !played->IsComplete();
  });
  if (groups.empty()) return;
  const auto place = std::min(inProgress - groups.begin(), std::ssize(groups) - 1);
  grid_->ScrollToIndex(static_cast<int32_t>(place), /*strength=*/0);
}

REGISTER_COMPONENT(CampaignGroupsDialog);

}  // namespace vorn
