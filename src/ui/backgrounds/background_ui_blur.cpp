/*
 * Shows a picture behind the dialogs and moves it through two phases, coming in and fading out,
 * which OnFrame() advances by `motion_`. The picture is either drawn here by the cameras into
 * `captured_`, or handed in ready. Whether `captured_` is held also decides whether blur passes
 * may run, since they write into the texture itself. Once the fade ends, the object is deactivated
 * and the texture let go.
 */
#include "ui/backgrounds/background_ui_blur.h"

#include <algorithm>
#include <utility>

#include "content/device/vorn_device.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/screen.h"
#include "engine/drawing/textures/target_pool.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/sprites/picture.h"
#include "engine/widgets/ui_utils.h"
#include "session/client.h"
#include "ui/backgrounds/background_ui_acclerometer.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

BackgroundUIBlur& BackgroundUIBlur::Create(SceneObject& uiRoot) {
  const auto& part = Service<Assets>().Load<ObjectTemplate>("ui/parts/blurred_background");
  return *Handle<BackgroundUIBlur>(UIUtils::AddChild(uiRoot, part).Get<BackgroundUIBlur>());
}

void BackgroundUIBlur::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("picture", picture_);
  settings.Require("parallax", parallax_);
  settings.Require("blur", blur_);
  settings.Add("tint", tint_);
}

void BackgroundUIBlur::BlurOutCamera(const std::vector<Handle<Camera>>& cameras) {
  if (!Service<VornDevice>().IsBlurSupported()) {
    // Without blur a tiny plain texture takes the place of the screen's. The cameras draw only
    // into a texture that has a target, but are disabled either way.
    captured_ = std::make_shared<Texture>(Image(2, 2, PixelFormat::kRgb));
  } else if (!captured_) {
    const Screen& screen = Service<Screen>();
    captured_ = Service<TargetPool>().Borrow({screen.Width(), screen.Height()});
  }
  for (Camera* camera : cameras) {
    if (!camera || !camera->Object().IsActiveInHierarchy()) continue;
    if (captured_->Target()) {
      // The camera is redirected for this one drawing, and gets its usual target back before it is
      // disabled.
      const Handle<Texture> usual = std::exchange(camera->target, captured_.get());
      camera->DrawNow();
      camera->target = usual;
    }
    camera->SetEnabled(false);
  }
  BlurIn(captured_.get());
}

void BackgroundUIBlur::BlurIn(Texture* picture) {
  Show(picture);
  Object().SetActive(true);
  motion_ = Motion::kIn;
  blurInTime_ = 0;
  // The fade keeps its progress in this colour's alpha, so coming in again after a fade has to
  // start from full white.
  picture_->SetColor(kWhite);
  parallax_->SetMultiplier(0);
  DoBlurPass();
}

void BackgroundUIBlur::BlurOut() {
  // Only switches the phase. The fade starts from the alpha that the picture has, also when it was
  // still coming in.
  motion_ = Motion::kOut;
}

void BackgroundUIBlur::BlurOutImmediate() {
  motion_ = Motion::kNone;
  Object().SetActive(false);
  Show(nullptr);
}

void BackgroundUIBlur::Show(Texture* picture) {
  picture_->SetTexture(picture);
  // Any other picture, or none, ends the hold on the captured one. It comes after SetTexture(), so
  // that the widget has left the old texture before it may go.
  if (picture != captured_.get()) captured_.reset();
}

void BackgroundUIBlur::OnFrame() {
  if (motion_ == Motion::kIn) ComeIn(TweenDeltaSeconds(true));
  if (motion_ == Motion::kOut) FadeOut(TweenDeltaSeconds(true));
}

void BackgroundUIBlur::ComeIn(float seconds) {
  // The lower limit also keeps the divisions below from dividing by zero.
  const float length = std::max(0.25f, RootUI::Instance().fades.backgroundIn);
  // Passes add up, so the blur deepens with each frame. At the low level of detail the single pass
  // from BlurIn() has to do.
  if (Service<VornDevice>().generalLOD != ELODLevel::Low) DoBlurPass();
  blurInTime_ = std::min(blurInTime_ + seconds, length);
  // std::min returns `length` itself at the end, so the exact comparison does come true.
  if (blurInTime_ == length) motion_ = Motion::kNone;
  parallax_->SetMultiplier(Eased(Ease::kInOutSine, blurInTime_ / length));
  picture_->SetColor(Blend(kWhite, tint_, blurInTime_ / length));
}

void BackgroundUIBlur::FadeOut(float seconds) {
  // The alpha is the only record of the fade: at 3 per second it goes from 1 to 0 in a third of a
  // second.
  const float alpha = picture_->GetColor().a - 3 * seconds;
  if (alpha <= 0) return BlurOutImmediate();
  Color color = Blend(kWhite, tint_, alpha);
  color.a = alpha;
  picture_->SetColor(color);
  // The parallax goes twice as fast: an alpha of 0.75 gives 0.5, and from 0.5 down SetMultiplier()
  // clamps the result to 0.
  parallax_->SetMultiplier(2 * alpha - 1);
}

// Down to a quarter of the size and up again; each pass blurs what the last has left.
void BackgroundUIBlur::DoBlurPass() {
  // A picture handed to BlurIn() never gets past this, as Show() has dropped `captured_`; that is
  // what leaves it unchanged.
  if (!captured_ || !captured_->Target()) return;
  // The material is shared and const, so the settings go on a copy.
  const std::unique_ptr<Material> blur = blur_->Copy();
  blur->Set("Spread", Tunables().UI_BlurSpread);
  blur->Set("TextSize", Vector4{1.0f / captured_->Width(), 1.0f / captured_->Height()});
  // A capture of 1920 by 1080 goes through 480 by 270. The lower limit of 1 keeps a side from
  // becoming 0.
  const auto small = Service<TargetPool>().Borrow({std::max(captured_->Width() / 4, 1),
                                                   std::max(captured_->Height() / 4, 1),
                                                   TargetFormat::Holds::kColor});
  Service<Drawing>().Copy(*captured_, *small, blur.get());
  Service<Drawing>().Copy(*small, *captured_);
}

REGISTER_COMPONENT(BackgroundUIBlur);

}  // namespace vorn
