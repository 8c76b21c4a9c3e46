/*
 * Runs a stage where a troop, a power core or a generic reward is shown, with cameras led along
 * rails. The rails are animation clips that stand still by themselves; OnLateFrame sets their
 * time, easing it towards the goal that SetCameraPosition has left. ResetCameras chooses which
 * rails and which camera are in use, and has to run before the first late frame, which follows
 * rails_ unchecked.
 */
#include "screens/shared/showcase/space_bridge_view.h"

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "foundation/math/smooth_damp.h"
#include "records/config/game.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "session/session.h"

namespace vorn {
namespace {

// The way is the player's first state, so the rails must have at least one clip.
ClipState& WayOf(ClipPlayer& rails) {
  return rails.States().front();
}

}  // namespace

void SpaceBridgeView::Declare(Settings& settings) {
  DialogBackgroundScene::Declare(settings);
  settings.Require("troopContainer", troopContainer_);
  settings.Require("powerCoreReward", powerCoreReward_);
  settings.Require("genericReward", genericReward_);
  settings.Require("cameraRails", cameraRails_);
  settings.Require("powerCoreCameraRails", powerCoreCameraRails_);
  settings.Require("mainCamera", mainCamera_);
  settings.Require("coreCamera", coreCamera_);
  settings.Require("lookAt", restingPoint_);
  settings.Add("besideBody", besideBody_);
  settings.Add("removeVfx", removeVfx_);
  settings.Add("glow", glow_);
  settings.Add("hologram", hologram_);
}

void SpaceBridgeView::OnCreated() {
  if (const auto& bridge = Data().spaceBridge; bridge && bridge->sfxAsset()) {
    Service<ResourceLoader>().LoadAudio("spacebridgeaudio", bridge->sfxAsset(), /*isVO=*/false);
  }
  // Starts at rest, so that the view doesn't swing over from elsewhere in the first frames.
  lookedAt_ = restingPoint_;
  for (ClipPlayer* rails : {cameraRails_.Get(), powerCoreCameraRails_.Get()}) {
    // The clip plays at speed 0: it stays in effect, but its time moves only where this class sets
    // it.
    WayOf(*rails).speed = 0;
    rails->Play(WayOf(*rails).name);
  }
  ResetCameras(/*isPowerCore=*/false);
  DialogBackgroundScene::OnCreated();
  troopContainer_->numIdleAnims = 1;
  SetGlowState(false);
}

// ---- What arrives ----

void SpaceBridgeView::ShowGenericReward() {
  // A repeated call keeps the copy that is there. For a fresh one ClearGenericReward has to come
  // first.
  if (genericRewardInstance_) return;
  genericRewardInstance_ = &genericReward_->Instantiate(&Object());
  genericRewardInstance_->SetLayerOfSubtree(Object().layer);
}

void SpaceBridgeView::ClearGenericReward() {
  if (genericRewardInstance_) genericRewardInstance_->Destroy();
  genericRewardInstance_ = nullptr;
}

void SpaceBridgeView::PlayRemoval() {
  if (!removeVfx_) return;
  removeVfx_->Instantiate(&Object()).SetLayerOfSubtree(Object().layer);
  Service<Sound>().PostEvent("warp");
}

void SpaceBridgeView::SetGlowState(bool state) {
  SceneObjectUtils::SetActiveIfExists(glow_.Get(), state);
}

void SpaceBridgeView::ShowHologram(bool shown) {
  SceneObjectUtils::SetActiveIfExists(hologram_.Get(), shown);
}

// ---- The cameras ----

void SpaceBridgeView::ResetCameras(bool isPowerCore) {
  rails_ = isPowerCore ? powerCoreCameraRails_.Get() : cameraRails_.Get();
  WayOf(*rails_).SetNormalizedTime(0);
  // The goal and the speed go back along with the clip. Otherwise the next late frame would carry
  // the old movement over to the new rails.
  cameraPosition_ = cameraVelocity_ = 0;
  mainCamera_->Object().SetActive(!isPowerCore);
  coreCamera_->Object().SetActive(isPowerCore);
}

// Only notes the goal, as a share of the clip: 0 is its start, 0.5 halfway, 1 its end. A longer
// smoothSeconds makes for a slower approach.
void SpaceBridgeView::SetCameraPosition(float position, float smoothSeconds) {
  cameraPosition_ = position;
  cameraSeconds_ = smoothSeconds;
}

void SpaceBridgeView::OnLateFrame() {
  constexpr float kLookSeconds = 0.25f;
  const float seconds = SceneClock().DeltaTime();
  ClipState& way = WayOf(*rails_);
  way.SetNormalizedTime(
      SmoothDamp(way.NormalizedTime(), cameraPosition_, cameraVelocity_, cameraSeconds_, seconds));

  const bool follows = troopContainer_->HasTroop();
  // With a body centre of (0, 2, 0), a besideBody_ of (1, 0, 0) and no offset, the goal is (1, 2,
  // 0). It is worked out anew each frame, so the view follows a troop that moves.
  const Vector3 goal =
      follows ? troopContainer_->GetBodyCentre() + besideBody_ + offset : restingPoint_;
  // The point is smoothed, not the camera's rotation, so the view glides when a troop comes or
  // goes. Only the main camera is turned to it.
  lookedAt_ = SmoothDamp(lookedAt_, goal, lookVelocity_, kLookSeconds, seconds);
  mainCamera_->Object().LookAt(lookedAt_);
}

REGISTER_COMPONENT(SpaceBridgeView);

}  // namespace vorn
