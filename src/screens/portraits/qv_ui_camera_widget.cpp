/*
 * Draws a model on a stage of its own into a borrowed texture, which the base class shows as its
 * picture. Show notes what is wanted and starts Load, which fills the stage; OnLateFrame then fits
 * the texture to the widget and draws when there is a need. Strike takes all of this down but
 * leaves the wish, from which OnEnabled starts again.
 */
#include "screens/portraits/qv_ui_camera_widget.h"

#include <algorithm>
#include <utility>

#include "content/loading/resource_loader.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/textures/target_pool.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/particles/particles.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/ui_root.h"
#include "screens/portraits/portrait_stage.h"

namespace vorn {

void QVUICameraWidget::Show(ModelPortrait model, bool greyedOut) {
  // Stops a load that is still running, so an earlier model cannot arrive after a later one.
  Strike();
  wanted_ = std::move(model);
  greyedOut_ = greyedOut;
  SetGrey(greyedOut);
  // While the widget is inactive the wish is only kept, and OnEnabled loads it.
  if (wanted_ && IsActiveAndEnabled()) Start(Load());
}

void QVUICameraWidget::OnEnabled() {
  Picture::OnEnabled();
  if (wanted_) Show(wanted_, greyedOut_);
}

void QVUICameraWidget::OnDisabled() {
  Picture::OnDisabled();
  Strike();
}

FrameRoutine QVUICameraWidget::Load() {
  Handle<ObjectTemplate> model;
  const auto keep = [&model](Asset* asset) { model = dynamic_cast<ObjectTemplate*>(asset); };
  co_await Service<ResourceLoader>().LoadAsyncTask(wanted_.modelId, keep);
  if (model) stage_ = PortraitStage::Create();
  if (!stage_) co_return;

  model_ = &stage_->Put(*model, wanted_, "PrepareFor3DPortrait");
  if (greyedOut_) {
    for (auto* animator : model_->GetAllInChildren<Animator>()) animator->SetEnabled(false);
    for (auto* player : model_->GetAllInChildren<ClipPlayer>()) player->SetEnabled(false);
  }
  // The drawing waits for OnLateFrame, so what the listeners change on the model is already in its
  // first picture.
  needsRender_ = true;
  modelShown.Raise(*model_);
}

void QVUICameraWidget::Strike() {
  StopRoutines();
  if (stage_) stage_->Object().Destroy();
  stage_ = nullptr;
  model_ = nullptr;
  // The picture lets go of the texture before the widget gives up its share of it.
  SetTexture(nullptr);
  target_.reset();
}

// ---- Drawing ----

void QVUICameraWidget::OnLateFrame() {
  if (!stage_ || !model_ || !IsInView()) return;

  // Where several samples for a pixel are dear, a larger texture makes the edges smooth.
  const int samples = Service<Drawing>().samples;
  // With one sample, a widget of 280 by 280 pixels gets a texture of 560 by 560.
  const Vector2 pixels = SizeInPixels() * (samples > 1 ? 1.0f : 2.0f);
  const TargetFormat format{.width = static_cast<int>(pixels.x),
                            .height = static_cast<int>(pixels.y),
                            .samples = samples};
  if (!target_ || target_->Target() != format) {
    target_ = Service<TargetPool>().Borrow(format);
    SetTexture(target_.get());
    needsRender_ = true;
  }
  // The early return above leaves needsRender_ set, so a change made out of view is drawn once the
  // widget is back in view.
  if (std::exchange(needsRender_, false) || continuous_ || ModelMoves()) stage_->Draw(*target_);
}

Vector2 QVUICameraWidget::SizeInPixels() const {
  const UiRoot* root = UiRoot::Of(Object());
  const Vector2 pixels = Size() * (root ? root->PixelsPerUnit() : 1);
  // Half the largest side, so that the doubling in OnLateFrame still fits; at least 1, so that no
  // side is zero.
  constexpr float kMost = Image::kMaxSide / 2;
  return {std::clamp(std::round(pixels.x), 1.0f, kMost),
          std::clamp(std::round(pixels.y), 1.0f, kMost)};
}

bool QVUICameraWidget::IsInView() const {
  const auto overlaps = [this](const SceneObject& space, const Rect& rect) {
    return !Intersection(Transformed(LocalRect(), SpaceBetween(Object(), &space)), rect).IsEmpty();
  };
  // Every clipping panel above counts, as an inner one may itself lie outside an outer one.
  for (const SceneObject* above = &Object(); above; above = above->Parent()) {
    const Panel* panel = above->Get<Panel>();
    if (panel && panel->Clips() && !overlaps(*above, panel->ClipRect())) return false;
  }
  const UiRoot* root = UiRoot::Of(Object());
  return root && overlaps(root->Object(), root->LocalRect());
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
  Picture::Declare(settings);
  settings.Add("continuous", continuous_);
}

REGISTER_ELEMENT(QVUICameraWidget, "cameraWidget");

}  // namespace vorn
