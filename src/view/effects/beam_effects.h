// Beams, drawn by the LineRenderer on their object.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/drawing/renderers/ribbons.h"
#include "engine/scene/layers.h"

namespace vorn {

// Between two places that somebody sets, as from a caster to its target.
class TavrinBeamEffect : public Component {
 public:
  void SetStartPos(Vector3 position) { SetEnd(0, beamMuzzle_, position); }
  void SetEndPos(Vector3 position) { SetEnd(1, beamImpact_, position); }

  void Declare(Settings& settings) override;

 private:
  void SetEnd(size_t end, SceneObject* marker, Vector3 position);

  Handle<SceneObject> beamMuzzle_, beamImpact_;
};

// Along its object's z, as far as the first collider, which it pushes. From the message "OnSpawned"
// on it jitters, and its pictures change.
class VFXBeamEffect : public Component {
 public:
  void OnSpawned() { spawned_ = true; }

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void Raycast();
  void Animate();
  void ShowFrame(size_t index);
  void RepeatTexture();
  void Oscillate();

  LayerMask layerMask_;
  float maxBeamLength_ = 10;
  Handle<SceneObject> rayImpact_;
  int32_t points_ = 0;       // in 10 units; with 0 it is straight
  float amplitude_ = 0;      // [units] to either side
  float oscillateTime_ = 0;  // [s] from one jitter to the next

  std::vector<Handle<const Texture>> beamFrames_;  // without any, the material's
  float frameStep_ = 0.1f;                         // [s] for which each shows
  bool randomizeFrames_ = false;
  float beamScale_ = 0;  // how often the texture repeats in 10 units; with 0 it stretches

  Handle<LineRenderer> line_;
  bool spawned_ = false;
  float sinceOscillation_ = 0;  // [s]
  float sinceFrame_ = 0;        // [s]
  size_t frame_ = 0;
  float beamLength_ = 0;
};

}  // namespace vorn
