// The camera through which every world is seen. It looks down at the ground at a slant; the player
// drags, pinches and scrolls it, code pans and shakes it, and a special mode may take it over.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/drawing/cameras/camera.h"
#include "engine/tweens/tween.h"
#include "view/cameras/view_bounds.h"

namespace vorn {

class SpecialCamera;
class Sun;
class TileEntity;

// Its "height" is its distance along the line of sight from the ground in the middle of the view
// [tiles]; the tilt follows that. A recorded battle calls it fov. A ground point is a model's x and
// y, which are the scene's x and z.
class IsoCamera : public Component {
 public:
  IsoCamera();
  ~IsoCamera() override;

  static IsoCamera* Current();  // the one that was enabled last, while it exists

  Handle<Camera> theCamera;  // left out: the one on this object, or else the main one

  // ---- The player's hand ----
  bool draggable = true;
  // While there is one it decides whether a drag or pinch may start, and the interface doesn't.
  std::function<bool()> isDraggableHandle;
  bool IsDraggable() const;
  bool IsDragging() const { return dragging_ && startedDragging_; }
  bool HasInertia() const { return Magnitude(inertia_) > inertiaCutOff_; }
  void StopDragging();
  // For something that is dragged to that pixel: near the screen's edge the view moves on.
  static bool IsAtEdge(Vector2 pixel);
  void ConsiderScrolling(Vector2 pixel);
  Event<> movedByPlayer;  // he has dragged or zoomed it
  // Whether he drags or pinches: when either begins or ends, and in each frame without a touch.
  Event<bool> dragOrZoomChanged;

  // ---- Where it may go ----
  float minZoom = 2, maxZoom = 24;                // the least height and the greatest
  void SetHardBounds(const BoundingBox& bounds);  // see ViewBounds
  // Takes the heights and the bounds from the tunables, whatever was set before.
  void SetUpForWorldType(bool forBattle);
  // Lets go of all that belongs to the world that was shown: modes, tweens, the drag and its lock.
  void LeaveWorld();

  // ---- The height ----
  float CameraHeight() const { return height_; }
  float HeightAhead() const;  // to which it is zooming, or else its own
  // By which to scale what stands at that place of the scene. A special mode may be much nearer to
  // it than the player's own view.
  float HeightOver(Vector3 place) const;
  float HeightAtZoom(float share) const { return Lerp(minZoom, maxZoom, share); }
  // From where a narrow screen shows as much ground from side to side as a usual one does from
  // there. Of either, the interface covers a part at the sides [screen heights].
  float HeightForWidth(float height, float covered = 0) const;
  void SetCameraHeight(float height);  // the camera follows in the late frame
  // The tween goes by game time until it is told otherwise.
  Tween AnimateCameraHeight(float height, float seconds);
  void StopZooming() { zoom_.Kill(); }
  bool useHudAngles = true;       // the tilt follows the height
  float heightRotationShift = 0;  // [degrees] added to that tilt

  // ---- Pans: they bring a ground point to the middle. 0 s is at once ----
  static constexpr float kUsualSeconds = -1;
  // A zoom that is under way arrives with one that takes time, and goes on after one at once.
  // The player can break off a soft one; a hard one ignores him. A plain one is like the last.
  void PanToPosition(Vector2 target, float seconds = kUsualSeconds,
                     std::optional<float> height = {});
  void SoftPanToPosition(Vector2 target, float seconds = kUsualSeconds,
                         std::optional<float> height = {});
  void HardPanToPosition(Vector2 target, float seconds, std::optional<float> height = {});
  // To so many pixels off the middle.
  void SoftPanToPositionWithScreenOffset(Vector2 target, Vector2 screenOffset,
                                         float seconds = kUsualSeconds);
  void SnapToPosition(Vector2 target, std::optional<float> height = {});
  void JumpTo(Vector2 target, float height);  // with the tilt of that height; it ends all tweens
  void JumpToSmoothPos();                     // to where it is on its way to
  bool IsPanning() const { return pan_.IsRunning(); }
  void KillTweenAnimations();  // and a special mode that a touch may end

  void Shake(float intensity, float seconds) { ShakeWithDecay(intensity, intensity / seconds); }
  void ShakeWithDecay(float intensity, float decayPerSecond);  // [tiles], by real time

