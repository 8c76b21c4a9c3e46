#include "view/cameras/camera_presenter.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/screen.h"
#include "sim/home/canvas_world_setup.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "view/cameras/camera_tracker.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr float kBaseIntroDescent = 0.8f;  // of the way down from the highest
// [screen heights] By the columns of the home HUD. The left one is the wider, so that the middle of
// what they leave free is to the right of the screen's.
constexpr float kCoveredSides = 0.55f;
constexpr float kFreeMiddle = 0.11f;

IsoCamera* ShownCamera() {
  const WorldView* view = WorldView::Current();
  return view ? view->camera.Get() : nullptr;
}

}  // namespace

void CameraPresenter::AttachCameraTracker(TileWorld& world) {
  world.Add<CameraTracker>();
}

void CameraPresenter::PlayCameraIntro(const CameraIntro& intro) {
  IsoCamera* camera = ShownCamera();
  if (!camera) return;
  const float lowest = intro.lowestHeight.value_or(camera->minZoom);
  camera->JumpTo(intro.target, Lerp(lowest, camera->maxZoom, intro.startZoom));
  const float height = Lerp(lowest, camera->maxZoom, intro.endZoom);
  camera->AnimateCameraHeight(camera->HeightForWidth(height), intro.seconds);
}

void CameraPresenter::PlayBaseIntro(const TileEntity& castle, Vector2 offset, float raisedBy) {
  IsoCamera* camera = ShownCamera();
  if (!camera) return;
  camera->RemoveSpecialCamerasImmediately();
  const auto heightFor = [camera](float lowest) {
    return Lerp(camera->maxZoom, lowest, kBaseIntroDescent);
  };
  const Vector2 middle = ToVector2(castle.CenterPosition()) + offset;
  const float usualHeight = heightFor(camera->minZoom + raisedBy);
  const float heightForWidth = camera->HeightForWidth(heightFor(camera->minZoom), kCoveredSides);
  camera->JumpTo(middle, std::max(usualHeight, heightForWidth));
  const bool isHome = dynamic_cast<const CanvasWorldSetup*>(&castle.World().Setup()) != nullptr;
  if (isHome && heightForWidth > usualHeight) {  // a narrow screen: the columns come near to it
    const float aside = kFreeMiddle * Service<Screen>().Size().y;
    camera->SoftPanToPositionWithScreenOffset(middle, {aside, 0}, /*seconds=*/0);
  }
  camera->StartCanvasIntro(castle);
}

void CameraPresenter::ZoomCamera(float zoom, float seconds) {
  if (IsoCamera* camera = ShownCamera()) {
    camera->AnimateCameraHeight(camera->HeightAtZoom(zoom), seconds);
  }
}

// These come from somebody else's recording.
void CameraPresenter::PlaceCamera(Vector2 target, float height) {
  IsoCamera* camera = ShownCamera();
  if (!camera || !std::isfinite(SqrMagnitude(target) + height)) return;
  camera->JumpTo(target, std::max(camera->minZoom, std::min(height, camera->maxZoom)));
}

}  // namespace vorn
