/*
 * Puts a combiner's model on the stage and keeps its pose, hologram look and near clip plane in
 * step with the combiner. The combiner's two requests are only noted in nextCombined_; OnFrame
 * picks them up and plays them through Pose. ShowCombiner sets the model itself anew. SetCombiner
 * has to come first, since the clip planes and the level are read from combiner_.
 */
#include "screens/shared/showcase/combiner_lab_view.h"

#include <utility>

#include "content/sound/sound.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "model/army/combiners/combiner.h"
#include "records/config/entity.h"
#include "screens/shared/showcase/entity_3d_view.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "session/session.h"

namespace vorn {

CombinerLabView* CombinerLabView::InstanceAsCombinerView() {
  return dynamic_cast<CombinerLabView*>(Instance());
}

void CombinerLabView::Declare(Settings& settings) {
  TroopLeftAndCentralBackgroundView::Declare(settings);
  settings.Require("celebration", celebration_);
  settings.Add("posts", posts_);
}

// ---- Who stands there ----

// It may have been told to move while its model was still loading.
void CombinerLabView::OnCreated() {
  TroopLeftAndCentralBackgroundView::OnCreated();
  Listen(TroopContainer().troopLoaded, [this] {
    isLoading_ = false;
    TroopContainer().SetAnimationTrigger(combined_ ? "combined" : "uncombined");
  });
}

void CombinerLabView::SetCombiner(Combiner& combiner) {
  combiner_ = &combiner;
  // A request left over from the previous combiner must not be played on this one. Of several
  // requests within one frame the last one counts.
  nextCombined_.reset();
  onCombine_ = combiner.backgroundCombine.Subscribe([this] { nextCombined_ = true; });
  onDecombine_ = combiner.backgroundDecombine.Subscribe([this] { nextCombined_ = false; });
  HideMinions();
  ShowCombiner();
}

void CombinerLabView::ShowCombiner() {
  const config::CombinerLevelTemplate* level = combiner_->LevelTemplate();
  // Without a level there is nothing to load, and the model and the flags stay as they were.
  if (!level) return;
  combined_ = combiner_->ShouldBeCombinedInBackground();
  isHologram_ = combiner_->ShouldBeHolographicInBackground();
  // Or-ed, so that a false result doesn't clear the flag while an earlier load is still under way.
  // Only the troopLoaded listener clears it.
  isLoading_ |= SetTroop(std::make_shared<CombinerEntity3DView>(*level), isHologram_,
                         combined_ ? "combined" : "uncombined");
  SetNearClipPlane(combined_);
}

void CombinerLabView::SetCelebrating(bool celebrating) {
  celebration_->SetActive(false);  // it begins anew
  celebration_->SetActive(celebrating);
}

void CombinerLabView::SetPostsShown(bool shown) {
  SceneObjectUtils::SetAllActive(shown, posts_);
}

// ---- Whole and apart ----

void CombinerLabView::OnFrame() {
  if (!combiner_ || !Session::HasProfile()) return;
  // The hologram look is chosen as the model is set, so a change of it has to go through
  // ShowCombiner again.
  if (isHologram_ != combiner_->ShouldBeHolographicInBackground()) ShowCombiner();
  if (nextCombined_) Pose(*std::exchange(nextCombined_, std::nullopt));
  // Its pieces come nearer than the whole does, but not before they have let go of each other.
  if (isComingApart_ && TroopContainer().IsAnimationPlaying("alt_idle")) {
    isComingApart_ = false;
    SetNearClipPlane(false);
  }
}

void CombinerLabView::Pose(bool combined) {
  combined_ = combined;
  // Pose(true) also calls off a change of the clip plane that OnFrame still had to make for an
  // earlier Pose(false).
  isComingApart_ = !combined;
  if (combined) SetNearClipPlane(true);
  TroopContainer().SetAnimationTrigger(combined ? "combine" : "uncombine");
  Service<Sound>().PostEvent("change_combiner_asc");
}

void CombinerLabView::TryToggleCombineDecombine() {
  if (!TroopContainer().IsTransforming()) Pose(!combined_);
}

// Takes the model back to the combiner's own state after the player has toggled it. combined_
// holds the goal even during a movement, so one that is already on its way there isn't started
// again.
void CombinerLabView::PoseAsItIs() {
  if (!combiner_) return;
  const bool combined = combiner_->ShouldBeCombinedInBackground();
  if (combined_ != combined) Pose(combined);
}

void CombinerLabView::SetNearClipPlane(bool combined) {
  const config::CombinerIdentity& identity = combiner_->IdentityTemplate();
  MainCamera().near = combined ? identity.nearClippingPlane : identity.nearClippingPlaneAlt;
}

REGISTER_COMPONENT(CombinerLabView);

}  // namespace vorn
