/*
 * Leads the world camera through a combiner's arrival, its time on the field and its fall. A new
 * arrival stores the present outlook and runs the intro, which turns tracking on at its end;
 * resuming goes straight to the flight and the tracking. OnFrame then draws the view along until
 * the player drags, and the kill event lets go and starts the outro. combiner_ is the switch for
 * the tracking and the technique zoom, and LetGo clears it.
 */
#include "view/cameras/combiner_camera.h"

#include <algorithm>

#include "records/config/combat.h"
#include "session/client.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/entity/tile_entity.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// [s]
constexpr float kCombinerFlight = 1;
// The flight takes 1 s of this, so about half a second of rest is left before tracking sets in.
constexpr float kCombinerShown = 1.5f;  // from the start of the flight
constexpr float kTechniqueZoom = 0.5f;

// Where the middle of the view is [tiles]: behind it, so that all its height is in view, or where
// nothing in its reach lies under the cards at the lower left.
constexpr Vector2 kBehindCombiner{-3, 3}, kWhileAiming{1, -5};
// In a frame of 0.02 s the first covers 4% of the way that is left, the second 12%.
constexpr float kCameraTrackingLerp = 2, kAimingLerp = 6;  // [1/s]
// A techniqueRange of 6 asks for a height of 15.
constexpr float kTechniqueRangeToCameraHeight = 2.5f;

}  // namespace

IsoCamera& CombinerCamera::WorldCamera() const {
  return *View()->camera;
}

void CombinerCamera::StartCameraTask(const TileEntity& combiner) {
  // Taken before the flight moves anything, since the outro returns to it.
  before_ = {WorldCamera().GetCurrentPan(), WorldCamera().CameraHeight()};
  Follow(combiner);
  intro_ = Start(Intro());
}

// Stores no outlook, so the outro flies back only if an earlier StartCameraTask left one.
void CombinerCamera::ResumeCameraTask(const TileEntity& combiner) {
  Follow(combiner);
  SetUpCamera();
  tracking_ = mayTrack_;
}

void CombinerCamera::Follow(const TileEntity& combiner) {
  TileWorld& world = combiner.World();
  combiner_ = &combiner;
  mayTrack_ = world.IsFeatureEnabled(ClientFeatureType::TrackCombinerCamera);
  onKilled_ = world.AttackerState()->combinerTroopKilled.Subscribe(
      [this](TileEntity&) { OnCombinerTroopKilled(); });
  // LetGo stops the intro only; an outro under way needs StopRoutines.
  onWorldEnding_ = world.ending.Subscribe([this] { LetGo(), StopRoutines(); });
}

void CombinerCamera::LetGo() {
  // The intro may be stopped before it takes its multiplier off, and the battle would then keep
  // the intro's tick rate.
  if (combiner_ && View()) View()->RemoveTickRateMultiplier(TickRateModifier::CombinerIntro);
  combiner_ = nullptr;
  onKilled_.Reset();
  intro_.Stop();
}

Vector2 CombinerCamera::GetCenterCamPos() const {
  return ToVector2(combiner_->CenterPosition()) + (aims_ ? kWhileAiming : kBehindCombiner);
}

void CombinerCamera::SetUpCamera() const {
  WorldCamera().useHudAngles = true;
  // A hard pan, so that the player's input can't break off the flight.
  WorldCamera().HardPanToPosition(GetCenterCamPos(), kCombinerFlight,
                                  Tunables().Battle_CombinerCameraHeight);
}

FrameRoutine CombinerCamera::Intro() {
  View()->AddTickRateMultiplier(TickRateModifier::CombinerIntro,
                                Tunables().Battle_CombinerSpawnTickRate);
  co_await IntroWait(Tunables().Battle_CombinerSpawnDelay);
  SetUpCamera();
  co_await IntroWait(kCombinerShown);
  View()->RemoveTickRateMultiplier(TickRateModifier::CombinerIntro);
  tracking_ = mayTrack_;
}

FrameRoutine CombinerCamera::IntroWait(float seconds) {
  const double end = SceneClock().Time() + seconds;
  // Waits frame by frame so that CheckState can cut it short. Clearing hurry_ first means that one
  // pause ends one wait, not the next as well.
  for (hurry_ = false; !hurry_ && SceneClock().Time() < end;) co_await NextFrame();
}

void CombinerCamera::OnFrame() {
  if (!tracking_ || !combiner_) return;
  IsoCamera& camera = WorldCamera();
  if (camera.IsDragging()) {  // the player would rather look elsewhere, and stay
    tracking_ = false;
    // Without an outlook the outro undoes the added tilt and leaves the view where the player took
    // it.
    return before_.reset();
  }
  const float seconds = SceneClock().DeltaTime();
  const float way =
      aims_ ? SceneClock().UnscaledDeltaTime() * kAimingLerp : seconds * kCameraTrackingLerp;
  // The cap keeps a long frame from overshooting: 0.5 s of aiming would give 3 times the way.
  camera.PanToPosition(Lerp(camera.GetCurrentPan(), GetCenterCamPos(), std::min(way, 1.0f)), 0);
  camera.heightRotationShift =
      Lerp(camera.heightRotationShift, Tunables().Battle_CombinerCameraHeightShift, seconds);
}

void CombinerCamera::OnCombinerTroopKilled() {
  // Comes first because it clears combiner_, or OnFrame would pull against the outro.
  LetGo();
  if (mayTrack_ && Object().IsActiveInHierarchy()) Start(Outro());
}

FrameRoutine CombinerCamera::Outro() {
  const float delay = Tunables().Battle_CombinerReturnTroopDelay;
  TweenTo(WorldCamera(), &IsoCamera::heightRotationShift, 0, delay);
  co_await Seconds(delay);
  if (before_) WorldCamera().HardPanToPosition(before_->pan, kCombinerFlight, before_->height);
}

// In real time, since the battle may be slowed for the aiming.
void CombinerCamera::OnTechniqueButton(const config::TechniqueTemplate* technique) {
  aims_ = technique != nullptr;
  if (!combiner_) return;
  IsoCamera& camera = WorldCamera();
  if (technique) {
    const float height = technique->techniqueRange * kTechniqueRangeToCameraHeight;
    if (camera.CameraHeight() >= height) return;
    // Going from one technique to another keeps the height from before the first, which is the one
    // to restore.
    if (!heightBeforeTechnique_) heightBeforeTechnique_ = camera.CameraHeight();
    camera.AnimateCameraHeight(height, kTechniqueZoom).InRealTime();
  } else if (const auto height = std::exchange(heightBeforeTechnique_, std::nullopt)) {
    camera.AnimateCameraHeight(*height, kTechniqueZoom).InRealTime();
  }
}

}  // namespace vorn
