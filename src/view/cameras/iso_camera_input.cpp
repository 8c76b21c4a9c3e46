// How the IsoCamera follows the player's hand. Input only sets where it is going.

#include <algorithm>

#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "session/client.h"
#include "ui/dialogs/root_ui.h"
#include "view/cameras/iso_camera.h"

namespace vorn {
namespace {

constexpr float kStillPixels = 0.1f;

// One that has just been lifted is in the list for one more frame.
std::vector<Vector2> FingersOn(const Input& input) {
  std::vector<Vector2> fingers;
  for (const Touch& touch : input.Touches()) {
    if (touch.phase != Touch::Phase::kEnded) fingers.push_back(touch.position);
  }
  return fingers;
}

// How far it lies in the outer part of the screen, as a share of that; below 0 at the left and the
// bottom.
Vector2 ReachIntoMargin(Vector2 pixel) {
  const float margin = Tunables().Hud_ScrollBound;
  const auto reach = [margin](float share) {
    return std::min(share - margin, 0.0f) + std::max(share - (1 - margin), 0.0f);
  };
  const Vector2 screen = Service<Screen>().Size();
  return {reach(pixel.x / screen.x), reach(pixel.y / screen.y)};
}

}  // namespace

bool IsoCamera::IsDraggable() const {
  if (!draggable) return false;
  return isDraggableHandle ? isDraggableHandle() : !RootUI::IsTouchBlockedByUI(true);
}

void IsoCamera::ReadInput() {
  const Input& input = Service<Input>();
  // Over a list the wheel is for that.
  if (input.Wheel() != 0 && draggable && !RootUI::IsTouchBlockedByUI(true)) {
    KillTweenAnimations();
    AddZoom(-input.Wheel() * wheelAxisPerNotch_ * Tunables().Camera_ZoomFactorMouse, {});
  }

  const std::vector<Vector2> fingers = FingersOn(input);
  if (fingers.size() == 2 && IsDraggable()) return Pinch(fingers[0], fingers[1]);

  const bool wasZooming = std::exchange(zooming_, false);
  if (fingers.size() != 1) {
    StopDragging();
  } else if (dragging_) {
    ContinueDrag(fingers[0]);
  } else if ((input.PointerDown() || wasZooming) && IsDraggable()) {
    BeginDrag(fingers[0]);
  } else if (wasZooming) {
    TellDragOrZoom();
  }
}

void IsoCamera::Pinch(Vector2 first, Vector2 second) {
  KillTweenAnimations();
  shakeIntensity_ = 0;
  dragging_ = false;
  const float distance = Distance(first, second);
  const Vector3 between = GroundUnder((first + second) / 2);
  if (std::exchange(zooming_, true)) {
    AddZoom((touchDistance_ - distance) * Tunables().Camera_ZoomFactorTouch,
            grabbedGround_ - between);
  } else {
    inertia_ = {};
    grabbedGround_ = between;
    TellDragOrZoom();
  }
  touchDistance_ = distance;
}

void IsoCamera::AddZoom(float amount, Vector3 offset) {
  if (HasActiveSpecialCamera()) return;  // or the view would zoom once that has given it back
  smoothHeight_ = std::max(minZoom, std::min(height_ + amount, maxZoom));
  bounds_.extents = Lerp(bounds_.minExtents, bounds_.maxExtents,
                         (*smoothHeight_ - minZoom) / (maxZoom - minZoom));
  smoothPos_ = Position() + offset;
  movedByPlayer.Raise();
}

void IsoCamera::BeginDrag(Vector2 pointer) {
  shakeIntensity_ = 0;
  inertia_ = {};
  dragging_ = true;
  startedDragging_ = false;
  pressedPixel_ = lastDragPixel_ = pointer;
  grabbedGround_ = GroundUnder(pointer);
  TellDragOrZoom();
}

void IsoCamera::ContinueDrag(Vector2 pointer) {
  shakeIntensity_ = 0;
  if (!startedDragging_ && Distance(pressedPixel_, pointer) > dragThresholdPixels_) {
    KillTweenAnimations();
    startedDragging_ = true;
    movedByPlayer.Raise();
  }
  if (Distance(lastDragPixel_, pointer) <= kStillPixels) {
    inertia_ = {};
    return;
  }
  lastDragPixel_ = pointer;
  const Vector3 way = grabbedGround_ - GroundUnder(pointer);
  inertia_ = (inertia_ + way) / 2;
  smoothPos_ = Position() + way * inverseAttrition_;
}

bool IsoCamera::IsAtEdge(Vector2 pixel) {
  return ReachIntoMargin(pixel) != Vector2();
}

void IsoCamera::ConsiderScrolling(Vector2 pixel) {
  const Vector2 reach = ReachIntoMargin(pixel);
  const Vector3 right = bounds_.frame.TransformVector(kViewRight);
  const Vector3 way = right * reach.x + Cross(right, kViewUp) * reach.y;
  // The rate is for each fixed step.
  const float steps = SceneClock().DeltaTime() / SceneClock().fixedDeltaTime;
  PlaceAt(Position() + way * (Tunables().Hud_ScrollRate * steps));
  KeepInBounds();
}

void IsoCamera::StopDragging() {
  startedDragging_ = dragging_ = false;
  inertia_ = inertia_ * inertiaMultiplier_;
  if (HasInertia()) smoothPos_ = Position() + inertia_;
  TellDragOrZoom();
}

}  // namespace vorn
