/*
 * Shows a unit's technique by listening to the simulation and by checking the unit in each update.
 * The start and end events move the camera and set ramInProgress_, which makes OnUpdate handle the
 * streak and the hiding of the form as well as the target flag. Once the battle is over the
 * component switches itself off, and OnRelease hands back whatever is still in use.
 */
#include "view/troops/entity_technique_view.h"

#include <algorithm>

#include "config/entities/assets.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "records/config/combat.h"
#include "records/config/view.h"
#include "sim/battle/battle_director.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_position.h"
#include "view/cameras/iso_camera.h"
#include "view/effects/vfx_utils.h"
#include "view/entities/model.h"
#include "view/troops/troop_view_component.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr float kFlagDelaySeconds = 0.1f;  // from the unit's first being shown

IsoCamera* FollowingCamera() {
  return WorldView::Current() ? WorldView::Current()->camera.Get() : nullptr;
}

}  // namespace

void EntityTechniqueView::OnInit() {
  // Undoes the switching off in OnBattleOver, in case this component has served an earlier entity.
  SetEnabled(true);
  secondsUntilFlag_ = kFlagDelaySeconds;
  if (EntityTechnique* technique = Entity().Technique()) {
    ListenWhileBound(technique->onStartTechnique, [this] { OnStartedTechnique(); });
    ListenWhileBound(technique->onEndTechnique, [this] { OnEndedTechnique(); });
  }
  if (BattleDirector* director = Entity().World().BattleDirector()) {
    ListenWhileBound(director->onCastleDestroyed, [this] { OnBattleOver(); });
    ListenWhileBound(director->stageChanged, [this](BattleDirectorStage stage) {
      if (stage == BattleDirectorStage::Finished) OnBattleOver();
    });
  }
}

void EntityTechniqueView::OnRelease() {
  // Covers a unit that is released in the middle of its technique: the camera lets go of it and
  // its form is shown again. It has to run while ramSpeedVfx_ is still held.
  OnEndedTechnique();
  ClearTargetFlag();
  if (SceneObject* streak = std::exchange(ramSpeedVfx_, {})) ReleaseOrDestroy(*streak);
}

void EntityTechniqueView::OnStartedTechnique() {
  IsoCamera* camera = FollowingCamera();
  // The camera follows only units of the attacking side.
  if (camera && &Entity().Owner() == Entity().World().OffensiveOwner()) {
    camera->StartFollowingEntityForTechnique(Entity());
  }
  // As gives null for a technique of another kind, so the pointer also tells whether a ram is
  // going on.
  ramInProgress_ =
      veskel::As<config::TechniqueWarrior>(Entity().Technique()->GetTechniqueTemplate());
}

void EntityTechniqueView::OnEndedTechnique() {
  if (IsoCamera* camera = FollowingCamera()) camera->StopFollowingEntityForTechnique(Entity());
  ramInProgress_ = nullptr;
  SceneObjectUtils::SetActiveIfExists(ramSpeedVfx_.Get(), false);
  // The ram may have hidden the form, and with ramInProgress_ cleared no later update would show
  // it again.
  if (const auto* troop = Object().Get<TroopViewComponent>()) {
    SceneObjectUtils::SetActiveIfExists(troop->ActiveSubView(), true);
  }
}

void EntityTechniqueView::OnBattleOver() {
  // Without this the next update would make the flag anew.
  SetEnabled(false);
  ClearTargetFlag();
}

void EntityTechniqueView::OnUpdate() {
  UpdateTargetFlag();
  if (ramInProgress_) UpdateRamBehaviour();
}

void EntityTechniqueView::UpdateTargetFlag() {
  // The frame that uses up the delay still returns. With frames of 0.04 s the rest goes 0.06,
  // 0.02, -0.02, and the fourth update is the first to look for a target.
  if (secondsUntilFlag_ > 0) {
    secondsUntilFlag_ -= SceneClock().DeltaTime();
    return;
  }
  const EntityTechnique* technique = Entity().IsRemoved() ? nullptr : Entity().Technique();
  const auto target = technique ? technique->GetTechniqueTarget() : std::nullopt;
  if (!target) return ClearTargetFlag();
  const auto& makeFlag = Service<TechniqueHud>().makeTargetFlag;
  // No flag is made while no screen has supplied a maker. If the maker returns null, it is asked
  // again in the next update.
  if (!flag_ && makeFlag) flag_ = makeFlag(Entity());
  if (flag_) flag_->MoveTo(*target + Vector3{0, 0, FlagHeight(*target)});
}

// It goes up over the unit's head when that gets to the target: a giant would be behind its flag.
float EntityTechniqueView::FlagHeight(Vector3 target) const {
  const config::TroopView* view = GetView(&Entity().Template());
  const float radius = Entity().Position().PhysicalRadius();
  if (!view || radius <= 0) return 0;
  // The distance is measured on the ground in radii of the unit. At two radii or more the flag
  // stays at the target's height, at 1.5 it is raised by half the scaled health bar offset, and
  // from one radius inwards by all of it. The check above keeps a zero radius out of the division.
  const float away = Distance(ToVector2(target), ToVector2(Entity().CenterPosition())) / radius;
  return view->scaleFactor * view->healthBarOffset * std::clamp(2 - away, 0.0f, 1.0f);
}

void EntityTechniqueView::ClearTargetFlag() {
  if (TechniqueTargetFlag* flag = std::exchange(flag_, nullptr)) flag->FlagObject().Destroy();
}

void EntityTechniqueView::UpdateRamBehaviour() {
  const config::TechniqueWarrior& ram = *ramInProgress_;
  const EntityNavigation* navigation = Entity().IsRemoved() ? nullptr : Entity().Navigation();
  // Squares are compared, which saves the root.
  const bool isFast = navigation && SqrMagnitude(navigation->VelocityAsUnitsPerSecond()) >
                                        ram.vfxSpeedThreshold * ram.vfxSpeedThreshold;

  const auto* troop = Object().Get<TroopViewComponent>();
  const TroopSubViewComponent* form = troop ? troop->ActiveSubView() : nullptr;

  // Spawned at the first fast frame; after that it is only switched on and off, so a slower moment
  // in the charge doesn't cost a new one.
  if (isFast && !ramSpeedVfx_) {
    ramSpeedVfx_ = VFXUtils::Spawn(ram.speedVfx(), Entity().ProjectedViewPosition());
  }
  if (SceneObject* streak = ramSpeedVfx_) {
    if (isFast) {
      streak->SetPosition(Entity().ProjectedViewPosition());
      // Asking the entity a second time in a frame would advance its banking.
      streak->SetRotation(form ? form->Object().Rotation() : Entity().ProjectedViewOrientation());
    }
    streak->SetActive(isFast);
  }
  // Only the alternate form vanishes behind its streak, and it returns as soon as the speed drops
  // to the threshold.
  if (ram.hideWhenAboveSpeedThreshold && form && troop->IsAltView(form)) {
    form->Object().SetActive(!isFast);
  }
}

}  // namespace vorn
