// What a world's session asks of the camera, done with that of the current world view.
#pragma once

#include "sim/host/world_presenter.h"

namespace vorn {

class CameraPresenter : public WorldPresenter {
 public:
  void AttachCameraTracker(TileWorld& world) override;
  void PlayCameraIntro(const CameraIntro& intro) override;
  void PlayBaseIntro(const TileEntity& castle, Vector2 offset, float raisedBy) override;
  void ZoomCamera(float zoom, float seconds) override;
  void PlaceCamera(Vector2 target, float height) override;
};

}  // namespace vorn
