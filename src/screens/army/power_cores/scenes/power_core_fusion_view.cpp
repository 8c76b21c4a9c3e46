/*
 * Plays the fusion of power cores on its stage. The receiving core is loaded at once, but the
 * others wait for the curtain and then come one at a time, each with one run of the same clip. At
 * the end an event tells the waiting dialog to bring its panel.
 */
#include "screens/army/power_cores/scenes/power_core_fusion_view.h"

#include <algorithm>

#include "content/sound/sound.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "records/config/entity.h"
#include "screens/army/power_cores/scenes/core_effects.h"
#include "screens/shared/showcase/power_core_3d_object.h"
#include "session/client.h"
#include "session/session.h"

namespace vorn {

void PowerCoreFusionView::Declare(Settings& settings) {
  DialogBackgroundScene::Declare(settings);
  settings.Require("camera", camera_);
  settings.Require("powerCoreSpawn", powerCoreSpawn_);
  settings.Require("fusedPowerCoreSpawn", fusedPowerCoreSpawn_);
  settings.Require("coreAnimator", coreAnimator_);
  settings.Add("playbackSpeed", playbackSpeed_);
  settings.Add("wireframeTransitionDelay", wireframeTransitionDelay_);
  settings.Add("wireframeTransitionDuration", wireframeTransitionDuration_);
  settings.Action("Collide", this, &PowerCoreFusionView::Collide);
}

void PowerCoreFusionView::Fuse(const config::PowerCoreTemplate& into,
                               const std::vector<const config::PowerCoreTemplate*>& cores) {
  TintForCore(Object(), into);
  PowerCore3DObject::Load(into, *powerCoreSpawn_);
  Transition::WhenReleased([stage = Handle(this), cores] {
    // The stage may have been closed before the curtain went, hence the handle and this test.
    if (stage) stage->Start(stage->Absorb(cores));
  });
}

FrameRoutine PowerCoreFusionView::Absorb(std::vector<const config::PowerCoreTemplate*> cores) {
  constexpr float kSpeedUp = 0.25f;  // for each further one
  // A negative limit counts as zero, as the cast would otherwise make it a huge number.
  const auto most = static_cast<size_t>(std::max(Tunables().PowerCores_FusionLimit, 0));
  cores.resize(std::min(cores.size(), most));
  // With a playback speed of 2, four cores run at 2 + 3 * 0.25 = 2.75. The pace is then 2 / 2.75,
  // about 0.73, which shortens a delay of 0.4 s to about 0.29 s and keeps the wireframe in step
  // with the clip.
  const float speed = playbackSpeed_ + static_cast<float>(std::ssize(cores) - 1) * kSpeedUp;
  const float pace = playbackSpeed_ / speed;
  ClipState& clip = *coreAnimator_->Find("fusion");
  clip.speed = speed;
  Service<Sound>().PostEvent("powercore_fusion_start");
  for (const config::PowerCoreTemplate* kind : cores) {
    PowerCore3DObject* core = PowerCore3DObject::Load(*kind, *fusedPowerCoreSpawn_);
    if (!core) continue;
    // The core may be gone by the end of the wait, so only a handle is kept across it.
    const Handle<SceneObject> object = &core->Object();
    core->DoAppearAnimation(wireframeTransitionDelay_ * pace, wireframeTransitionDuration_ * pace);
    // Stopping first makes the clip start afresh for this core.
    coreAnimator_->Stop();
    coreAnimator_->Play(clip.name);
    co_await Seconds(clip.Length() / speed);
    if (object) object->Destroy();
  }
  // Reached even if no core could be loaded, so the panel is not held up.
  finished.Raise();
}

void PowerCoreFusionView::Collide() {
  // At high speed the last sound may still be playing when the next core arrives.
  Service<Sound>().PostStopEvent("powercore_fusion_collide");
  Service<Sound>().PostEvent("powercore_fusion_collide");
}

REGISTER_COMPONENT(PowerCoreFusionView);

}  // namespace vorn
