/*
 * Moves the world's camera in its special modes, each in its own DoCameraLogic and mostly by the
 * tunables. The edit and close-up modes cover a share of the remaining way each frame, seconds
 * times speed, and so slow down as they arrive. The intro instead follows a clip exactly, from the
 * pose the camera had before. The intro and the close-up cancel themselves, when the clip is over
 * or the troop is gone.
 */
#include "view/cameras/camera_modes.h"

#include <algorithm>

#include "config/entities/assets.h"
#include "config/game_data.h"
#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "engine/input/input.h"
#include "engine/motion/clip_player.h"
#include "session/client.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/dialogs/root_ui.h"
#include "view/entities/entity_view.h"
#include "view/troops/troop_view_component.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr float kEditFollowSeconds = 2;
constexpr float TROOP_SCALE_TO_DISTANCE_SCALER = 0.33f;

// Whichever way round the tunables have them.
float Between(float value, float least, float most) {
  // If least is above most, least wins: Between(4, 5, 3) gives 5. For such limits std::clamp would
  // be undefined.
  return std::max(least, std::min(value, most));
}

}  // namespace

float TechniqueCamera::GetReturnDuration() const {
  return Tunables().TechniqueCam_ReturnDuration;
}

// ---- The intro ----

void CanvasIntroCamera::StartFollowingEntity(const TileEntity& entity) {
  SpecialCamera::StartFollowingEntity(entity);
  const auto* flight = Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
      [](const GameData& data) { return data.Globals().introCamera(); });
  // Without a flight, DoCameraLogic finds no player and cancels the mode.
  if (!flight) return;
  flight_ = &flight->Instantiate();
  auto* player = flight_->Get<ClipPlayer>();
  if (!player || !player->Play("Intro")) return;
  // The clip is sampled at its end to read its last rotation, then rewound and sampled again so
  // that the flight starts from its first pose. If the clip ends at a heading of 30 degrees and
  // the camera had 45, turn_ is 15, and the last frame gives 30 + 15 = 45.
  player->Find("Intro")->SetNormalizedTime(1);
  player->Sample();
  turn_ = Inverse(flight_->Rotation()) * OriginalPose().rotation;
  player->Rewind();
  player->Sample();
}

void CanvasIntroCamera::DoCameraLogic() {
  const ClipPlayer* player = flight_ ? flight_->Get<ClipPlayer>() : nullptr;
  if (!player || !player->IsPlaying()) return CancelCamera(/*immediate=*/true);
  // The flight's position is an offset: at (0, 5, 0) the camera is 5 above its original place.
  TheCamera().Object().SetPosition(OriginalPose().position + flight_->Position());
  TheCamera().Object().SetRotation(flight_->Rotation() * turn_);
}

void CanvasIntroCamera::OnEnded() {
  if (flight_) flight_->Destroy();
}

// ---- Editing ----

float EditCamera::GetReturnDuration() const {
  return Tunables().EditCam_ReturnSpeed;
}

void EditCamera::DoCameraLogic() {
  const WorldSetup& setup = TargetEntity()->World().Setup();
  Vector3 over = TileViewUtils::GetGroundPointFromScreenCenter(TheCamera());
  // The ground in the middle of the screen is kept within the world, from 0 to its width and
  // height, so a camera that looks past the edge is drawn back.
  over.x = Between(over.x, 0, static_cast<float>(setup.width));
  over.y = Between(over.y, 0, static_cast<float>(setup.height));
  // For the first two seconds the entity replaces that point.
  if (shouldFollow_ && secondsActive_ < kEditFollowSeconds) over = TargetEntity()->CenterPosition();

  const float seconds = SceneClock().DeltaTime();
  SceneObject& eye = TheCamera().Object();
  // Only x and z move; the camera keeps its height.
  eye.SetPosition(Lerp(eye.Position(), {over.x, eye.Position().y, over.y},
                       seconds * Tunables().EditCam_MoveSpeed));
  // Looking straight down, the usual up direction would be parallel to the view and leave the turn
  // undefined, so kViewForward serves as up.
  eye.SetRotation(Slerp(eye.Rotation(), LookRotation(-kViewUp, kViewForward),
                        seconds * Tunables().EditCam_RotateSpeed));
  secondsActive_ += seconds;
}

// ---- The close-up ----

float CanvasCloseUpCamera::GetReturnDuration() const {
  return Tunables().TechniqueCam_ReturnDuration;
}

// It rushes to the first troop, and glides over to any other.
void CanvasCloseUpCamera::StartFollowingEntity(const TileEntity& entity) {
  const GameFeatures& tunables = Tunables();
  // IsRunning() is asked before the base class is told of the troop, while it still tells the
  // first troop from a later one.
  moveSpeed_ = IsRunning() ? tunables.FightCam_MoveSpeedNotDragging : tunables.FightCam_MoveSpeed;
  rotateSpeed_ =
      IsRunning() ? tunables.FightCam_RotateSpeedNotDragging : tunables.FightCam_RotateSpeed;
  SpecialCamera::StartFollowingEntity(entity);
}

