// Effects that a template or an animator's state brings along by itself. They come from no pool.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/motion/state_behaviour.h"
#include "engine/scene/scene_object.h"

namespace vorn {

class ObjectTemplate;
class VFXFadeOut;

// At each entry into a state: <SpawnVFX vfxPrefabResource="effects/troops/shift"
// socketName="centre"/>. It begins `worldOffset` from the socket, and then follows that.
class SpawnVFX : public StateBehaviour {
 public:
  ~SpawnVFX() override;

  void OnEnter(Animator& animator, const AnimatorStateInfo& state) override;
  void OnUpdate(Animator& animator, const AnimatorStateInfo& state) override;
  void OnExit(Animator& animator, const AnimatorStateInfo& state) override;
  void Declare(Settings& settings) override;

 private:
  Handle<const ObjectTemplate> vfxPrefabResource_;
  bool releaseOnExit_ = false;  // otherwise it plays for the release time, whatever the state does
  float releaseTime_ = 1;       // [s]
  std::string socketName_;      // without such an object below it: the animator's own
  Vector3 worldOffset_;
  bool trackSocketPosition_ = true;
  bool trackSocketRotation_ = true;

  Handle<SceneObject> socket_;
  Handle<VFXFadeOut> fader_;
};

// Gets a child of that template, ten seconds after it has first been seen.
class SpawnOnStart : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override { Start(SpawnLater()); }
  FrameRoutine SpawnLater();

  Handle<const ObjectTemplate> objectToSpawn_;
};

// For a clip's event: <event time="0.4" action="SpawnParticle" argument="0"/> makes a child of that
// template. They end with this component.
class ParticleSpawn : public Component {
 public:
  void SpawnParticle(int32_t index);
  void Declare(Settings& settings) override;

 private:
  void OnDestroyed() override;

  std::vector<Handle<const ObjectTemplate>> particlePrefabs_;
  std::vector<Handle<SceneObject>> spawnedParticles_;
};

}  // namespace vorn
