// How BattleDeployer selects, aims and uses techniques.

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/input/input.h"
#include "engine/scene/scene_object_utils.h"
#include "foundation/logging/logger.h"
#include "records/config/combat.h"
#include "screens/battle_hud/combiner/combiner_mode.h"
#include "screens/battle_hud/deploy/battle_deployer.h"
#include "screens/battle_hud/mana/battle_mana_bar.h"
#include "screens/battle_hud/mana/deploy_mana_overlay.h"
#include "screens/battle_hud/techniques/technique_info_tip.h"
#include "screens/battle_hud/techniques/technique_tap_controller.h"
#include "screens/battle_hud/techniques/troop_technique_button_controller.h"
#include "session/client.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/entity_technique.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/tile_entity.h"
#include "view/world/world_view.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

// Besides clicks, a change of a button's press ends the display of aiming, though not the
// selection itself.
void BattleDeployer::BuildTechniqueButtons() {
  const TroopShuttle* shuttle = World()->AttackerState()->Shuttle();
  if (shuttle) techniqueButtons_->Setup(shuttle->Troops());
  for (DeployTechniqueButton* button : techniqueButtons_->DeployTechniqueButtons()) {
    button->onClick = ClickHandler();
    Listen(button->techniquePressChanged, [this] { UpdateSelectedTroopTechnique(nullptr); });
  }
}

// ---- Selecting ----

// That button or, without one, the first of that troop. Asked again, a button deselects itself.
void BattleDeployer::SelectTechniqueButton(const config::TroopTemplate* troop,
                                           const BattleDeployButton* clicked) {
  // Every button is told whether it is selected, which clears the others. `asked` turns true only
  // at a button that can be selected: if a troop's first button can't be and its second can, the
  // second is still asked, and a third is not.
  const DeployTechniqueButton* selected = nullptr;
  bool asked = false;
  for (DeployTechniqueButton* button : techniqueButtons_->DeployTechniqueButtons()) {
    const bool meant = clicked ? button == clicked : button->TroopTemplate() == troop;
    button->SetSelection(meant && !asked);
    asked |= meant && button->CanSelectTechnique();
    if (button->Selected()) selected = button;
  }
  UpdateSelectedTroopTechnique(selected);
}

// Goes by the troop's template, not by the entity. The combiner's technique is dropped in either
// case, so a troop and the combiner don't aim at once.
void BattleDeployer::SetSelectedTroop(const TileEntity* troop) {
  SelectTechniqueButton(troop ? troop->TemplateAsTroop() : nullptr, nullptr);
  combiner_->SelectTechnique(nullptr);
}

void BattleDeployer::UpdateSelectedTroopTechnique(const DeployTechniqueButton* selected) {
  // A selected button whose troop has no entity doesn't count as aiming, so the tip stays hidden
  // and the director is told false.
  const bool aims = selected && selected->TroopEntity();
  if (aims && techniqueInfoTip_) {
    techniqueInfoTip_->SetTroopTechnique(*selected->TroopEntity(), *selected->Technique(),
                                         selected->TechniqueLevel());
  }
  SetActiveIfExists(techniqueInfoTip_, aims);
  director_->DraggingSpellChange(aims);
}

// The troops' buttons come before the combiner's.
DeployTechniqueButton* BattleDeployer::SelectedTechniqueButton() const {
  for (DeployTechniqueButton* button : techniqueButtons_->DeployTechniqueButtons()) {
    if (button->Selected()) return button;
  }
  return combiner_->SelectedTechnique();
}

// ---- Every frame ----