void CanvasCloseUpCamera::DoCameraLogic() {
  const TileEntity& troop = *TargetEntity();
  if (troop.IsRemoved() || !troop.Status().Alive()) return CancelCamera(/*immediate=*/true);
  if (troop.World().IsFeatureEnabled(ClientFeatureType::MoveableCanvasTroopCam)) Orbit();

  const GameFeatures& tunables = Tunables();
  const float seconds = SceneClock().DeltaTime();
  const bool dragging = Service<Input>().PointerHeld() && !RootUI::IsTouchBlockedByUI(false);
  // The speeds are eased as well, so the camera doesn't jerk when a drag begins or ends.
  moveSpeed_ = Lerp(moveSpeed_,
                    dragging ? tunables.FightCam_MoveSpeed : tunables.FightCam_MoveSpeedNotDragging,
                    seconds * tunables.FightCam_MoveSpeedChangeSpeed);
  rotateSpeed_ =
      Lerp(rotateSpeed_,
           dragging ? tunables.FightCam_RotateSpeed : tunables.FightCam_RotateSpeedNotDragging,
           seconds * tunables.FightCam_RotateSpeedChangeSpeed);

  const Vector3 focus = Focus();
  const float chest = GetProjectileTargetHeight(&troop.Template());
  // The vector (1, 0, -1) is about 1.41 long: with a distance of 4 and a scaler of 1 the camera
  // aims for a place about 5.66 to the side.
  const Vector3 aside = Euler(0, orbitDegrees_, 0) * Vector3{1, 0, -1} *
                        (tunables.CanvasCam_Distance * GetDistanceScaler());
  const Vector3 above = kViewUp * (chest + tunables.CanvasCam_BaseHeight + orbitHeight_);
  SceneObject& eye = TheCamera().Object();
  eye.SetPosition(Lerp(eye.Position(), focus + aside + above, seconds * moveSpeed_));
  const Vector3 head = focus + kViewUp * (chest * tunables.CanvasCam_FocusHeight);
  // Uses the position just set, so the camera turns to the head from where it is now.
  eye.SetRotation(
      Slerp(eye.Rotation(), LookRotation(head - eye.Position()), seconds * rotateSpeed_));
  TheCamera().fieldOfView = Lerp(TheCamera().fieldOfView, tunables.CanvasCam_FieldOfView,
                                 tunables.CanvasCam_FieldOfViewChangeSpeed);
}

void CanvasCloseUpCamera::Orbit() {
  const Input& input = Service<Input>();
  // Forgetting the pointer on release keeps the next touch from swinging the camera by the gap
  // between the two. The first frame of a touch only stores its position.
  if (!input.PointerHeld()) return previousPointer_.reset();
  const std::optional<Vector2> previous = std::exchange(previousPointer_, input.PointerPosition());
  if (!previous) return;

  const GameFeatures& tunables = Tunables();
  // A drag from x = 300 to 290 gives 10, which at a speed of 0.2 turns the camera by 2 degrees.
  const Vector2 back = *previous - input.PointerPosition();
  orbitDegrees_ += back.x * tunables.CanvasCam_RotSpeed;
  if (Service<VornDevice>().isLowPerformance || tunables.CanvasCam_LimitHorizontalRotation) {
    // The left extent is given as a positive number: 30 and 45 allow -30 to 45 degrees. Without
    // either condition the camera may go all the way round.
    orbitDegrees_ = Between(orbitDegrees_, -tunables.CanvasCam_RotationExtentLeft,
                            tunables.CanvasCam_RotationExtentRight);
  }
  // The height is limited in either case. A drag towards greater y makes back.y negative and so
  // raises the camera.
  orbitHeight_ = Between(orbitHeight_ - back.y * tunables.CanvasCam_HeightSpeed,
                         tunables.CanvasCam_MinHeight, tunables.CanvasCam_MaxHeight);
}

// Its view is asked for anew each time: a pooled one may be another troop's by now.
Vector3 CanvasCloseUpCamera::Focus() const {
  const WorldView* worldView = WorldView::Current();
  const EntityView* view = worldView ? worldView->FindView(TargetEntity()) : nullptr;
  const auto* troopView = view ? view->FindViewComponent<TroopViewComponent>() : nullptr;
  // A troop without a view is followed by the position the simulation projects for it.
  return troopView ? troopView->Object().Position() : TargetEntity()->ProjectedViewPosition();
}

float CanvasCloseUpCamera::GetDistanceScaler() const {
  const config::TroopView* view = GetView(&TargetEntity()->Template());
  // A scale factor of 2 gives 1.33 times the distance. Troops of scale 1 or less, or without a
  // view config, keep the plain distance.
  return 1 + (view ? std::max(view->scaleFactor - 1, 0.0f) * TROOP_SCALE_TO_DISTANCE_SCALER : 0);
}

}  // namespace vorn
