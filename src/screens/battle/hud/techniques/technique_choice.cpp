/*
 * Ties a battle's technique buttons, the aiming, the info tip and the mana bar to one selection.
 * Setup connects the buttons; after that a click comes in through Select and a tap through
 * SelectTroopAt or TryUse. The selection itself is held by the buttons and the combiner, so each
 * method asks Selected() anew instead of keeping a copy. A use that fails because the troop is
 * busy goes into waiting_, which OnFrame works off. Both Select and SelectTroop rely on Setup
 * having run, and ending an aim goes through SelectTroop(nullptr), which clears troop buttons and
 * combiner alike.
 */
#include "screens/battle/hud/techniques/technique_choice.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/input/input.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_area.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "records/config/combat.h"
#include "screens/battle/hud/combiner/combiner_mode.h"
#include "screens/battle/hud/mana/battle_mana_bar.h"
#include "screens/battle/hud/mana/deploy_mana_overlay.h"
#include "screens/battle/hud/techniques/tapped_target.h"
#include "screens/battle/hud/techniques/technique_info_tip.h"
#include "screens/battle/hud/techniques/technique_tap_controller.h"
#include "screens/battle/hud/techniques/troop_technique_button_controller.h"
#include "session/client.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/entity_technique.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "ui/labels/populate_util.h"
#include "view/world/world_view.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

void TechniqueChoice::Declare(Settings& settings) {
  WorldDependent::Declare(settings);
  settings.Add("manaBar", manaBar_);
  settings.Require("techniqueButtons", techniqueButtons_);
  settings.Require("techniqueTapController", techniqueTapController_);
  settings.Add("techniqueInfoTip", techniqueInfoTip_);
  settings.Add("targetModeOverlay", targetModeOverlay_);
  settings.Add("targetTip", targetTip_);
  settings.Add("descriptions", descriptions_);
}

// Finding the combiner here is also what starts OnFrame, which does nothing until combiner_ is
// set. A world without a shuttle gets no troop buttons, and the loop then has nothing to connect.
void TechniqueChoice::Setup(std::function<void(BattleDeployButton&)> onClick) {
  combiner_ = Object().Get<CombinerMode>();
  const TroopShuttle* shuttle = World()->AttackerState()->Shuttle();
  if (shuttle) techniqueButtons_->Setup(shuttle->Troops());
  for (DeployTechniqueButton* button : techniqueButtons_->DeployTechniqueButtons()) {
    button->onClick = onClick;
    Listen(button->techniquePressChanged, [this] { ShowInfo(SelectedOfTroop()); });
  }
}

// The order matters: whatever changes the selection runs before ShowAim and ShowMana, so overlay,
// tip and mana show this frame's choice and not the last one's.
void TechniqueChoice::OnFrame() {
  if (!combiner_) return;
  CheckReady();
  UseWaiting();
  DropUnusable();
  ShowAim();
  ShowMana();
  timeSinceVoice_ += SceneClock().DeltaTime();
}

// ---- Selecting ----

void TechniqueChoice::Select(const config::TroopTemplate* troop,
                             const BattleDeployButton* clicked) {
  // A clicked button outweighs the troop. Every button gets a call, since those not meant must be
  // told to let go. Once a meant button that can be selected has been asked, the later ones get
  // false: of a troop's two usable buttons, only the first is asked.
  const DeployTechniqueButton* selected = nullptr;
  bool asked = false;
  for (DeployTechniqueButton* button : techniqueButtons_->DeployTechniqueButtons()) {
    const bool meant = clicked ? button == clicked : button->TroopTemplate() == troop;
    button->SetSelection(meant && !asked);
    asked |= meant && button->CanSelectTechnique();
    if (button->Selected()) selected = button;
  }
  ShowInfo(selected);
}

void TechniqueChoice::SelectTroop(const TileEntity* troop) {
  Select(troop ? troop->TemplateAsTroop() : nullptr, nullptr);
  combiner_->SelectTechnique(nullptr);
}

void TechniqueChoice::ShowInfo(const DeployTechniqueButton* selected) {
  const bool aims = selected && selected->TroopEntity();
  if (aims && techniqueInfoTip_) {
    techniqueInfoTip_->SetTroopTechnique(*selected->TroopEntity(), *selected->Technique(),
                                         selected->TechniqueLevel());
  }
  SetActiveIfExists(techniqueInfoTip_, aims);
  World()->BattleDirector()->DraggingSpellChange(aims);
}

