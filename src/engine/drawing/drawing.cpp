/*
 * Has the cameras draw in each frame, in their order, into a texture as large as the screen, which
 * the Gpu then shows. A still camera that fills the screen is drawn once into a texture of its
 * own, and that is stretched over the screen until the view or the screen's format changes. If
 * what the other cameras would draw is also unchanged, the screen is neither drawn nor shown
 * again. Passes and screen textures are kept between frames.
 */
#include "engine/drawing/drawing.h"

#include <algorithm>
#include <utility>

#include "engine/assets/assets.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/cameras/camera_pass.h"
#include "engine/drawing/lights/lighting.h"
#include "engine/drawing/screen.h"
#include "engine/scene/roll.h"
#include "engine/scene/scene.h"

namespace vorn {
namespace {

Rect WholeOf(const Texture& target) {
  return Rect::Between({}, target.Size());
}

bool FillsScreen(const Camera& camera) {
  return camera.target == Handle<Texture>() && camera.viewport == Rect{0, 0, 1, 1} &&
         (camera.clear == Camera::Clear::kColor || camera.clear == Camera::Clear::kSky);
}

}  // namespace

Drawing::Drawing()
    : onFrame_(Scene::Current().phases.drawing.Subscribe([this] {
        if (drawsFrames) DrawFrame();
      })) {}

// Here and not in the header, where CameraPass is only declared and a unique_ptr couldn't delete
// it.
Drawing::~Drawing() = default;

void Drawing::Start(std::unique_ptr<Gpu> gpu) {
  gpu_ = std::move(gpu);
  still_ = {};
  // Comes after gpu_ is set, since without a Gpu the answer would be plain.
  SetFine(true);
}

void Drawing::SetFine(bool fine) {
  fine = fine && gpu_ && !gpu_->IsSoftware();
  samples = fine ? 4 : 1;
  Service<Lighting>().fineShadows = fine;
}

void Drawing::Stop() {
  gpu_.reset();
}

void Drawing::ListCameras(std::vector<Camera*>& byOrder) {
  byOrder.clear();
  Service<Roll<Camera>>().ForEach([&](Camera& camera) {
    // A camera goes behind those of equal order, so ties keep the roll's order: A, B and C with
    // orders 0, 1 and 0 give A, C, B.
    byOrder.insert(std::ranges::upper_bound(byOrder, camera.order, {}, &Camera::order), &camera);
  });
}

void Drawing::DrawFrame() {
  ListCameras(cameras_);
  isRepeated_ = gpu_ && RepeatsLastFrame();
  // Without a camera that clears the whole screen, the parts that no viewport covers would keep
  // the last frame's picture.
  if (gpu_ && std::ranges::none_of(cameras_, [](Camera* camera) { return FillsScreen(*camera); })) {
    gpu_->Begin({&ScreenTarget(), WholeOf(ScreenTarget()), kBlack, true});
  }
  // Runs in a repeated frame too: DrawView leaves out the views on the screen, but those into
  // textures are still drawn.
  for (size_t i = 0; i < cameras_.size(); ++i) {
    if (cameras_[i]->IsActiveAndEnabled()) cameras_[i]->DrawNow();
  }
  if (gpu_ && !isRepeated_) gpu_->Show(ScreenTarget());
  // Otherwise a view on the screen that is asked for between frames would be left out.
  isRepeated_ = false;
}

bool Drawing::RepeatsLastFrame() {
  // Covers the time since the last frame. Views into textures that are drawn later in this frame
  // set it again for the next one.
  const bool drewAside = std::exchange(drewAside_, false);
  const auto still = std::ranges::find_if(
      cameras_, [](const Camera* camera) { return camera->isStill && FillsScreen(*camera); });
  if (still == cameras_.end()) {
    still_ = {};
    shown_.Forget();
    return false;
  }
  std::vector<const Camera*> others(cameras_.begin(), cameras_.end());
  std::erase(others, *still);
  // AreRepeatedBy comes first, because it must renew its record even when one of the other
  // conditions fails.
  return shown_.AreRepeatedBy(others, globals) && !drewAside && HasStill(**still);
}

void Drawing::WarmUpShaders() {
  if (!gpu_) return;
  const auto shaders = Service<Assets>().AllLoaded<Shader>();
  for (const Shader* shader : shaders) {
    // What another includes may not compile by itself.
    const auto includesIt = [shader](const Shader* other) {
      // The first condition keeps a shader from ruling out itself, or another with the same code.
      return other->code != shader->code && other->code.find(shader->code) != std::string::npos;
    };
    if (std::ranges::none_of(shaders, includesIt)) gpu_->WarmUp(*shader);
  }
}

void Drawing::DrawView(const Camera& camera) {
  const bool toScreen = camera.target == Handle<Texture>();
  // A handle that differs from an empty one and yet gives nothing had a target that is gone. Its
  // view mustn't land on the screen instead.
  if (!gpu_ || (!toScreen && !camera.target) || camera.PixelRect().IsEmpty()) return;
  if (toScreen && isRepeated_) return;
  if (camera.isStill && FillsScreen(camera)) return DrawStill(camera);
  drewAside_ |= !toScreen;
  RunPass(camera, toScreen ? ScreenTarget() : *camera.target);
}

bool Drawing::HasStill(const Camera& camera) {
  // An empty still_ fails at the camera, before its missing texture is looked at.
  return still_.camera == &camera && still_.worldToClip == camera.WorldToClip() &&
         still_.texture->Target() == ScreenTarget().Target();
}

void Drawing::DrawStill(const Camera& camera) {
  if (!HasStill(camera)) {
    still_ = {&camera, camera.WorldToClip(), std::make_unique<Texture>(*ScreenTarget().Target())};
    RunPass(camera, *still_.texture);
  }
  Stretch(*still_.texture, ScreenTarget(), nullptr);
}

void Drawing::RunPass(const Camera& camera, const Texture& target) {
  if (idlePasses_.empty()) idlePasses_.push_back(std::make_unique<CameraPass>());
  // Out of the list while it runs, so a view that begins meanwhile takes or makes another and
  // doesn't overwrite this one's lists.
  std::unique_ptr<CameraPass> pass = std::move(idlePasses_.back());
  idlePasses_.pop_back();
  pass->Run(*gpu_, camera, target, globals);
  idlePasses_.push_back(std::move(pass));
}

const Texture& Drawing::ScreenTarget() {
  const Screen& screen = Service<Screen>();
  const TargetFormat format{.width = screen.Width(), .height = screen.Height(), .samples = samples};
  // A new size or sample count replaces the texture, which ends references from earlier calls.
  if (!screen_ || screen_->Target() != format) screen_ = std::make_unique<Texture>(format);
  return *screen_;
}

void Drawing::Copy(const Texture& from, Texture& target, const Material* through) {
  if (!gpu_) return;
  drewAside_ = true;
  Stretch(from, target, through);
}

void Drawing::Stretch(const Texture& from, const Texture& target, const Material* through) {
  const Shader& shader =
      through ? *through->shader : Service<Assets>().Load<Shader>("shaders/copy");
  Properties given;
  // Stands in the first list, where it wins over a main texture of the material's own.
  given.Set(kMainTexture, &from);
  given.Set("worldToClip", Matrix4());
  gpu_->Begin({&target, WholeOf(target), Color(), true});
  DrawOverViewport(*gpu_, shader, {&given, through, &globals});
}

Image Drawing::ReadBack(const Texture& texture) {
  // A texture that isn't a target has its pixels at hand and needs no Gpu.
  if (!texture.Target()) return texture.Pixels().As(PixelFormat::kRgba);
  return gpu_ ? gpu_->Read(texture) : Image(texture.Width(), texture.Height());
}

Image Drawing::ReadScreen() {
  return ReadBack(ScreenTarget()).As(PixelFormat::kRgb);
}

}  // namespace vorn
