/*
 * Fades effects by the camera's zoom and shakes the camera after a delay. The fader notes each
 * renderer's alpha once, and from then on writes that alpha times a share into the tint.
 */
#include "view/effects/camera_effects.h"

#include <algorithm>

#include "engine/drawing/renderers/renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "view/cameras/camera_shakes.h"
#include "view/cameras/iso_camera.h"

namespace vorn {

REGISTER_COMPONENT(VFXZoomFader);
REGISTER_COMPONENT(ShakeCamera);

void VFXZoomFader::OnCreated() {
  for (Renderer* renderer : Object().GetAllInChildren<Renderer>()) {
    // Kept because OnFrame overwrites the tint; scaling the current value instead would fade it
    // further in each frame.
    alphas_.emplace_back(renderer, renderer->tint.a);
  }
}

void VFXZoomFader::OnFrame() {
  const IsoCamera* camera = IsoCamera::Current();
  if (!camera) return;
  const float span = camera->maxZoom - camera->minZoom;
  const bool isLooking = camera->theCamera && camera->theCamera->IsEnabled();
  const float height = isLooking ? camera->CameraHeight() : span / 2;
  // With zooms from 10 to 30, a height of 15 gives 0.25. An empty range counts as nearest, which
  // avoids a division by 0.
  const float zoom = span > 0 ? std::clamp((height - camera->minZoom) / span, 0.0f, 1.0f) : 0;
  const float share = camera->HasActiveSpecialCamera() ? 0 : alphaCurve_.At(zoom);
  for (const auto& [renderer, alpha] : alphas_) {
    if (renderer) renderer->tint.a = alpha * share;
  }
}

void VFXZoomFader::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("alphaCurve", alphaCurve_);
}

void ShakeCamera::OnFrame() {
  // Once the countdown has run out this holds it there, so each start gives one shake.
  if (left_ <= 0) return;
  left_ -= SceneClock().DeltaTime();
  if (left_ <= 0) ShakeWorldCamera(static_cast<config::ScreenShakeScale>(scale_));
}

void ShakeCamera::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Require("delaySeconds", delaySeconds_);
  settings.Add("strength", scale_);
}

}  // namespace vorn
