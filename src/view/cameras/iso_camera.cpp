/*
 * Moves a camera by three linked values: its position, smoothPos_ to which it eases, and height_,
 * its distance from the ground along the line of sight. Pans, zooms and jumps set these at once or
 * by tweens. The late frame then eases, tilts and pushes the view back into its bounds, unless a
 * special mode is active and takes that step instead. Position and SetPosition leave the shake
 * out, so the easing and the bounds don't work against it.
 */
#include "view/cameras/iso_camera.h"

#include "content/device/vorn_device.h"
#include "content/sound/sound.h"
#include "engine/drawing/lights/sun.h"
#include "engine/drawing/screen.h"
#include "engine/templates/settings.h"
#include "foundation/math/smooth_damp.h"
#include "session/client.h"
#include "view/cameras/special_camera.h"
#include "view/surroundings/camera_background_ui_blur.h"

namespace vorn {
namespace {

// Closer than this the easing stops, and the camera rests where it is.
constexpr float kNearEnoughTiles = 0.1f;

struct LatestIsoCamera {
  Handle<IsoCamera> camera;
};

Vector3 OnGround(Vector2 point) {
  return {point.x, 0, point.y};
}

}  // namespace

REGISTER_COMPONENT(IsoCamera);

IsoCamera::IsoCamera() = default;
IsoCamera::~IsoCamera() = default;

IsoCamera* IsoCamera::Current() {
  return Service<LatestIsoCamera>().camera;
}

void IsoCamera::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("theCamera", theCamera);
  settings.Add("shakeHolder", shakeHolder_);
  settings.Add("canPan", canPan_);
  settings.Add("dragThresholdPixels", dragThresholdPixels_);
  settings.Add("wheelAxisPerNotch", wheelAxisPerNotch_);
  settings.Add("inertiaMultiplier", inertiaMultiplier_);
  settings.Add("inertiaCutOff", inertiaCutOff_);
  settings.Add("inverseAttrition", inverseAttrition_);
  settings.Add("tweenSeconds", tweenSeconds_);
  settings.Add("tweenEase", tweenEase_);
  settings.Add("useHudAngles", useHudAngles);
  settings.Add("shadowDistanceMultiplier", shadowDistanceMultiplier_);
  settings.Add("shadowMinDistance", shadowMinDistance_);
}

// ---- Its life ----

void IsoCamera::OnCreated() {
  if (!theCamera) theCamera = Object().Get<Camera>();
  if (!theCamera) theCamera = Camera::Main();
  // Keeps the first rotation for good: RotationAtHeight takes the yaw from it later.
  bounds_.frame = Matrix4::Pose(Position(), theCamera->Object().Rotation(), {1, 1, 1});
  smoothPos_ = Position();
  // The starting height follows from the pose in the scene: how far the line of sight runs to the
  // ground.
  height_ = DistanceAlong({smoothPos_, Forward()}, {kViewUp});
  Object().Add<CameraBackgroundUIBlur>(
      [this](CameraBackgroundUIBlur& blur) { blur.SetCameras({theCamera}); });
  // The shadow distance is changed only while this camera draws, so that others drawing the same
  // sun find its own value.
  Listen(theCamera->beforeDrawing, [this] { FitShadows(); });
  Listen(theCamera->afterDrawing, [this] { RestoreShadows(); });
}

void IsoCamera::OnEnabled() {
  Service<LatestIsoCamera>().camera = this;
}

void IsoCamera::OnFrame() {
  if (canPan_ && (softPanning_ || !IsPanning())) ReadInput();
  Jitter();
  if (!isInBattle_) PlaceListener();
}

