/*
 * Keeps a stage of its own for a wanted model and redraws it when needed. Show records the wish
 * and starts Load, which waits for the template, builds the stage and raises modelShown;
 * OnLateFrame then draws. Disabling strikes the stage but keeps the wish, from which enabling
 * loads it afresh.
 */
#include "screens/shared/portraits/qv_ui_camera_widget.h"

#include <algorithm>
#include <utility>

#include "content/loading/resource_loader.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/particles/particles.h"
#include "engine/templates/component_class.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"

namespace vorn {

void QVUICameraWidget::Show(ModelPortrait model, bool greyedOut) {
  Strike();
  wanted_ = std::move(model);
  greyedOut_ = greyedOut;
  SetGrey(greyedOut);
  // While inactive it just remembers the model; OnEnabled calls Show again with it.
  if (wanted_ && IsActiveAndEnabled()) Start(Load());
}

void QVUICameraWidget::OnEnabled() {
  DrawnPicture::OnEnabled();
  if (wanted_) Show(wanted_, greyedOut_);
}

void QVUICameraWidget::OnDisabled() {
  DrawnPicture::OnDisabled();
  Strike();
}

FrameRoutine QVUICameraWidget::Load() {
  Handle<ObjectTemplate> model;
  const auto keep = [&model](Asset* asset) { model = dynamic_cast<ObjectTemplate*>(asset); };
  co_await Service<ResourceLoader>().LoadAsyncTask(wanted_.modelId, keep);
  if (model) stage_ = PortraitStage::Create();
  if (!stage_) co_return;

  model_ = &stage_->Put(*model, wanted_, "PrepareFor3DPortrait");
  // Put has already posed the model, so it freezes in that pose, and ModelMoves no longer counts
  // these parts.
  if (greyedOut_) {
    for (auto* animator : model_->GetAllInChildren<Animator>()) animator->SetEnabled(false);
    for (auto* player : model_->GetAllInChildren<ClipPlayer>()) player->SetEnabled(false);
  }
  needsRender_ = true;
  modelShown.Raise(*model_);
}

void QVUICameraWidget::Strike() {
  // Stopped first, so that a Load still waiting can't put up a stage after this one is gone.
  StopRoutines();
  if (stage_) stage_->Object().Destroy();
  stage_ = nullptr;
  model_ = nullptr;
  DropTarget();
}

// ---- Drawing ----

void QVUICameraWidget::OnLateFrame() {
  if (!stage_ || !model_ || !IsInView()) return;

  needsRender_ |= FitTarget();
  // The exchange stands first so that the flag is cleared whichever condition holds. Out of view
  // the early return leaves it set, and the drawing is made up for later.
  if (std::exchange(needsRender_, false) || continuous_ || ModelMoves()) {
    stage_->Draw(Target(), place_);
  }
}

bool QVUICameraWidget::ModelMoves() const {
  const auto plays = [](const ClipPlayer* player) {
    return player->IsEnabled() && player->IsPlaying();
  };
  const SceneObject& all = stage_->Object();
  return std::ranges::any_of(all.GetAllInChildren<Animator>(), &Animator::IsEnabled) ||
         std::ranges::any_of(all.GetAllInChildren<ClipPlayer>(), plays) ||
         std::ranges::any_of(all.GetAllInChildren<Particles>(), &Particles::IsPlaying);
}

void QVUICameraWidget::Declare(Settings& settings) {
  DrawnPicture::Declare(settings);
  settings.Add("continuous", continuous_);
  settings.Add("sideRoom", place_.sideRoom);
  settings.Add("headRoom", place_.headRoom);
  settings.Add("stands", place_.stands);
}

REGISTER_ELEMENT(QVUICameraWidget, "cameraWidget");

}  // namespace vorn
