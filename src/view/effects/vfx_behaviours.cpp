/*
 * Small components that time the parts of an effect: they show, delay, replay, hide or destroy
 * them. Most start over when they are enabled, so that an effect which is switched off and on
 * again runs as it did at first. The countdowns go by the scene's clock, and null entries in the
 * lists are passed over.
 */
#include "view/effects/vfx_behaviours.h"

#include <algorithm>

#include "engine/motion/clip_player.h"
#include "engine/particles/particles.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "session/client.h"

namespace vorn {

// ---- VFXStagger ----

REGISTER_COMPONENT(VFXStagger);

void VFXStagger::OnEnabled() {
  // Hides all of them first, so that ShowInTurn has something to reveal after each enabling.
  SceneObjectUtils::SetAllActive(false, vfx_);
}

FrameRoutine VFXStagger::ShowInTurn() {
  for (SceneObject* effect : vfx_) {
    // A missing effect takes up no time. Three that exist, at 0.5 s, appear after 0, 0.5 and 1 s.
    if (!effect) continue;
    effect->SetActive(true);
    co_await Seconds(staggerTimeInSeconds_);
  }
}

void VFXStagger::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("vfx", vfx_);
  settings.Add("staggerTimeInSeconds", staggerTimeInSeconds_);
  settings.Action("Activate", this, &VFXStagger::Activate);
}

// ---- VFXResetter ----

REGISTER_COMPONENT(VFXResetter);

bool VFXResetter::IsPlaying() const {
  return std::ranges::any_of(
      emitters_, [](const Particles* emitter) { return emitter && emitter->IsPlaying(); });
}

void VFXResetter::OnCreated() {
  const auto emitters = Object().GetAllInChildren<Particles>();
  emitters_.assign(emitters.begin(), emitters.end());
}

void VFXResetter::OnEnabled() {
  for (Particles* emitter : emitters_) {
    if (!emitter) continue;
    // Rewound first, so that it plays from its start and not from where it stopped.
    emitter->Rewind();
    emitter->Play();
  }
}

// ---- VFXDisabler ----

REGISTER_COMPONENT(VFXDisabler);

void VFXDisabler::OnEnabled() {
  releaseTime_ = SceneClock().Time() + disableInSecs_;
}

void VFXDisabler::OnFrame() {
  // Deactivates the object and doesn't destroy it, so it can be shown again, with a new release
  // time from OnEnabled.
  if (SceneClock().Time() >= releaseTime_) Object().SetActive(false);
}

void VFXDisabler::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("disableInSecs", disableInSecs_);
}

// ---- VFXDummyEvent ----

REGISTER_COMPONENT(VFXDummyEvent);

// ---- DestroyOnParticleEnd ----

REGISTER_COMPONENT(DestroyOnParticleEnd);

void DestroyOnParticleEnd::OnLateFrame() {
  const auto* particles = Object().Get<Particles>();
  delay_ -= SceneClock().DeltaTime();
  // The delay gives the emitter time for its first particles, as it would otherwise count as
  // finished at once. Without an emitter the object goes immediately, whatever the delay.
  if (!particles || (delay_ <= 0 && particles->LiveCount() == 0)) Object().Destroy();
}

void DestroyOnParticleEnd::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("delay", delay_);
}

// ---- RandomEmitDelay ----

REGISTER_COMPONENT(RandomEmitDelay);

// Not only once: a pooled effect is created long before it is seen.
void RandomEmitDelay::OnEnabled() {
  left_ = Scene::Current().chance.Range(0.0f, maxDelay_);
  // Also holds back what an earlier run left playing; a delay of 0 starts it at once.
  SetPlaying(left_ <= 0);
}

void RandomEmitDelay::OnFrame() {
  // Keeps SetPlaying from starting everything again in each frame after the delay.
  if (left_ <= 0) return;
  left_ -= SceneClock().DeltaTime();
  if (left_ <= 0) SetPlaying(true);
}

void RandomEmitDelay::SetPlaying(bool playing) {
  for (Particles* particles : delayParticles_) {
    if (particles) particles->SetEnabled(playing);
    if (particles && playing) particles->Play();
  }
  for (ClipPlayer* animation : delayAnimations_) {
    if (animation) animation->SetEnabled(playing);
  }
}

void RandomEmitDelay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("maxDelay", maxDelay_);
  settings.Add("delayParticles", delayParticles_);
  settings.Add("delayAnimations", delayAnimations_);
}

// ---- CanvasVFXDelay ----

REGISTER_COMPONENT(CanvasVFXDelay);

void CanvasVFXDelay::OnCreated() {
  // Hidden from creation on, until ShowLater has waited.
  SceneObjectUtils::SetAllActive(false, delayVFX_);
}

FrameRoutine CanvasVFXDelay::ShowLater() {
  co_await Seconds(Tunables().Canvas_VFXDelay);
  SceneObjectUtils::SetAllActive(true, delayVFX_);
}

void CanvasVFXDelay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("delayVFX", delayVFX_);
}

// ---- CanvasVFXHolder ----

REGISTER_COMPONENT(CanvasVFXHolder);

void CanvasVFXHolder::SetVFXEnabled(bool enabled) {
  // Switching off is final, as the effect is destroyed. The handle is emptied first, so OnEnabled
  // and OnDisabled find nothing afterwards. Passing true changes nothing.
  if (!enabled && canvasVFX_) std::exchange(canvasVFX_, nullptr)->Destroy();
}

void CanvasVFXHolder::OnEnabled() {
  SceneObjectUtils::SetActiveIfExists(canvasVFX_.Get(), true);
}

void CanvasVFXHolder::OnDisabled() {
  SceneObjectUtils::SetActiveIfExists(canvasVFX_.Get(), false);
}

void CanvasVFXHolder::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("canvasVFX", canvasVFX_);
}

}  // namespace vorn
