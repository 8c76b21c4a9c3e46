// The four special modes of the world's camera. The IsoCamera starts and stops them.
#pragma once

#include <optional>

#include "view/cameras/special_camera.h"

namespace vorn {

// Holds still while an attacker uses his technique.
class TechniqueCamera : public SpecialCamera {
 public:
  using SpecialCamera::SpecialCamera;

 private:
  float GetReturnDuration() const override;
};

// Flies over a base as the clip "Intro" of the config's introCamera moves that object: its position
// is added to the camera's, and its rotation turned so that it ends with the camera's.
class CanvasIntroCamera : public SpecialCamera {
 public:
  using SpecialCamera::SpecialCamera;

  void StartFollowingEntity(const TileEntity& entity) override;
  bool CancelledByTouch() const override { return false; }

 private:
  float GetReturnDuration() const override { return 0; }
  void DoCameraLogic() override;
  void OnEnded() override;

  Handle<SceneObject> flight_;
  Quaternion turn_;  // from the flight's last rotation to the camera's own
};

// Looks straight down while the base is edited.
class EditCamera : public SpecialCamera {
 public:
  // With `shouldFollow` it first goes over its entity; otherwise it stays over the same ground.
  EditCamera(Camera& camera, bool shouldFollow)
      : SpecialCamera(camera), shouldFollow_(shouldFollow) {}

  bool CancelledByTouch() const override { return false; }

 private:
  float GetReturnDuration() const override;
  void DoCameraLogic() override;

  const bool shouldFollow_;
  float secondsActive_ = 0;
};

// Follows a troop from close by, until that falls. The player may swing it round.
class CanvasCloseUpCamera : public SpecialCamera {
 public:
  using SpecialCamera::SpecialCamera;

  void StartFollowingEntity(const TileEntity& entity) override;
  bool CancelledByTouch() const override { return IsReturning(); }

 private:
  float GetReturnDuration() const override;
  void DoCameraLogic() override;
  void Orbit();
  Vector3 Focus() const;
  float GetDistanceScaler() const;

  std::optional<Vector2> previousPointer_;
  float orbitDegrees_ = 0;
  float orbitHeight_ = 0;                  // [tiles]
  float moveSpeed_ = 0, rotateSpeed_ = 0;  // [1/s]
};

}  // namespace vorn
