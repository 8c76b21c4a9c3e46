/*
 * Samples the shown camera in each tick and at each drag or zoom event, and writes its pan and
 * height into the inputs of a started battle. The first sample is written at once. After that an
 * input is opened, its tick moves along while the camera rests, and it is filled in and let go
 * when the camera has moved.
 */
#include "view/cameras/camera_tracker.h"

#include <cmath>

#include "records/net/model.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/world/tile_world.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// [tiles] up to which the camera counts as still
constexpr float kStillPanSquared = 2, kStillHeight = 1;

}  // namespace

void CameraTracker::OnPromotedToPrimaryWorld() {
  if (const WorldView* view = WorldView::Current()) camera_ = view->camera;
  if (camera_)
    onDragOrZoom_ = camera_->dragOrZoomChanged.Subscribe([this](bool) { TrackCamera(); });
}

void CameraTracker::OnDemotedFromPrimaryWorld() {
  camera_ = nullptr;
  onDragOrZoom_.Reset();
}

void CameraTracker::TrackCamera() {
  const BattleDirector* director = World().BattleDirector();
  if (!camera_ || !director || director->Stage() != BattleDirectorStage::Started) return;
  const uint32_t tick = World().TickNumber();
  // trackingTick_ is the tick that opened the latest input, so an event in that same tick adds
  // nothing.
  if (tick == trackingTick_ || commitCount_ >= MAX_COMMITS) return;

  if (!std::exchange(started_, true)) {
    WriteOutlook(OpenInput(), 1);  // a replay jumps there
  } else if (!input_) {
    input_ = &OpenInput();
  } else if (SqrMagnitude(camera_->GetCurrentPan() - startPan_) <= kStillPanSquared &&
             std::abs(camera_->CameraHeight() - startHeight_) <= kStillHeight) {
    input_->tickNumber = tick;
  } else if (tick - trackingTick_ > COMMIT_INTERVAL) {
    // Clearing input_ makes the next call open a new input with a new starting point.
    WriteOutlook(*std::exchange(input_, nullptr), tick - trackingTick_);
    ++commitCount_;
  }
}

model::PlayerInputTO& CameraTracker::OpenInput() {
  startPan_ = camera_->GetCurrentPan();
  startHeight_ = camera_->CameraHeight();
  trackingTick_ = World().TickNumber();
  model::PlayerInputTO input;
  input.type = model::PlayerInputTO::Type::Camera;
  // The caller may hold this reference over many ticks, so the provider has to keep the record in
  // its place.
  return World().InputProvider()->TrackCamera(std::move(input));
}

void CameraTracker::WriteOutlook(model::PlayerInputTO& input, uint32_t ticks) const {
  const auto [x, y] = camera_->GetCurrentPan();
  input.camera = model::PlayerInputCameraTO{x, y, camera_->CameraHeight(), ticks};
}

}  // namespace vorn
