/*
 * Directs a stage with one main place, places for minions and a camera that moves between two
 * poses. SetTroop hands the entity to the main place and, only if something changed there, refills
 * the minions' places with what it spawns. The poses are read once from marker cameras in
 * OnCreated, and Animate applies them to the main camera. Taps and form changes go straight to the
 * main place.
 */
#include "screens/shared/showcase/troop_left_and_central_background_view.h"

#include <utility>

#include "config/access/config.h"
#include "config/entities/factions.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "model/profile/user_profile.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "session/session.h"
#include "view/effects/random_motion.h"
#include "view/troops/troop_view_component.h"

namespace vorn {
namespace {

// One that floats does so from the start, and not in step with the others.
void SetAfloat(const Troop3DContainer& place) {
  // At a frame time of 1/60 s, 100 steps put the motion about 1.67 s ahead of its start.
  constexpr int kStepsAhead = 100;
  auto* motion =
      place.GetTroop() ? place.GetTroop()->Object().GetInChildren<RandomMotion>() : nullptr;
  if (!motion) return;
  motion->EnableMotion();
  for (int i = 0; i < kStepsAhead; ++i) motion->Step(SceneClock().DeltaTime());
}

}  // namespace

void TroopLeftAndCentralBackgroundView::Declare(Settings& settings) {
  DialogBackgroundScene::Declare(settings);
  settings.Require("troopContainer", troopContainer_);
  settings.Require("mainCamera", mainCamera_);
  settings.Add("minionContainers", minionContainers_);
  settings.Add("cameraAnimator", cameraAnimator_);
  settings.Add("centralCamera", centralCamera_);
  settings.Add("troopLeftCamera", troopLeftCamera_);
}

void TroopLeftAndCentralBackgroundView::OnCreated() {
  DialogBackgroundScene::OnCreated();
  // Without its marker a keyframe stays empty, and Animate then sets no pose on the camera.
  if (centralCamera_) centralKeyframe_ = CameraKeyframe::Capture(*centralCamera_);
  if (troopLeftCamera_) troopLeftKeyframe_ = CameraKeyframe::Capture(*troopLeftCamera_);
  mainCamera_->Object().SetActive(true);
  for (const auto& place : minionContainers_) {
    // Minions may load later than this, so floating waits for their event; after a failed load
    // GetTroop is null and nothing is done.
    if (place) Listen(place->troopLoaded, [place] { SetAfloat(*place); });
  }
}

// ---- Who stands there ----

bool TroopLeftAndCentralBackgroundView::SetTroop(std::shared_ptr<const IEntity3DView> entity,
                                                 bool isStasisLocked,
                                                 const std::string& postLoadAnimationTrigger) {
  const bool isNew = troopContainer_->Setup(
      std::move(entity), {.locked = isStasisLocked, .trigger = postLoadAnimationTrigger});
  // An unchanged troop keeps its minions, so they aren't gone through again.
  if (isNew) ShowMinions(isStasisLocked);
  return isNew;
}

// They serve the shown troop's side, whoever its techniques name.
void TroopLeftAndCentralBackgroundView::ShowMinions(bool isStasisLocked) {
  if (!Config::IsFeatureEnabled(ClientFeatureType::ShowMinionsInSpaceship)) return;
  const IEntity3DView* master = troopContainer_->CurrentView();
  // With no master or a locked one the list is empty, and the last loop below clears the places.
  const TroopList spawned = master && !isStasisLocked ? master->GetSpawnedTroops() : TroopList();
  TroopList minions;
  for (const config::TroopTemplate* troop : spawned) {
    const config::TroopTemplate* own =
        GetEquivalentTroopForFaction(Data(), troop, master->GetFaction());
    // Those without a counterpart are left out and the rest close up: if the second of three has
    // none, the third takes place 1.
    if (own) minions.push_back(own);
  }
  for (size_t i = 0; i < minionContainers_.size(); ++i) {
    if (!minionContainers_[i]) continue;
    // Null empties a place left over from a larger group; minions beyond the last place aren't
    // shown.
    minionContainers_[i]->SetupTroop(i < minions.size() ? minions[i] : nullptr);
  }
}

void TroopLeftAndCentralBackgroundView::HideMinions() {
  SceneObjectUtils::SetAllActive(false, minionContainers_);
}

void TroopLeftAndCentralBackgroundView::HandleTap() {
  troopContainer_->HandleTap();
}

void TroopLeftAndCentralBackgroundView::SetChangeFormState(config::TransformedFormType form) {
  troopContainer_->SetChangeFormState(form);
}

// ---- Its camera ----

void TroopLeftAndCentralBackgroundView::AnimateToCentralPosition(float seconds) {
  Animate(true, centralKeyframe_, seconds);
}

void TroopLeftAndCentralBackgroundView::AnimateToTroopLeftPosition(float seconds) {
  Animate(false, troopLeftKeyframe_, seconds);
}

void TroopLeftAndCentralBackgroundView::Animate(bool central,
                                                const std::optional<CameraKeyframe>& keyframe,
                                                float seconds) {
  if (cameraAnimator_) cameraAnimator_->SetBool("central", central);
  if (keyframe) keyframe->SetOn(*mainCamera_, seconds);
}

void TroopLeftAndCentralBackgroundView::DisableCameraAnimation() {
  if (cameraAnimator_) cameraAnimator_->SetEnabled(false);
}

REGISTER_COMPONENT(TroopLeftAndCentralBackgroundView);

}  // namespace vorn
