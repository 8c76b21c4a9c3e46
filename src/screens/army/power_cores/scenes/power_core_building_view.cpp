/*
 * Runs the stage on which a building receives a power core. Equip tints the stage, fits the
 * building to the plate, loads the core's model, and starts the clip once the transition lets go.
 * From there the clip leads: it calls SpawnAppliedFX, and its events play the sound and raise
 * `finished`.
 */
#include "screens/army/power_cores/scenes/power_core_building_view.h"

#include "content/sound/sound.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "screens/army/power_cores/scenes/core_effects.h"
#include "screens/shared/showcase/power_core_3d_object.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "session/session.h"
#include "view/animation/animation_event_handler.h"

namespace vorn {

void PowerCoreBuildingView::Declare(Settings& settings) {
  DialogBackgroundScene::Declare(settings);
  settings.Require("camera", camera_);
  settings.Require("buildingContainer", buildingContainer_);
  settings.Require("powerCoreSpawn", powerCoreSpawn_);
  settings.Require("effects", effects_);
  settings.Require("coreAnimator", coreAnimator_);
  settings.Require("eventHandler", eventHandler_);
  // Registered by name, so this string has to match the one in the clip.
  settings.Action("SpawnAppliedFX", this, &PowerCoreBuildingView::SpawnAppliedFX);
}

void PowerCoreBuildingView::OnCreated() {
  DialogBackgroundScene::OnCreated();
  Listen(eventHandler_->eventReceived, [this](AnimationEventType event) {
    if (event == AnimationEventType::kAnimationStart) {
      Service<Sound>().PostEvent("powercore_equip_building");
    } else if (event == AnimationEventType::kAnimationEnd) {
      finished.Raise();
    }
  });
}

void PowerCoreBuildingView::Equip(const config::BuildingTemplate& building,
                                  const config::PowerCoreTemplate& core) {
  constexpr float kWidth = 1.6f;  // of the plate
  // Kept as a plain pointer for SpawnAppliedFX, so the template must live until the clip has made
  // that call.
  core_ = &core;
  TintForCore(Object(), core);
  // The longer side decides: a building of 3 by 4 is scaled by 1.6 / 4 = 0.4. The floor of 1 keeps
  // a size of 0 from dividing by zero.
  const auto size = static_cast<float>(std::max(building.width, building.height));
  buildingContainer_->Object().SetLocalScale(Vector3{1, 1, 1} * (kWidth / std::max(size, 1.0f)));
  buildingContainer_->Setup(
      std::make_shared<BuildingEntity3DView>(building, User().Faction().Faction()),
      {.instant = true});
  PowerCore3DObject::Load(core, *powerCoreSpawn_);
  // The stage may be closed before the curtain has gone, so the callback tests a handle.
  Transition::WhenReleased([stage = Handle(this)] {
    if (stage) stage->coreAnimator_->Play("equip");
  });
}

void PowerCoreBuildingView::SpawnAppliedFX() {
  const config::PowerCoreColourTemplate* colours = core_ ? core_->colourTemplate() : nullptr;
  if (!colours) return;
  SpawnCoreEffect(colours->applyTroopFX(), *core_, effects_);
  SpawnCoreEffect(colours->applyCoreFX(), *core_, effects_);
}

REGISTER_COMPONENT(PowerCoreBuildingView);

}  // namespace vorn
