// How an effect ends: it stops emitting, its last particles die out, and then it goes back to its
// pool or, if it has none, is destroyed.
#pragma once

#include <optional>
#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class ObjectTemplate;
class Particles;

class VFXFadeOut : public Component {
 public:
  // The one way to end an effect. One without this component goes at once; null is none.
  static void FadeOrDestroy(SceneObject* effect);

  float destroyInSecs = 5;  // from the start of the fade
  bool dontStopEmitters = false;

  void StartReleasing();  // a second call changes nothing

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void OnDisabled() override;

  Handle<const ObjectTemplate> spawnAtEnd_;  // when the fade starts; it has to end by itself
  std::optional<double> releaseTime_;        // [s] of game time
  std::vector<Handle<Particles>> stopped_;
};

// Ends its effect so long after each activation. Every effect that plays once needs one.
class VFXAutoReleaser : public Component {
 public:
  // Ends a lasting effect after so long, this once: its next user finds it as it was.
  static void ReleaseAfter(SceneObject& effect, float seconds);

  float destroyInSecs = 1.5f;

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

  double releaseTime_ = 0;  // [s] of game time
  bool once_ = false;
};

}  // namespace vorn
