// Lets the player look at what stands on a stage from all sides. It sits on the dialog's widget on
// which he drags; two fingers or the wheel zoom.
//
//   rotater_->Setup(*stage->MainCamera(), stage->TroopContainer()->Object(),
//                   OrbitDistances::ForTroops(), /*captureDistance=*/true);
//
// Until he does, and again after a move between keyframes, the camera is the stage's.
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/widgets/touch/control.h"
#include "foundation/math/quaternion.h"

namespace vorn {

class Camera;

// On a model, or below it: the point to turn about. Left out, that is the middle of its mesh.
class ViewRotaterFocusPoint : public Component {
 public:
  SceneObject& Focus() const { return focus_ ? *focus_ : Object(); }
  void Declare(Settings& settings) override;

 private:
  Handle<SceneObject> focus_;  // left out, its own object
};

struct OrbitDistances {  // [units]
  static OrbitDistances ForTroops();
  static OrbitDistances ForCombiners();

  float initial = 0, min = 0, max = 0;
};

class ViewRotater : public Control {
 public:
  // With `captureDistance` the camera stays as far away as it is until he zooms.
  void Setup(Camera& camera, SceneObject& target, const OrbitDistances& distances,
             bool captureDistance = false);

  Event<> dragStarted, dragStopped;

  void Declare(Settings& settings) override;

 private:
  struct Pose {
    Vector3 position;
    Quaternion rotation;
  };

  void OnDragStart() override;
  void OnDrag(Vector2 movement) override;
  void OnDragEnd() override { dragStopped.Raise(); }
  void OnWheel(float notches) override;
  void OnFrame() override;

  void TakeOver();
  void FindFocus();
  Vector3 FocusPoint() const;
  void Pinch();
  void Zoom(float factor);
  void Turn(float seconds);
  void Orbit(float seconds);

  float aside_ = 0;  // how far right of the focus it looks, as a share of the distance

  Handle<Camera> camera_;
  Handle<SceneObject> target_;
  OrbitDistances distances_;

  // The camera looks at this object, or at a point of its space. A model may still be loading.
  Handle<SceneObject> focus_;
  Vector3 focusOffset_;
  bool searchesFocus_ = false;

  bool isOrbiting_ = false;
  float targetDistance_ = 0, distance_ = 0;
  float pitch_ = 0, yaw_ = 0;            // [degrees] of the camera
  float pitchSpeed_ = 0, yawSpeed_ = 0;  // [degrees/s]
  Vector3 centre_, centreVelocity_;      // follows the focus
  Pose from_;                            // where the camera was when it took over
  float orbitingSeconds_ = 0;
};

}  // namespace vorn