// A troop's button comes before the combiner's.
DeployTechniqueButton* TechniqueChoice::Selected() const {
  DeployTechniqueButton* ofTroop = SelectedOfTroop();
  return ofTroop ? ofTroop : combiner_->SelectedTechnique();
}

DeployTechniqueButton* TechniqueChoice::SelectedOfTroop() const {
  for (DeployTechniqueButton* button : techniqueButtons_->DeployTechniqueButtons()) {
    if (button->Selected()) return button;
  }
  return nullptr;
}

// ---- Every frame ----

void TechniqueChoice::ShowAim() {
  const TileEntity* aiming = techniqueTapController_->GetSelectedUnit();
  SetActiveIfExists(targetModeOverlay_, aiming);
  if (!aiming) return;
  const config::TechniqueTemplate& aimed = *techniqueTapController_->GetSelectedTechniqueTemplate();
  const std::vector<TileEntity*> targets = GetValidTargetsForTroop(*aiming, aimed);
  // A technique aimed at a location needs no unit in range, so an empty target list doesn't count
  // against it.
  const bool hasTarget = aimed.targetsLocation || !targets.empty();
  PopulateUtil::Populate(targetTip_, Lang::Tran(hasTarget ? "battle-aim" : "battle-aim-nothing"));
  for (Widget* description : descriptions_) MakeWayFor(targets, *description);
}

// A target behind it is seen, and can be tapped.
void TechniqueChoice::MakeWayFor(const std::vector<TileEntity*>& targets, Widget& description) {
  constexpr float kFaded = 0.35f;
  const bool isInTheWay = std::ranges::any_of(
      targets, [&](const TileEntity* target) { return IsBehind(*target, description); });
  description.SetAlpha(isInTheWay ? kFaded : 1);
  if (auto* touch = description.Object().Get<TouchArea>()) touch->SetEnabled(!isInTheWay);
}

// Finds the cheapest technique that can be selected; on a tie the earlier button wins, so costs of
// 5, 3 and 3 give the second. The voice is heard only on the change from none ready to some.
// areReady_ is updated before the early return, or the next change would go unnoticed. A change
// within the quiet seconds stays silent for good, as the next frame already counts as ready.
void TechniqueChoice::CheckReady() {
  constexpr float kQuietSeconds = 2;  // after a deployment
  const TileEntity* cheapest = nullptr;
  int32_t lowestCost = std::numeric_limits<int32_t>::max();
  for (const DeployTechniqueButton* button : techniqueButtons_->DeployTechniqueButtons()) {
    if (!button->CanSelectTechnique() || !button->TroopEntity()) continue;
    const int32_t cost = button->TroopEntity()->Technique()->GetManaCost(button->Technique()->id);
    if (cost >= lowestCost) continue;
    lowestCost = cost;
    cheapest = button->TroopEntity();
  }

  const bool wereReady = std::exchange(areReady_, cheapest != nullptr);
  if (!cheapest) return;
  if (!wereReady && timeSinceVoice_ > kQuietSeconds) {
    PlaySquadDependentSoundEvent(*World(), "abilities_ready");
  }
  if (Tunables().TechniqueTap_AutoSelect && !Selected()) SelectTroop(cheapest);
}

// The player could neither use it nor deselect it, and the battle would stay slow.
void TechniqueChoice::DropUnusable() {
  const DeployTechniqueButton* selected = Selected();
  if (!selected || !selected->IsDisabledAndSelected()) return;
  SelectTroop(nullptr);
  Logger::InfoCh(LogChannels::UI, "BUTTON WAS DISABLED BUT SELECTED!!");
}

// The overlay is rebuilt only when the selected button changes, not each frame. aimedManaOf_ is
// merely compared, never dereferenced. An overlay that TryUse has handed over as deployed is no
// longer in aimedMana_, so it isn't cancelled here.
void TechniqueChoice::ShowMana() {
  const DeployTechniqueButton* aimed = Selected();
  if (std::exchange(aimedManaOf_, aimed) == aimed) return;
  if (aimedMana_) aimedMana_->Cancelled();
  const TileEntity* unit = aimed && manaBar_ ? aimed->TroopEntity() : nullptr;
  aimedMana_ = !unit
                   ? nullptr
                   : DeployManaOverlay::Create(
                         unit->Technique()->GetManaCost(aimed->Technique()->id), *unit, *manaBar_);
}

// ---- Taps ----