void BattleDeployer::CheckAbilities() {
  constexpr float kQuietSeconds = 2;  // after a deployment
  const TileEntity* cheapest = nullptr;
  int32_t lowestCost = std::numeric_limits<int32_t>::max();
  // Looks for the cheapest technique that can be selected. Of equal costs the first stays: with 4,
  // 3 and 3 it is the second button.
  for (const DeployTechniqueButton* button : techniqueButtons_->DeployTechniqueButtons()) {
    if (!button->CanSelectTechnique() || !button->TroopEntity()) continue;
    const int32_t cost = button->TroopEntity()->Technique()->GetManaCost(button->Technique()->id);
    if (cost >= lowestCost) continue;
    lowestCost = cost;
    cheapest = button->TroopEntity();
  }

  // The voice marks the change from none ready to some. If that falls within the quiet time it is
  // skipped, not delayed, until all have been unready once more.
  const bool wereReady = std::exchange(abilitiesReady_, cheapest != nullptr);
  if (!cheapest) return;
  if (!wereReady && timeSinceAbilitiesVoice_ > kQuietSeconds) {
    PlaySquadDependentSoundEvent(*World(), "abilities_ready");
  }
  // Leaves a selection that the player has made alone, even if another technique is cheaper.
  if (Tunables().TechniqueTap_AutoSelect && !SelectedTechniqueButton()) SetSelectedTroop(cheapest);
}

// The player could neither use it nor deselect it, and the battle would stay slow.
void BattleDeployer::DropUnusableTechnique() {
  const DeployTechniqueButton* selected = SelectedTechniqueButton();
  // Called for a selection that has lost its use; without one, or with a usable one, nothing
  // changes.
  if (!selected || !selected->IsDisabledAndSelected()) return;
  SetSelectedTroop(nullptr);
  Logger::InfoCh(LogChannels::UI, "BUTTON WAS DISABLED BUT SELECTED!!");
}

void BattleDeployer::ShowAimedMana() {
  const DeployTechniqueButton* aimed = SelectedTechniqueButton();
  // Acts only when the aimed button changes, so the overlay isn't rebuilt in every frame.
  if (std::exchange(aimedManaOf_, aimed) == aimed) return;
  // After a deployment TryDeployTechnique has already taken the overlay out, so only an aim that
  // was given up is cancelled here.
  if (aimedMana_) aimedMana_->Cancelled();
  const TileEntity* unit = aimed && manaBar_ ? aimed->TroopEntity() : nullptr;
  aimedMana_ = !unit
                   ? nullptr
                   : DeployManaOverlay::Create(
                         unit->Technique()->GetManaCost(aimed->Technique()->id), *unit, *manaBar_);
}

// ---- Taps ----

bool BattleDeployer::TryToSelectTroopAtMousePoint() {
  // An ally is then meant as the target.
  const config::TechniqueTemplate* aimed = techniqueTapController_->GetSelectedTechniqueTemplate();
  if (!Tunables().TechniqueTap_Enabled || (aimed && aimed->canTargetAllies)) return false;

  const Vector3 ground = TappedGround();
  const auto distanceTo = [&](const TileEntity& entity) {
    // Both points lie on the ground as seen through the camera, so a tap on a troop's raised
    // middle measures as near zero.
    return Distance(View()->GetGroundPointBehind(entity.CenterPosition()), ground);
  };
  const TileEntity* nearest = nullptr;
  // The radius is the first limit, and each nearer candidate tightens it.
  float nearestDistance = Tunables().TechniqueTap_SelectRadius;
  // Troops crowd around what they attack: a tap on a target isn't for the troop beside it.
  if (aimed) {
    for (const TileEntity* target :
         GetValidTargetsForTroop(*techniqueTapController_->GetSelectedUnit(), *aimed)) {
      // Measured to the target's edge: with its middle 2 tiles away and a radius of 1.5, a troop
      // must be nearer than 0.5. A tap inside the target makes the limit negative, and then no
      // troop can be selected.
      nearestDistance =
          std::min(nearestDistance, distanceTo(*target) - target->Position().PhysicalRadius());
    }
  }
  for (const DeployTechniqueButton* button : techniqueButtons_->DeployTechniqueButtons()) {
    if (!button->CanDoTechnique()) continue;
    const float distance = distanceTo(*button->TroopEntity());
    if (distance >= nearestDistance) continue;
    nearestDistance = distance;
    nearest = button->TroopEntity();
  }
  if (nearest) SetSelectedTroop(nearest);
  return nearest != nullptr;
}

