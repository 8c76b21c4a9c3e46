/*
 * Lets the player pick a boost before the battle and deploy it afterwards, with one button for
 * both. A choice, whether from the last use or from the dialog, is looked up among the attacker's
 * available boosts and becomes an index into that list. SelectBoost then puts it on the button,
 * passes it to the squads' battle setups and refreshes the containers.
 */
#include "screens/battle/hud/boosts/boost_choice.h"

#include <algorithm>
#include <utility>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "model/army/squads/player_squads.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_boosts.h"
#include "records/config/combat.h"
#include "screens/battle/hud/boosts/boost_selector_dialog.h"
#include "screens/battle/hud/boosts/deploy_boost_button.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/tile_world.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

void BoostChoice::Declare(Settings& settings) {
  WorldDependent::Declare(settings);
  settings.Add("deployBoostButton", deployBoostButton_);
  settings.Add("deployBoostContainer", deployBoostContainer_);
  settings.Add("selectBoostContainer", selectBoostContainer_);
  settings.Action("NextBoost", this, &BoostChoice::NextBoost);
  settings.Action("PrevBoost", this, &BoostChoice::PrevBoost);
}

void BoostChoice::Setup(std::function<void(BattleDeployButton&)> onSelect) {
  if (!deployBoostButton_) return;
  // The stage is checked at each click, not here, so the same handler changes its meaning once the
  // battle begins.
  deployBoostButton_->onClick = [this, select = std::move(onSelect)](BattleDeployButton& button) {
    HasBattleBegun() ? select(button) : ChangeBoost();
  };
  OnBoostSelected(User().Boosts().GetLastUsedBoost());
}

bool BoostChoice::HasBattleBegun() const {
  return World()->BattleDirector()->Stage() != BattleDirectorStage::NotStarted;
}

void BoostChoice::ChangeBoost() {
  const TroopShuttle* shuttle = World()->AttackerState()->Shuttle();
  // The dialog may outlast this component, hence the handle. Without a shuttle no faction is
  // passed on.
  BoostSelectorDialog::Show(
      [self = Handle(this)](const config::BattleBoost& boost) {
        if (self) self->OnBoostSelected(&boost);
      },
      shuttle ? shuttle->FactionConfig() : nullptr);
}

void BoostChoice::OnBoostSelected(const config::BattleBoost* boost) {
  const auto boosts = World()->AttackerState()->GetAvailableBoosts();
  // Matched by id, not by address. A null boost matches nothing.
  const auto found = std::ranges::find_if(
      boosts, [boost](const OwnedBoost& owned) { return boost && owned.boost->id == boost->id; });
  // A boost that isn't available leaves the selection where it was.
  SelectBoost(found == boosts.end() ? selectedBoostIndex_
                                    : static_cast<int32_t>(found - boosts.begin()));
}

void BoostChoice::SelectBoost(int32_t index) {
  const WorldAttackerState& attacker = *World()->AttackerState();
  const auto boosts = attacker.GetAvailableBoosts();
  const auto count = static_cast<int32_t>(boosts.size());
  if (deployBoostButton_ && count > 0 && attacker.CanSpendBoost()) {
    // Wraps at both ends: with 3 boosts, index 3 becomes 0 and -1 becomes 2. Adding the count
    // first matters, since the remainder of a negative number is negative in C++. An index below
    // minus the count would still fail.
    selectedBoostIndex_ = (index + count) % count;
    const config::BattleBoost& boost = *boosts[selectedBoostIndex_].boost;
    deployBoostButton_->SetBoost(boost);
    User().Squads().UpdateBattleSetups(boost.id);
  }
  // Runs even if nothing could be selected, so that the containers still match the state.
  Refresh();
}

void BoostChoice::Refresh() {
  // Both may be missing, and then the containers stay as they are.
  const WorldAttackerState* attacker = World() ? World()->AttackerState() : nullptr;
  if (!attacker) return;
  SetActiveIfExists(deployBoostContainer_, deployBoostButton_ && deployBoostButton_->CanDeploy() &&
                                               !attacker->CombinerActive());
  // Switching needs at least two boosts and ends when the battle begins.
  SetActiveIfExists(selectBoostContainer_,
                    !HasBattleBegun() && attacker->GetAvailableBoosts().size() > 1);
}

REGISTER_COMPONENT(BoostChoice);

}  // namespace vorn