void IsoCamera::OnLateFrame() {
  if (HasActiveSpecialCamera()) {
    specialCamera_->Step();
    // Keeps the target with the camera, or it would ease back to its old place when the mode ends.
    smoothPos_ = Position();
    return;
  }
  // The smoothing times count in frames.
  const float seconds = SceneClock().DeltaTime();
  // With 0.02 s a frame, a tunable of 5 smooths over 0.1 s.
  if (smoothHeight_) {
    ApplyHeight(SmoothDamp(height_, *smoothHeight_, heightVelocity_,
                           Tunables().Hud_CameraZoomSmoothTime * seconds, seconds));
  }
  if (startedDragging_) {
    // No easing during a drag, so that the view doesn't lag behind the finger.
    SetPosition(smoothPos_);
  } else if (IsPanning()) {
    // PanToPosition has set the target to the pan's end; it is drawn back here so that no easing
    // runs ahead of the tween.
    smoothPos_ = Position();
  } else if (Distance(Position(), smoothPos_) > kNearEnoughTiles) {
    SetPosition(SmoothDamp(Position(), smoothPos_, posVelocity_,
                           Tunables().Hud_CameraPosSmoothTime * seconds, seconds));
  }
  // The tilt needs the new height, and the bounds are checked last because they depend on the
  // final pose.
  Tilt();
  KeepInBounds();
}

// ---- Where it may go ----

void IsoCamera::SetHardBounds(const BoundingBox& bounds) {
  bounds_.center = bounds.Center();
  bounds_.extents = bounds_.maxExtents = bounds.Size() / 2;
  bounds_.minExtents = Tunables().Camera_ExtentsZoomed;
}

void IsoCamera::SetUpForWorldType(bool forBattle) {
  const GameFeatures& tunables = Tunables();
  minZoom = forBattle ? tunables.Camera_HeightBattleMin : tunables.Camera_HeightCanvasMin;
  maxZoom = forBattle ? tunables.Camera_HeightBattleMax : tunables.Camera_HeightCanvasMax;
  Vector3 extents = forBattle ? tunables.Camera_ExtentsBattle : tunables.Camera_ExtentsCanvas;
  // Such a device gets one greatest height and one set of extents for battles and canvases alike;
  // the least height still differs.
  if (Service<VornDevice>().isLowPerformance) {
    maxZoom = tunables.Camera_HeightLowLodMax;
    extents = tunables.Camera_ExtentsLowLod;
  }
  // The tunables hold half sizes: 40 is doubled to 80 for the box, and SetHardBounds halves it
  // again.
  SetHardBounds(BoundingBox::Around(tunables.Camera_ExtentsCanvasCenter, extents * 2));
  isInBattle_ = forBattle;
}

// The bounds and the zoom limits stay until SetUpForWorldType sets those of the next world.
void IsoCamera::LeaveWorld() {
  CancelMode(/*immediate=*/true);
  specialCamera_.reset();
  KillTweenAnimations();
  smoothHeight_.reset();
  dragging_ = startedDragging_ = zooming_ = false;
  inertia_ = {};
  draggable = true;
  isDraggableHandle = nullptr;
  heightRotationShift = shakeIntensity_ = 0;
}

void IsoCamera::KeepInBounds() {
  for (const auto correction :
       {&ViewBounds::VerticalCorrection, &ViewBounds::HorizontalCorrection}) {
    // Each correction is measured after the one before has moved the camera, so the order counts.
    const Vector3 way = (bounds_.*correction)(*theCamera);
    // The target moves along, or the easing would push against the edge again in the next frame.
    if (way != Vector3()) PlaceAt(Position() + way);
  }
}

// ---- Its pose ----

Vector3 IsoCamera::ShakeOffset() const {
  // Position takes this local offset from a scene position, which is right only while the holder's
  // parent is neither turned nor scaled.
  return shakeHolder_ ? shakeHolder_->LocalPosition() : Vector3();
}

Vector3 IsoCamera::Position() const {
  return theCamera->Object().Position() - ShakeOffset();
}

void IsoCamera::SetPosition(Vector3 position) {
  theCamera->Object().SetPosition(position + ShakeOffset());
}

void IsoCamera::PlaceAt(Vector3 position) {
  SetPosition(position);
  smoothPos_ = position;
}

