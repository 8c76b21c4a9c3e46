// The stage on which one troop, combiner or building is looked at, in the middle or beside a panel,
// with the minions that it brings. Stages that add to it derive from it and take its place.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "records/config/enums.h"
#include "screens/shared/showcase/camera_keyframe.h"
#include "screens/shared/showcase/dialog_background_scene.h"

namespace vorn {

class Animator;
class IEntity3DView;
class Troop3DContainer;

class TroopLeftAndCentralBackgroundView
    : public OneStage<TroopLeftAndCentralBackgroundView, DialogBackgroundScene> {
 public:
  Troop3DContainer& TroopContainer() const { return *troopContainer_; }
  // False if it was shown in that way already.
  bool SetTroop(std::shared_ptr<const IEntity3DView> entity, bool isStasisLocked,
                const std::string& postLoadAnimationTrigger = {});
  void HideMinions();
  void HandleTap();
  void SetChangeFormState(config::TransformedFormType form);

  // ---- Its camera, for a ViewRotater too. Each pose is taken at once or over so many seconds; one
  // that the template lacks changes nothing ----
  Camera& MainCamera() const { return *mainCamera_; }
  void AnimateToCentralPosition(float seconds = 0);
  void AnimateToTroopLeftPosition(float seconds = 0);
  void DisableCameraAnimation();  // for good: the player has taken it in hand

  std::vector<Handle<Camera>> GetCameras() const override { return {mainCamera_}; }
  void Declare(Settings& settings) override;

 protected:
  void OnCreated() override;

 private:
  void Animate(bool central, const std::optional<CameraKeyframe>& keyframe, float seconds);
  void ShowMinions(bool isStasisLocked);

  Handle<Troop3DContainer> troopContainer_;
  std::vector<Handle<Troop3DContainer>> minionContainers_;
  Handle<Camera> mainCamera_;
  Handle<Animator> cameraAnimator_;                 // with the parameter "central"
  Handle<Camera> centralCamera_, troopLeftCamera_;  // mark its poses
  std::optional<CameraKeyframe> centralKeyframe_, troopLeftKeyframe_;
};

}  // namespace vorn
