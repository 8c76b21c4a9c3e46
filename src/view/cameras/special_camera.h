// A mode that takes the world's camera from the player for a while. It notes the camera's pose,
// follows an entity in a way of its own (see camera_modes.h), and then eases back to that pose.
#pragma once

#include "engine/drawing/cameras/camera.h"

namespace vorn {

class TileEntity;

class SpecialCamera {
 public:
  explicit SpecialCamera(Camera& camera) : camera_(&camera) {}
  virtual ~SpecialCamera() = default;
  SpecialCamera(const SpecialCamera&) = delete;
  SpecialCamera& operator=(const SpecialCamera&) = delete;

  // While it runs, also on its way back, it only changes over, and keeps the pose that it noted.
  virtual void StartFollowingEntity(const TileEntity& entity);
  void StopFollowingEntity(const TileEntity& entity, bool immediate);  // if it is the one
  void CancelCamera(bool immediate);

  bool IsRunning() const { return target_ != nullptr; }
  bool IsReturning() const { return returnSecondsLeft_ > 0; }
  const TileEntity* TargetEntity() const { return target_; }  // until the camera is back
  virtual bool CancelledByTouch() const { return true; }

  void Step();  // in each late frame while it runs

 protected:
  struct Pose {
    Vector3 position;
    Quaternion rotation;
    float fieldOfView = 0;
  };

  virtual float GetReturnDuration() const = 0;  // [s]
  virtual void DoCameraLogic() {}
  virtual void OnEnded() {}

  Camera& TheCamera() const { return *camera_; }
  const Pose& OriginalPose() const { return original_; }

 private:
  Pose CameraPose() const;
  void SetCameraPose(const Pose& pose) const;
  void DoReturn();
  void RevertCameraImmediately();

  Handle<Camera> camera_;
  const TileEntity* target_ = nullptr;
  Pose original_, final_;
  float returnSecondsLeft_ = 0;
};

}  // namespace vorn
