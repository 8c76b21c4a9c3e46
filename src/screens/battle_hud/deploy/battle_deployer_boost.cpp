// How BattleDeployer lets the player choose the boost of this battle.

#include <algorithm>

#include "engine/scene/scene_object_utils.h"
#include "model/army/squads/player_squads.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_boosts.h"
#include "records/config/combat.h"
#include "screens/battle_hud/boosts/boost_selector_dialog.h"
#include "screens/battle_hud/boosts/deploy_boost_button.h"
#include "screens/battle_hud/deploy/battle_deployer.h"
#include "session/session.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/tile_world.h"

namespace vorn {

// Gives the button two meanings by the stage of the battle, then shows the boost last used. The
// click handler reads the stage at each click, so nothing has to be rewired when the battle
// begins.
void BattleDeployer::BuildBoostButton() {
  if (!deployBoostButton_) return;
  deployBoostButton_->onClick = [this](BattleDeployButton& button) {
    if (director_->Stage() == BattleDirectorStage::NotStarted) return ChangeBoost();
    OnDeployButtonClick(button);
  };
  // With one boost or none there is nothing to choose between.
  if (World()->AttackerState()->GetAvailableBoosts().size() <= 1) {
    SceneObjectUtils::SetActiveIfExists(selectBoostContainer_, false);
  }
  OnBoostSelected(User().Boosts().GetLastUsedBoost());
}

void BattleDeployer::ChangeBoost() {
  const TroopShuttle* shuttle = World()->AttackerState()->Shuttle();
  // The dialog calls back later, perhaps when this object is gone, so the callback holds a handle
  // and tests it first.
  BoostSelectorDialog::Show(
      [self = Handle<BattleDeployer>(this)](const config::BattleBoost& boost) {
        if (self) self->OnBoostSelected(&boost);
      },
      shuttle ? shuttle->FactionConfig() : nullptr);
}

// A null boost, or one that isn't available now, keeps the current index. SelectBoost runs even
// then, because it also refreshes the button.
void BattleDeployer::OnBoostSelected(const config::BattleBoost* boost) {
  const auto boosts = World()->AttackerState()->GetAvailableBoosts();
  const auto found = std::ranges::find_if(
      boosts, [boost](const OwnedBoost& owned) { return boost && owned.boost->id == boost->id; });
  SelectBoost(found == boosts.end() ? selectedBoostIndex_
                                    : static_cast<int32_t>(found - boosts.begin()));
}

void BattleDeployer::SelectBoost(int32_t index) {
  const WorldAttackerState& attacker = *World()->AttackerState();
  const auto boosts = attacker.GetAvailableBoosts();
  const auto count = static_cast<int32_t>(boosts.size());
  if (deployBoostButton_ && count > 0 && attacker.CanSpendBoost()) {
    // Wraps at both ends: of 3 boosts, index 3 gives 0 and -1 gives 2. An index below -count would
    // stay negative.
    selectedBoostIndex_ = (index + count) % count;
    const config::BattleBoost& boost = *boosts[selectedBoostIndex_].boost;
    deployBoostButton_->SetBoost(boost);
    User().Squads().UpdateBattleSetups(boost.id);
  }
  // Also needed when nothing could be chosen, so that a button that can't deploy is hidden.
  RefreshBoostButton();
}

void BattleDeployer::RefreshBoostButton() {
  SceneObjectUtils::SetActiveIfExists(deployBoostContainer_, deployBoostButton_ &&
                                                                 deployBoostButton_->CanDeploy() &&
                                                                 !combinerMode_);
}

}  // namespace vorn
