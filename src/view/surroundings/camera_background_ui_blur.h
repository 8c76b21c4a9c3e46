// While a dialog that wants a blurred background is on top, the cameras of its object's scene rest
// behind a still picture, and the shown world is paused.
#pragma once

#include <vector>

#include "engine/drawing/cameras/camera.h"

namespace vorn {

class BackgroundUIBlur;
class QVBaseDialog;

class CameraBackgroundUIBlur : public Component {
 public:
  void SetCameras(const std::vector<Handle<Camera>>& cameras);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  void UpdateForDialog(const QVBaseDialog* dialog);
  void BlurOutCamera();
  void RemoveBlur();
  void ReenableCameras();

  std::vector<Handle<Camera>> cameras_;  // in the order of their drawing
  std::vector<Handle<Camera>> resting_;  // those that it has switched off
  Handle<BackgroundUIBlur> backdrop_;
  bool isBlurred_ = false;
  std::vector<Subscription> onDialogs_;
};

}  // namespace vorn
