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
  void OnFrame() override;
  void SetEnd(size_t end, SceneObject* marker, Vector3 position);

  Vector2 uvSpeed_;  // [1/s] at which its texture scrolls
  Handle<SceneObject> beamMuzzle_, beamImpact_;
};

// Along its object's z, as far as the first collider, which it pushes. Between the messages
// "OnSpawned" and "OnDespawned" it flickers and jitters.
class VFXBeamEffect : public Component {
 public:
  void OnSpawned();
  void OnDespawned() { spawned_ = false; }

  void Declare(Settings& settings) override;

 private:
  // Says yes once in so many seconds, and at most once in a frame.
  struct Timer {
    bool IsDue(float rate);
    float elapsed = 0;  // [s]
  };

  void OnCreated() override;
  void OnFrame() override;
  void Raycast();
  void ShowFrame(size_t frame);
  void Oscillate();

  LayerMask layerMask_;
  float maxBeamLength_ = 10;
  Handle<SceneObject> rayMuzzle_, rayImpact_;

  // ---- Its texture ----
  std::vector<Handle<const Texture>> beamFrames_;
  float frameStep_ = 0;  // [s]
  bool randomizeFrames_ = false;
  float beamScale_ = 0;  // repeats in 10 units; with 0 its material is left alone
  float uvTime_ = 0;     // [1/s] at which it scrolls

  // ---- Its jitter ----
  int32_t points_ = 0;       // in 10 units; with 0 it is straight
  float amplitude_ = 0;      // [units] to either side
  float oscillateTime_ = 0;  // [s]

  Handle<LineRenderer> line_;
  bool spawned_ = false;
  Timer frameTimer_, oscillateTimer_;
  size_t frame_ = 0;
  float beamLength_ = 0;
  float initialBeamOffset_ = 0;
};

}  // namespace vorn