// A tap on the upper part of a target, or on the mark over it, hits the ground far behind it. So
// from there it is followed back towards the camera.
Vector3 BattleDeployer::AimedGround() const {
  constexpr float kLineOfSight = 6, kStep = 0.5f;  // [tiles] past the height of a mark
  const Vector3 tapped = TappedGround();
  const TileEntity* unit = techniqueTapController_->GetSelectedUnit();
  if (!unit) return tapped;
  const std::vector<TileEntity*> targets =
      GetValidTargetsForTroop(*unit, *techniqueTapController_->GetSelectedTechniqueTemplate());
  // Takes 13 steps, from 0 to 6 tiles. The first that meets a target wins, so what the tap hits
  // directly goes before anything nearer to the camera.
  for (float nearer = 0; nearer <= kLineOfSight; nearer += kStep) {
    const Vector3 point =
        View()->GetGroundPointFromScreen(Service<Input>().PointerPosition(), nearer);
    const auto hit = std::ranges::find_if(targets, [&](const TileEntity* target) {
      const Vector3& center = target->CenterPosition();
      return Distance(Vector2{center.x, center.y}, {point.x, point.y}) <
             target->Position().PhysicalRadius();
    });
    // A direct hit keeps the exact point of the tap. A hit at a later step, say 1.5, gives the
    // target's middle instead, as the tapped ground lies behind it.
    if (hit != targets.end()) return nearer == 0 ? tapped : (*hit)->CenterPosition();
  }
  return tapped;
}

// Nothing is returned if none is selected or the point is no valid target; aiming then ends and
// HandleTap may land a squad with the same tap.
std::optional<TryDeployResult> BattleDeployer::TryDeployTechnique() {
  DeployTechniqueButton* button = SelectedTechniqueButton();
  if (!button) return std::nullopt;
  std::optional<TryDeployResult> result;
  const Vector3 ground = AimedGround();
  if (techniqueTapController_->IsValidTargetAt({ground.x, ground.y})) {
    result = DeployFromButton(*button, ground);
  }
  // While he aims, the battle is so slow that the moment wouldn't pass.
  if (result == TryDeployResult::FailBusy) {
    constexpr float kPatienceSeconds = 3;
    // A later one replaces the one that waits. Reported as a success, it ends the aiming and shows
    // no refusal.
    waitingTechnique_ = WaitingTechnique{button, {ground.x, ground.y}, kPatienceSeconds};
    result = TryDeployResult::Success;
  }
  if (result == TryDeployResult::Success && aimedMana_) {
    std::exchange(aimedMana_, nullptr)->Deployed({ground.x, ground.y});
  }
  // After any other failure the technique stays selected, so the player can tap again.
  if (!result || result == TryDeployResult::Success) SetSelectedTroop(nullptr);
  return result;
}

void BattleDeployer::UseWaitingTechnique() {
  if (!World()->MayDeployTechnique()) waitingTechnique_.reset();
  if (!waitingTechnique_) return;
  auto& [button, tile, secondsLeft] = *waitingTechnique_;
  // Counts scene time, so the patience lasts longer while the battle is slowed.
  secondsLeft -= SceneClock().DeltaTime();
  // A button that is gone or a patience that has run out becomes a plain failure, which is shown
  // at the tile once and ends the wait.
  const TryDeployResult result =
      button && secondsLeft > 0 ? button->TryDeploy(tile) : TryDeployResult::FailGeneric;
  // Still busy: it is tried again in the next frame.
  if (result == TryDeployResult::FailBusy) return;
  if (result != TryDeployResult::Success) ShowRefusal(result, {tile.x, tile.y, 0});
  waitingTechnique_.reset();
}

}  // namespace vorn
