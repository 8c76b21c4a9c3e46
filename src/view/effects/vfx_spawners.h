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
// socketName="centre"/>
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

  Handle<SceneObject> socket_;
  Handle<VFXFadeOut> fader_;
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
