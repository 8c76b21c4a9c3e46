// A piece of the interface that stays over an object of the scene, and ends with it.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class TransformTrackingUI : public Component {
 public:
  Vector3 offset;  // [tiles] from the object

  virtual void Track(SceneObject& target);
  bool IsInViewablePosition() const { return inViewablePosition_; }  // not behind the camera

  void Declare(Settings& settings) override;

 protected:
  void OnLateFrame() override;  // who overrides it calls it too

 private:
  // The camera's field of view, or else its height, at which it has its own size; 0: at any.
  float zoomScaleFactor_ = 0;
  float heightScaleFactor_ = 0;

  Handle<SceneObject> target_;
  bool isTracking_ = false;
  bool inViewablePosition_ = true;
};

}  // namespace vorn
