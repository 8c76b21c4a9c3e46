/*
 * Shows, for a troop just unlocked, which combiner it belongs to, which members that combiner has
 * or lacks, and whether it can go to the lab. FindCombiners picks the candidates, then Setup fills
 * the panel for one of them. Everything in Setup is measured against one rank, the goal, which
 * decides the portrait, the members' state and the count.
 */
#include "screens/army/combiners/combiner_member_found.h"

#include "config/access/config.h"
#include "config/entities/combiners.h"
#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/combiners/player_combiners.h"
#include "model/context/home_world.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "screens/army/combiners/combiner_lab_dialog.h"
#include "screens/army/combiners/combiner_member_item.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

// Empty while the feature is off. A combiner with no next star is left out, since another troop
// brings it no further.
std::vector<const Combiner*> CombinerMemberFound::FindCombiners(
    const config::TroopUpgradePath* justUnlocked) {
  std::vector<const Combiner*> found;
  if (!Config::IsFeatureEnabled(ClientFeatureType::SpaceBridgeCombinerDialog)) return found;
  for (const Combiner* combiner : User().Combiners().FindCombinersWithTroop(justUnlocked)) {
    if (combiner->GetNextStarLevelTemplate()) found.push_back(combiner);
  }
  return found;
}

void CombinerMemberFound::Declare(Settings& settings) {
  SpaceBridgeResult::Declare(settings);
  settings.Require("goalLabel", goalLabel_);
  settings.Require("statusLabel", statusLabel_);
  settings.Require("combinerPortrait", combinerPortrait_);
  settings.Require("combinerMembers", combinerMembers_);
  settings.Require("goToLabButton", goToLabButton_);
  settings.Add("closeParent", closeParent_);
  settings.Action("GoToCombinerLab", this, &CombinerMemberFound::GoToCombinerLab);
}

void CombinerMemberFound::Setup(const Combiner& combiner,
                                const config::TroopUpgradePath& justUnlocked) {
  const config::CombinerIdentity& identity = combiner.IdentityTemplate();
  // An unlocked combiner works towards its next star, a locked one towards the star it is to start
  // with. Without such a rank the panel stays as it was.
  const auto* rank =
      combiner.Unlocked() ? combiner.GetNextStarLevelTemplate() : combiner.StarTemplate();
  if (!rank) return;
  const auto* goal = GetLowestLevelTemplate(Data(), identity, *rank);
  if (goal) {
    combinerPortrait_->SetTemplate(*goal, /*greyedOut=*/!combiner.Unlocked(), /*ready=*/false);
  }
  goalLabel_->SetText(
      Lang::Tran(combiner.Unlocked() ? "combiner-next-star" : "combiner-more-troops"));

  const auto& required = identity.requiredTroopIdentities();
  for (size_t i = 0; i < combinerMembers_.size(); ++i) {
    // The template has a fixed number of places. With 6 places and 4 required troops, the last 2
    // are hidden, and the index must not reach into `required` beyond that.
    combinerMembers_[i]->Object().SetActive(i < required.size());
    if (i >= required.size()) continue;
    const config::TroopUpgradePath* owned = combiner.GetCurrentTroopUpgradePath(required[i]);
    // Tested first, so the new troop is celebrated whatever its stars are. The others count as
    // present only with at least the stars of the goal, and one below that is shown locked.
    if (SameRecord(justUnlocked.troopIdentity(), required[i])) {
      combinerMembers_[i]->Setup(&justUnlocked, /*locked=*/false, /*justUnlocked=*/true);
    } else if (owned && owned->troopStars >= rank->stars) {
      combinerMembers_[i]->Setup(owned, /*locked=*/false);
    } else {
      // A missing member is shown by the lowest line that would satisfy the goal. A required entry
      // that is null gives an empty place.
      combinerMembers_[i]->Setup(
          required[i] ? GetMinimumUpgradePath(Data(), *required[i], rank->stars) : nullptr,
          /*locked=*/true);
    }
  }

  const int32_t count = combiner.GetNumTroopsUnlocked(rank->stars);
  statusLabel_->SetText(Lang::Tran(identity.numOfNumBotsUnlocked,
                                   {{"NumUnlocked", AddCommasToNumber(count)},
                                    {"TotalToUnlock", AddCommasToNumber(required.size())}}));
  const HomeWorld* home = User().World();
  const bool hasLab = home && home->HasBuildingOfType(config::BuildingType::CombinerLab);
  // The button appears once the count reaches the number required: with 5 of 6 it is hidden, with
  // 6 of 6 shown. If the lab isn't built it still appears, but can't be clicked and says so.
  goToLabButton_->Object().SetActive(count >= std::ssize(required));
  goToLabButton_->SetClickable(hasLab);
  goToLabButton_->SetText(
      Lang::Tran(hasLab ? "combinernewbotalert-gotolab" : "combinernewbotalert-buildlab"));
}

void CombinerMemberFound::GoToCombinerLab() {
  // The surrounding dialog is closed before the lab's is opened.
  closeParent_();
  CombinerLabDialog::Show();
}

REGISTER_COMPONENT(CombinerMemberFound);

}  // namespace vorn
