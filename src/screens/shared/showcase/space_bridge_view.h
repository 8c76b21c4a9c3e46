// The stage on which crystals are opened: somebody or something arrives before the gate, while a
// camera glides along its rail. There are two of these, one for troops and one for power cores.
#pragma once

#include <vector>

#include "screens/shared/showcase/dialog_background_scene.h"

namespace vorn {

class ClipPlayer;
class ClipState;
class Troop3DContainer;

class SpaceBridgeView : public OneStage<SpaceBridgeView, DialogBackgroundScene> {
 public:
  // ---- What arrives ----
  Troop3DContainer& TroopContainer() const { return *troopContainer_; }
  SceneObject& PowerCoreReward() const { return *powerCoreReward_; }
  void ShowGenericReward();
  void ClearGenericReward();
  void PlayRemoval();             // before something is taken away
  void SetGlowState(bool state);  // behind it
  void ShowHologram(bool shown);  // where a crystal goes

  // ---- The cameras. The rail's clip is its way, from 0 to 1 ----
  void ResetCameras(bool isPowerCore);
  void SetCameraPosition(float position, float smoothSeconds);
  // How far beside a troop its camera looks, for a panel to stand there.
  Vector3 offset;

  std::vector<Handle<Camera>> GetCameras() const override { return {mainCamera_, coreCamera_}; }
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnLateFrame() override;

  Handle<Troop3DContainer> troopContainer_;
  Handle<SceneObject> powerCoreReward_;
  Handle<const ObjectTemplate> removeVfx_, genericReward_;
  Handle<SceneObject> genericRewardInstance_, glow_, hologram_;

  Handle<ClipPlayer> cameraRails_, powerCoreCameraRails_;
  Handle<Camera> mainCamera_, coreCamera_;
  ClipPlayer* rails_ = nullptr;  // those in use
  float cameraPosition_ = 0, cameraSeconds_ = 0.3f, cameraVelocity_ = 0;

  Vector3 restingPoint_;  // what the camera for troops looks at while there is none
  Vector3 besideBody_;    // and where it looks, from a troop's chest
  Vector3 lookedAt_, lookVelocity_;
};

}  // namespace vorn
