// The stage on which a building gets a power core. The clip "equip" moves that, and calls
// "SpawnAppliedFX" as it goes in; its cues are "start" and "end".
#pragma once

#include "screens/shared/showcase/dialog_background_scene.h"

namespace vorn {

class AnimationEventHandler;
class ClipPlayer;
class Troop3DContainer;

class PowerCoreBuildingView : public OneStage<PowerCoreBuildingView, DialogBackgroundScene> {
 public:
  // Begins once the curtain has gone.
  void Equip(const config::BuildingTemplate& building, const config::PowerCoreTemplate& core);
  Event<> finished;  // as far as the panel waits for it

  std::vector<Handle<Camera>> GetCameras() const override { return {camera_}; }
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void SpawnAppliedFX();

  Handle<Camera> camera_;
  Handle<Troop3DContainer> buildingContainer_;
  Handle<SceneObject> powerCoreSpawn_, effects_;
  Handle<ClipPlayer> coreAnimator_;
  Handle<AnimationEventHandler> eventHandler_;

  const config::PowerCoreTemplate* core_ = nullptr;
};

}  // namespace vorn
