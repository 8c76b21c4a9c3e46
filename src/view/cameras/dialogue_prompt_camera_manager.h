// Cuts a scripted dialogue to fixed shots from the config. It has a camera of its own, which takes
// the place of the world's during a shot. The dialogue's overlay adds it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/cameras/camera.h"
#include "records/forward.h"

namespace vorn {

class DialoguePromptCameraManager : public Component {
 public:
  // The action's shot, or one of those with its tag; "*" is any tag. Where none suits the world
  // and the device, or only the present one, the world's camera comes back.
  void ApplyCamera(const config::DialogCameraAction& action);
  void SetCameraConfig(const config::DialogCameraConfig* shot);  // null ends the shot

  Camera* DialogCamera() const { return camera_; }

 private:
  void OnCreated() override;
  void OnDestroyed() override { SetCameraConfig(nullptr); }

  const config::DialogCameraConfig* FindSuitableCamera(
      const config::DialogCameraAction& action) const;
  std::vector<const config::DialogCameraConfig*> FindCameraConfigsForTag(
      std::string_view tag) const;
  bool CanUseCameraConfig(const config::DialogCameraConfig& shot) const;

  Handle<Camera> camera_;
  Handle<Camera> replaced_;  // during a shot
  std::string shotId_;
};

}  // namespace vorn