Quaternion IsoCamera::RotationAtHeight(float height) const {
  // With limits of 2 and 24, a height of 13 gives the angle halfway. The limits must differ, or
  // this divides by zero.
  const float pitch = Lerp(Tunables().Hud_CameraAngleMin, Tunables().Hud_CameraAngleMax,
                           (height - minZoom) / (maxZoom - minZoom));
  // Its yaw is that of its first pose, so that no rounding adds up from frame to frame.
  const Vector3 right = bounds_.frame.TransformVector(kViewRight);
  // The cross product is level, so the pitch is added to a pure yaw.
  return LookRotation(Cross(right, kViewUp)) * Euler(pitch + heightRotationShift, 0, 0);
}

void IsoCamera::Tilt() {
  if (useHudAngles) theCamera->Object().SetRotation(RotationAtHeight(height_));
}

// ---- The height ----

void IsoCamera::ApplyHeight(float height) {
  // Finds the ground point ahead of the target and backs away from it by the new height, so that a
  // zoom keeps the middle of the view.
  smoothPos_ = GroundAlong({smoothPos_, Forward()}) - Forward() * height;
  height_ = height;
}

float IsoCamera::HeightForWidth(float height, float covered) const {
  constexpr float kUsualAspect = 16 / 9.0f;
  const Vector2 screen = Service<Screen>().Size();
  const float free = std::max(screen.x / screen.y - covered, 0.5f);
  // On a 4:3 screen with nothing covered, 12 becomes 12 * 1.78 / 1.33 = 16. A wider screen than
  // usual keeps the height. The upper limit is never below the lower, even for a height above
  // maxZoom, as clamp requires.
  return std::clamp(height * (kUsualAspect - covered) / free, height, std::max(height, maxZoom));
}

float IsoCamera::HeightOver(Vector3 place) const {
  if (!HasActiveSpecialCamera()) return height_;
  // The floor keeps a place close to the camera, or behind it, from giving a tiny or negative
  // scale.
  return std::max(minZoom, Dot(place - theCamera->Object().Position(), Forward()));
}

float IsoCamera::HeightAhead() const {
  return zoom_.IsRunning() ? zoomEnd_ : smoothHeight_.value_or(height_);
}

void IsoCamera::SetCameraHeight(float height) {
  // A smoothed height left over would pull the camera away again in the late frame.
  smoothHeight_.reset();
  ApplyHeight(height);
}

Tween IsoCamera::AnimateCameraHeight(float height, float seconds) {
  // Sets the height right away for callers that read it next, whenever the tween takes its first
  // step. The tween is made all the same, since it is what the caller gets.
  if (seconds == 0) SetCameraHeight(height);
  zoom_.Kill();
  // HeightAhead reports this while the tween runs.
  zoomEnd_ = height;
  zoom_ = TweenTo(*this, &IsoCamera::CameraHeight, &IsoCamera::SetCameraHeight, height, seconds);
  return zoom_.With(tweenEase_);
}

// ---- Pans ----

Vector3 IsoCamera::GetTargetCameraPosition(Vector2 target, float height) const {
  // At the same height the tilt stays, so moving by the ground's difference is enough: from x 10
  // to x 13 adds 3.
  if (height == height_) return Position() + (OnGround(target) - GetCameraCenterInGround());
  // Another height brings another tilt, so the place is worked out from the rotation that the
  // camera will have there.
  return OnGround(target) - RotationAtHeight(height) * kViewForward * height;
}

void IsoCamera::PanToPosition(Vector2 target, float seconds, std::optional<float> height) {
  // What is placed in each frame keeps the moment's height, or a zoom would begin anew each time.
  const float end = height.value_or(seconds == 0 ? height_ : HeightAhead());
  const Vector3 position = GetTargetCameraPosition(target, end);
  // kUsualSeconds is negative, and so stands for tweenSeconds_.
  const float duration = seconds > 0 ? seconds : tweenSeconds_;
  pan_.Kill();
  if (seconds == 0) {
    SetPosition(position);
  } else {
    pan_ = TweenTo(*this, &IsoCamera::Position, &IsoCamera::PlaceAt, position, duration);
    pan_.With(tweenEase_);
  }
  smoothPos_ = position;
  if (end != height_) AnimateCameraHeight(end, duration);
}

void IsoCamera::SoftPanToPosition(Vector2 target, float seconds, std::optional<float> height) {
  softPanning_ = true;
  PanToPosition(target, seconds, height);
}