  // ---- What it sees ----
  Vector3 GetGroundPositionFromViewport(Vector2 viewport) const;  // in the scene
  Vector3 GetCameraCenterInGround() const { return GetGroundPositionFromViewport({0.5f, 0.5f}); }
  Vector2 GetCurrentPan() const;

  // ---- Special modes; see special_camera.h ----
  bool HasActiveSpecialCamera() const;
  void StartFollowingEntityForTechnique(const TileEntity& entity);
  void StopFollowingEntityForTechnique(const TileEntity& entity);
  void EditModeStarted(const TileEntity* entity);  // null: it stays over the middle of the view
  void EditModeEnded();
  // Null ends the close-up. Gives the latest mode, if any, which serves until another is started.
  SpecialCamera* StartFollowingEntityForCanvasZoom(const TileEntity* selected);
  void StartCanvasIntro(const TileEntity& castle);
  void RemoveSpecialCamerasImmediately();

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnLateFrame() override;

  // As if it weren't shaken.
  Vector3 Position() const;
  void SetPosition(Vector3 position);
  void PlaceAt(Vector3 position);  // and it stays there
  Vector3 ShakeOffset() const;
  Vector3 Forward() const { return theCamera->Object().Forward(); }
  static Vector3 GroundAlong(const Ray& ray) { return ray.At(DistanceAlong(ray, {kViewUp})); }
  Vector3 GroundUnder(Vector2 pixel) const { return GroundAlong(theCamera->RayThrough(pixel)); }

  // In iso_camera_input.cpp.
  void ReadInput();
  void Pinch(Vector2 first, Vector2 second);
  void BeginDrag(Vector2 pointer);
  void ContinueDrag(Vector2 pointer);
  void AddZoom(float amount, Vector3 offset);
  void TellDragOrZoom() { dragOrZoomChanged.Raise(dragging_ || zooming_); }

  void ApplyHeight(float height);
  Quaternion RotationAtHeight(float height) const;
  Vector3 GetTargetCameraPosition(Vector2 target, float height) const;
  void Tilt();
  void KeepInBounds();
  void Jitter();
  void PlaceListener() const;
  void FitShadows();
  void RestoreShadows();

  // In iso_camera_modes.cpp.
  void StartMode(std::unique_ptr<SpecialCamera> mode, const TileEntity& entity);
  void CancelMode(bool immediate);

  // ---- Settings ----
  Handle<SceneObject> shakeHolder_;  // above the camera, and at home at 0
  bool canPan_ = true;
  float dragThresholdPixels_ = 20;
  float wheelAxisPerNotch_ = 0.1f;  // what Camera_ZoomFactorMouse multiplies
  float inertiaMultiplier_ = 0.8f;  // for each frame
  float inertiaCutOff_ = 0.01f;
  float inverseAttrition_ = 1;  // of the ground's way under a dragging finger
  float tweenSeconds_ = 1.6f;
  Ease tweenEase_ = Ease::kInOutQuad;
  float shadowDistanceMultiplier_ = 1;  // of the height
  float shadowMinDistance_ = 65;        // [tiles]

  // ---- Where it is going ----
  Vector3 smoothPos_, posVelocity_;
  float height_ = 0, heightVelocity_ = 0;
  std::optional<float> smoothHeight_;
  Tween pan_, zoom_;
  float zoomEnd_ = 0;
  bool softPanning_ = false;
  ViewBounds bounds_;

  // ---- The gesture under way ----
  bool dragging_ = false;         // the pointer is held
  bool startedDragging_ = false;  // and has passed the threshold
  bool zooming_ = false;
  Vector2 pressedPixel_, lastDragPixel_;
  Vector3 grabbedGround_;
  float touchDistance_ = 0;  // [pixels]
  Vector3 inertia_;          // [tiles a frame]

  float shakeIntensity_ = 0, shakeDecay_ = 0;
  Handle<Sun> sun_;  // while this camera draws, and its own shadow distance
  float sunsShadowDistance_ = 0;
  bool isInBattle_ = false;

  std::unique_ptr<SpecialCamera> specialCamera_;
  Subscription onWorldEnding_;  // of the entity that the mode follows
};

}  // namespace vorn