bool TechniqueChoice::SelectTroopAt(Vector3 ground) {
  // An ally is then meant as the target.
  const config::TechniqueTemplate* aimed = techniqueTapController_->GetSelectedTechniqueTemplate();
  if (!Tunables().TechniqueTap_Enabled || (aimed && aimed->canTargetAllies)) return false;

  const auto distanceTo = [&](const TileEntity& entity) {
    return Distance(View()->GetGroundPointBehind(entity.CenterPosition()), ground);
  };
  const TileEntity* nearest = nullptr;
  float nearestDistance = Tunables().TechniqueTap_SelectRadius;
  // Troops crowd around what they attack: a tap on a target isn't for the troop beside it.
  if (aimed) {
    // Each target narrows the radius within which a troop may be picked. With a radius of 3 and a
    // target 2.5 away whose own radius is 1, a troop must be nearer than 1.5. A tap inside the
    // target's radius gives a negative limit, which no troop can beat.
    for (const TileEntity* target :
         GetValidTargetsForTroop(*techniqueTapController_->GetSelectedUnit(), *aimed)) {
      nearestDistance =
          std::min(nearestDistance, distanceTo(*target) - target->Position().PhysicalRadius());
    }
  }
  // Nor is one on a target, or on the mark over it, for a flyer who hovers before them.
  const bool hitsTarget =
      FindTargetInSight(*techniqueTapController_, Service<Input>().PointerPosition()) != nullptr;
  for (const DeployTechniqueButton* button : techniqueButtons_->DeployTechniqueButtons()) {
    if (!button->CanDoTechnique()) continue;
    // Only units above the ground are passed over here; those on it are still judged by distance.
    if (hitsTarget && button->TroopEntity()->CenterPosition().z > 0) continue;
    const float distance = distanceTo(*button->TroopEntity());
    if (distance >= nearestDistance) continue;
    nearestDistance = distance;
    nearest = button->TroopEntity();
  }
  if (nearest) SelectTroop(nearest);
  return nearest != nullptr;
}

// Nothing comes back if no button was selected, or if the tap hit no valid target; the latter also
// ends the aiming. A refusal other than for being busy keeps the selection, so that the player can
// tap elsewhere.
std::optional<TryDeployResult> TechniqueChoice::TryUse(Vector3 tapped, const Deploy& deploy) {
  DeployTechniqueButton* button = Selected();
  if (!button) return std::nullopt;
  std::optional<TryDeployResult> result;
  const Vector3 ground =
      AimedGround(*techniqueTapController_, Service<Input>().PointerPosition(), tapped);
  if (techniqueTapController_->IsValidTargetAt({ground.x, ground.y})) {
    result = deploy(*button, ground);
  }
  // While he aims, the battle is so slow that the moment wouldn't pass.
  if (result == TryDeployResult::FailBusy) {
    constexpr float kPatienceSeconds = 3;
    // A newer order replaces the button's older one, which keeps a single entry for each button.
    // The wait then counts as success, so the aiming ends and the mana overlay is told of the
    // deployment at once.
    std::erase_if(waiting_, [button](const Waiting& each) { return each.button == button; });
    waiting_.push_back({button, {ground.x, ground.y}, kPatienceSeconds});
    result = TryDeployResult::Success;
  }
  if (result == TryDeployResult::Success && aimedMana_) {
    // Taken out of the member first, so that the next ShowMana finds nothing to cancel.
    std::exchange(aimedMana_, nullptr)->Deployed({ground.x, ground.y});
  }
  if (!result || result == TryDeployResult::Success) SelectTroop(nullptr);
  return result;
}

// Tries each waiting order again every frame, and keeps it only while the answer is FailBusy. When
// its time is up or its button is gone, it counts as FailGeneric and is reported through refused.
// Once techniques may no longer be deployed, all orders are dropped without a report. Listeners of
// refused are called while waiting_ is being walked, so they mustn't change it.
void TechniqueChoice::UseWaiting() {
  if (!World()->MayDeployTechnique()) waiting_.clear();
  std::erase_if(waiting_, [this](Waiting& each) {
    each.secondsLeft -= SceneClock().DeltaTime();
    const TryDeployResult result = each.button && each.secondsLeft > 0
                                       ? each.button->TryDeploy(each.tile)
                                       : TryDeployResult::FailGeneric;
    if (result == TryDeployResult::FailBusy) return false;
    if (result != TryDeployResult::Success) {
      refused.Raise(result, Vector3{each.tile.x, each.tile.y, 0});
    }
    return true;
  });
}

REGISTER_COMPONENT(TechniqueChoice);

}  // namespace vorn