void IsoCamera::HardPanToPosition(Vector2 target, float seconds, std::optional<float> height) {
  softPanning_ = false;
  PanToPosition(target, seconds, height);
}

void IsoCamera::SoftPanToPositionWithScreenOffset(Vector2 target, Vector2 screenOffset,
                                                  float seconds) {
  CancelMode(/*immediate=*/true);
  const Vector2 middle = Service<Screen>().Size() / 2;
  // The camera aims to the other side: for a target 100 pixels right of the middle, at 0.01 tiles
  // a pixel, it looks 1 tile to the left of it. This is measured in the present pose, so the
  // height and tilt have to be right before the call.
  const Vector3 shift = GroundUnder(middle) - GroundUnder(middle + screenOffset);
  SoftPanToPosition(target + Vector2{shift.x, shift.z}, seconds);
}

void IsoCamera::SnapToPosition(Vector2 target, std::optional<float> height) {
  // A pan still running would overwrite the new place at its next step.
  pan_.Kill();
  PlaceAt(GetTargetCameraPosition(target, height.value_or(height_)));
}

void IsoCamera::JumpTo(Vector2 target, float height) {
  pan_.Kill();
  zoom_.Kill();
  // The order matters: Tilt reads the new height, and Forward below reads the new tilt.
  SetCameraHeight(height);
  Tilt();
  PlaceAt(OnGround(target) - ShakeOffset() - Forward() * height);
}

void IsoCamera::JumpToSmoothPos() {
  SetPosition(smoothPos_);
  Tilt();
}

void IsoCamera::KillTweenAnimations() {
  if (specialCamera_ && specialCamera_->CancelledByTouch()) CancelMode(/*immediate=*/true);
  pan_.Kill();
  zoom_.Kill();
}

// ---- What it sees ----

Vector3 IsoCamera::GetGroundPositionFromViewport(Vector2 viewport) const {
  return GroundAlong(ViewportRay(*theCamera, viewport));
}

Vector2 IsoCamera::GetCurrentPan() const {
  // The scene's z is the model's y, so it is swapped in before the third coordinate is dropped.
  return ToVector2(SwapYZ(GetCameraCenterInGround()));
}

// ---- Shake, sound and shadows ----

void IsoCamera::ShakeWithDecay(float intensity, float decayPerSecond) {
  // Replaces a shake under way, even a stronger one. Shake(2, 4) gives a decay of 0.5 a second,
  // which reaches zero after 4 s.
  shakeIntensity_ = intensity;
  shakeDecay_ = decayPerSecond;
}

void IsoCamera::Jitter() {
  // Put this way, an intensity that is NaN counts as no shake too.
  if (!(shakeIntensity_ > 0) || !shakeHolder_) return;
  QVRandom& chance = Scene::Current().chance;
  shakeHolder_->SetLocalPosition(
      {chance.Shake(0, shakeIntensity_), ShakeOffset().y, chance.Shake(0, shakeIntensity_)});
  shakeIntensity_ -= shakeDecay_ * SceneClock().UnscaledDeltaTime();
}

void IsoCamera::PlaceListener() const {
  Service<Sound>().Listener().SetPosition(GetCameraCenterInGround() - Forward() * height_);
}

// The nearer the ground is, the less of it needs shadows, and the finer they are.
void IsoCamera::FitShadows() {
  const Sun* shining = Sun::For(theCamera->layers);
  // The pointer above is const, so the sun is fetched again from its object to be written to.
  sun_ = shining ? shining->Object().Get<Sun>() : nullptr;
  if (!sun_) return;
  // With a multiplier of 1 and a least distance of 65, a height of 24 gives 65 and one of 80 gives
  // 80. RestoreShadows has to run before the next call, or the fitted value would be stored as the
  // sun's own.
  sunsShadowDistance_ = std::exchange(
      sun_->shadowDistance, std::max(shadowDistanceMultiplier_ * height_, shadowMinDistance_));
}

void IsoCamera::RestoreShadows() {
  if (sun_) sun_->shadowDistance = sunsShadowDistance_;
}

}  // namespace vorn
