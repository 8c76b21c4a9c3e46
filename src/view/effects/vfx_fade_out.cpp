/*
 * Ends effects, at once or after a fade, and puts a time limit on playing ones. FadeOrDestroy is
 * the way in: an effect with a fader gets its end time in StartReleasing, and OnFrame lets it go
 * once the scene clock reaches that; one without a fader goes straight away. VFXAutoReleaser
 * counts from its activation and then takes the same way. When its object is switched off, the
 * fader undoes what it changed, so that the next use starts unfaded.
 */
#include "view/effects/vfx_fade_out.h"

#include "engine/particles/particles.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "view/entities/model.h"

namespace vorn {

REGISTER_COMPONENT(VFXFadeOut);
REGISTER_COMPONENT(VFXAutoReleaser);

void VFXFadeOut::FadeOrDestroy(SceneObject* effect) {
  if (!effect) return;
  if (auto* fader = effect->Get<VFXFadeOut>()) return fader->StartReleasing();
  ReleaseOrDestroy(*effect);
}

void VFXFadeOut::StartReleasing() {
  if (releaseTime_) return;
  // It would get no frame in which to end, and nobody sees it.
  if (!IsActiveAndEnabled()) return ReleaseOrDestroy(Object());

  releaseTime_ = SceneClock().Time() + destroyInSecs;
  if (!dontStopEmitters) {
    for (Particles* particles : Object().GetAllInChildren<Particles>()) {
      // Remembers just the emitters that were on, so that OnDisabled doesn't turn on one that was
      // off before the fade.
      if (std::exchange(particles->emits, false)) stopped_.emplace_back(particles);
    }
  }
  if (!spawnAtEnd_) return;
  spawnAtEnd_->Instantiate(Object().Parent(), [this](SceneObject& copy) {
    copy.SetLocalPosition(Object().LocalPosition());
    copy.SetLocalRotation(Object().LocalRotation());
  });
}

void VFXFadeOut::OnFrame() {
  if (releaseTime_ && SceneClock().Time() >= *releaseTime_) ReleaseOrDestroy(Object());
}

void VFXFadeOut::OnDisabled() {
  // Hidden with its world in the middle of the fade, it ends when that is shown again.
  if (Object().IsActive()) return;
  releaseTime_.reset();
  for (Particles* particles : stopped_) {
    if (particles) particles->emits = true;
  }
  stopped_.clear();
}

void VFXFadeOut::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("destroyInSecs", destroyInSecs);
  settings.Add("spawnAtEnd", spawnAtEnd_);
}

void VFXAutoReleaser::ReleaseAfter(SceneObject& effect, float seconds) {
  // An effect that has a releaser keeps its own time, and `seconds` is ignored.
  if (effect.Get<VFXAutoReleaser>()) return;
  effect.Add<VFXAutoReleaser>([&](VFXAutoReleaser& releaser) {
    releaser.destroyInSecs = seconds;
    releaser.once_ = true;
  });
}

void VFXAutoReleaser::OnEnabled() {
  releaseTime_ = SceneClock().Time() + destroyInSecs;
}

void VFXAutoReleaser::OnDisabled() {
  if (once_ && !Object().IsActive()) DestroyNow();
}

void VFXAutoReleaser::OnFrame() {
  // This holds in later frames too, but StartReleasing ignores repeats. With both defaults, an
  // effect enabled at 10 s starts to fade at 11.5 s and goes at 16.5 s.
  if (SceneClock().Time() >= releaseTime_) VFXFadeOut::FadeOrDestroy(&Object());
}

void VFXAutoReleaser::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("destroyInSecs", destroyInSecs);
}

}  // namespace vorn
