// Small components that give an effect's template its timing, so that no view needs code for it.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class ClipPlayer;
class Particles;

// Its objects are hidden until Activate shows them one after the other.
class VFXStagger : public Component {
 public:
  void Activate() { Start(ShowInTurn()); }
  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  FrameRoutine ShowInTurn();

  std::vector<Handle<SceneObject>> vfx_;
  float staggerTimeInSeconds_ = 0.5f;
};

// Starts all particles on and below its object anew whenever it is enabled.
class VFXResetter : public Component {
 public:
  bool IsPlaying() const;

 private:
  void OnCreated() override;
  void OnEnabled() override;

  std::vector<Handle<Particles>> emitters_;
};

// Hides its object so long after each activation. Whoever holds the effect may show it again.
class VFXDisabler : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnFrame() override;

  float disableInSecs_ = 1.5f;
  double releaseTime_ = 0;  // [s] of game time
};

// Sends "OnSpawned" to its object and those below it, on its first frame.
class VFXDummyEvent : public Component {
 private:
  void OnFirstFrame() override { Object().Broadcast("OnSpawned"); }
};

// Destroys its object when the particles on it are gone, but not before the delay.
class DestroyOnParticleEnd : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;

  float delay_ = 0.5f;  // [s]
};

// Holds particles and animations back for a random time, so that copies don't smoke in step.
class RandomEmitDelay : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnFrame() override;
  void SetPlaying(bool playing);

  float maxDelay_ = 2;  // [s]
  std::vector<Handle<Particles>> delayParticles_;
  std::vector<Handle<ClipPlayer>> delayAnimations_;
  float left_ = 0;  // [s]
};

// On a world's surroundings: effects that join in a little after the world has come into sight, as
// the tunable Canvas_VFXDelay says.
class CanvasVFXDelay : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFirstFrame() override { Start(ShowLater()); }
  FrameRoutine ShowLater();

  std::vector<Handle<SceneObject>> delayVFX_;
};

// On a world's surroundings: their effects, which battles go without.
class CanvasVFXHolder : public Component {
 public:
  void SetVFXEnabled(bool enabled);  // false destroys them for good
  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  Handle<SceneObject> canvasVFX_;
};

}  // namespace vorn
