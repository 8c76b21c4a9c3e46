// The stage on which power cores fly into another one, each faster the more they are. The clip
// "fusion" moves one of them, and calls "Collide" as it arrives.
#pragma once

#include <vector>

#include "screens/shared/showcase/dialog_background_scene.h"

namespace vorn {

class ClipPlayer;

class PowerCoreFusionView : public OneStage<PowerCoreFusionView, DialogBackgroundScene> {
 public:
  // Begins once the curtain has gone.
  void Fuse(const config::PowerCoreTemplate& into,
            const std::vector<const config::PowerCoreTemplate*>& cores);
  Event<> finished;

  std::vector<Handle<Camera>> GetCameras() const override { return {camera_}; }
  void Declare(Settings& settings) override;

 private:
  FrameRoutine Absorb(std::vector<const config::PowerCoreTemplate*> cores);
  void Collide();

  Handle<Camera> camera_;
  Handle<SceneObject> powerCoreSpawn_, fusedPowerCoreSpawn_;
  Handle<ClipPlayer> coreAnimator_;
  float playbackSpeed_ = 2;                                                  // for a single core
  float wireframeTransitionDelay_ = 0.4f, wireframeTransitionDuration_ = 1;  // [s] at that speed
};

}  // namespace vorn
