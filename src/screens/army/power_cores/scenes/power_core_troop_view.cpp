/*
 * Shows a troop receiving a power core. The troop is set up with the new core and the previous
 * one, and its animation starts when the curtain has gone. From then on the events of that
 * animation drive the rest: the core above him, the effects on him, and at last the signal that
 * the panel may come.
 */
#include "screens/army/power_cores/scenes/power_core_troop_view.h"

#include "config/game_data.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "screens/army/power_cores/scenes/core_effects.h"
#include "screens/shared/showcase/power_core_3d_object.h"
#include "session/session.h"
#include "ui/curtain/transition.h"

namespace vorn {

void PowerCoreTroopView::Declare(Settings& settings) {
  GenericTroopSelectView::Declare(settings);
  settings.Require("troopFX", troopFX_);
  settings.Require("absorbPowerCore", absorbPowerCore_);
  settings.Require("powerCoreSpawn", powerCoreSpawn_);
}

void PowerCoreTroopView::Equip(const config::TroopTemplate& troop,
                               const config::PowerCoreTemplate& core,
                               const config::PowerCoreTemplate* previous) {
  // One place has to be set up before the first active container can be taken below.
  SetUp(1);
  TintForCore(Object(), core);
  Troop3DContainer& place = *GetActiveTroopContainers().front();
  place.SetupTroop(&troop, {.instant = true, .receivesCore = true, .previousCore = previous});
  place.SetRobotView();
  place.SetPowerCoreAttachments(core);
  // Subscribed before the animation can start, so that none of its events is missed. The callback
  // keeps references to the place and the core, which must both last as long as the subscription.
  onEvent_ = place.powerCoreAnimationEvent.Subscribe(
      [this, &place, &core](PowerCoreAnimationEventType event) {
        if (event == PowerCoreAnimationEventType::CoreRaised) SpawnAppliedFX(place, core);
        if (event == PowerCoreAnimationEventType::CoreRemoved) ShowAbove(core);
        if (event == PowerCoreAnimationEventType::ShowUI) finished.Raise();
      });
  // The troop's place may be gone by the time the curtain is, so it is held by a handle.
  Transition::WhenReleased([place = Handle(&place)] {
    if (place) place->PlayPowerCoreEquipped();
  });
}

// What he has got shines over him, where the light comes from.
void PowerCoreTroopView::ShowAbove(const config::PowerCoreTemplate& core) {
  constexpr float kAppearSeconds = 0.5f;
  PowerCore3DObject* shown = PowerCore3DObject::Load(core, *powerCoreSpawn_);
  if (shown) shown->DoAppearAnimation(0, kAppearSeconds);
}

void PowerCoreTroopView::SpawnAppliedFX(const Troop3DContainer& place,
                                        const config::PowerCoreTemplate& core) {
  const config::PowerCoreColourTemplate* colours = core.colourTemplate();
  // A core without colours gets neither effect. If only the socket is missing, the one on the
  // troop still plays.
  if (!colours) return;
  SpawnCoreEffect(colours->applyTroopFX(), core, troopFX_);
  const SceneObject* socket =
      place.GetAttachmentSocket(Data().Globals().powerCoreEquipAnimSocketName);
  if (!socket) return;
  // The anchor moves to the socket before the effect is spawned on it, so that the effect starts
  // where the core goes in.
  absorbPowerCore_->SetPosition(socket->Position());
  SpawnCoreEffect(colours->applyCoreFX(), core, absorbPowerCore_);
}

REGISTER_COMPONENT(PowerCoreTroopView);

}  // namespace vorn
