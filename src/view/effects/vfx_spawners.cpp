/*
 * Makes effects straight from templates: when an animator enters a state, some time after a first
 * frame, or on a clip's event. SpawnVFX holds its effect through the fader that it finds or adds
 * on it, and leaves the ending to that. OnUpdate moves the effect along with the socket for as
 * long as the handle is filled, also during the fade. ParticleSpawn keeps handles to its children,
 * to destroy them with itself.
 */
#include "view/effects/vfx_spawners.h"

#include "engine/motion/animator.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "view/effects/vfx_fade_out.h"

namespace vorn {

// ---- SpawnVFX ----

REGISTER_STATE_BEHAVIOUR(SpawnVFX);

SpawnVFX::~SpawnVFX() {
  // The effect has no parent, so it would not end together with the animator's object.
  if (fader_) fader_->StartReleasing();
}

void SpawnVFX::OnEnter(Animator& animator, const AnimatorStateInfo& /*state*/) {
  if (!socket_ && !socketName_.empty()) {
    socket_ = SceneObjectUtils::FindByName(animator.Object(), socketName_);
  }
  // The fallback is kept like a found socket, so the name isn't searched again while that object
  // exists.
  if (!socket_) socket_ = &animator.Object();
  if (fader_) fader_->StartReleasing();  // an animator that is reset leaves no state
  if (!vfxPrefabResource_) return;

  SceneObject& effect = vfxPrefabResource_->Instantiate(nullptr, [this](SceneObject& copy) {
    // Without a parent, local values are world values.
    copy.SetLocalPosition(socket_->Position() + worldOffset_);
    copy.SetLocalRotation(socket_->Rotation());
    copy.SetLayerOfSubtree(socket_->layer);
  });
  fader_ = &effect.GetOrAdd<VFXFadeOut>();
  fader_->destroyInSecs = releaseTime_;
  // If released on exit, the effect emits until OnExit and the release time is its fade: after a
  // state of 3 s and with 1 s of release, it goes at 4 s. Otherwise the countdown starts right
  // here, and it goes 1 s after the entry.
  if (releaseOnExit_) return;
  // StartReleasing reads this flag, so it has to be set first.
  fader_->dontStopEmitters = true;
  fader_->StartReleasing();
}

void SpawnVFX::OnUpdate(Animator& /*animator*/, const AnimatorStateInfo& /*state*/) {
  if (!fader_ || !socket_) return;
  if (trackSocketPosition_) fader_->Object().SetPosition(socket_->Position());
  if (trackSocketRotation_) fader_->Object().SetRotation(socket_->Rotation());
}

void SpawnVFX::OnExit(Animator& /*animator*/, const AnimatorStateInfo& /*state*/) {
  if (fader_) fader_->StartReleasing();
}

void SpawnVFX::Declare(Settings& settings) {
  settings.Require("vfxPrefabResource", vfxPrefabResource_);
  settings.Add("releaseOnExit", releaseOnExit_);
  settings.Add("releaseTime", releaseTime_);
  settings.Add("socketName", socketName_);
  settings.Add("worldOffset", worldOffset_);
  settings.Add("trackSocketPosition", trackSocketPosition_);
  settings.Add("trackSocketRotation", trackSocketRotation_);
}

// ---- SpawnOnStart ----

REGISTER_COMPONENT(SpawnOnStart);

FrameRoutine SpawnOnStart::SpawnLater() {
  co_await Seconds(10);
  objectToSpawn_->Instantiate(&Object());
}

void SpawnOnStart::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("objectToSpawn", objectToSpawn_);
}

// ---- ParticleSpawn ----

REGISTER_COMPONENT(ParticleSpawn);

void ParticleSpawn::SpawnParticle(int32_t index) {
  // Drops children that have ended in the meantime, so that the list doesn't grow with each event.
  std::erase_if(spawnedParticles_, [](const SceneObject* child) { return !child; });
  // The index comes from the clip's data; at() throws if it lies outside the list.
  SceneObject& child = particlePrefabs_.at(index)->Instantiate(&Object(), [](SceneObject& copy) {
    copy.SetLocalPosition({});
    copy.SetLocalRotation({});
    copy.SetLocalScale({1, 1, 1});
  });
  spawnedParticles_.emplace_back(&child);
}

void ParticleSpawn::OnDestroyed() {
  for (SceneObject* child : spawnedParticles_) {
    if (child) child->Destroy();
  }
}

void ParticleSpawn::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("particlePrefabs", particlePrefabs_);
  settings.Action("SpawnParticle", this, &ParticleSpawn::SpawnParticle);
}

}  // namespace vorn
