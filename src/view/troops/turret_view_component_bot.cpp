/*
 * In each late frame it passes the turret and a point to look at to the aim helper. It does
 * nothing while the turret is hidden, the entity is gone, or the world is paused or peaceful.
 */
#include "view/troops/turret_view_component_bot.h"

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"

namespace vorn {

REGISTER_COMPONENT(TurretViewComponentBot);

void TurretViewComponentBot::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Add("turret", turret_);
  aim_.Declare(settings);
}

// After the animator, which has put the turret back to the front.
void TurretViewComponentBot::OnLateFrame() {
  constexpr float kPace = 60;
  if (!turret_ || !turret_->IsActiveInHierarchy() || !IsBound() || Entity().IsRemoved()) return;
  const TileWorld& world = Entity().World();
  if (world.Paused() || world.Setup().IsPeaceful()) return;
  const TileEntity* target = Entity().TargetEntity();
  const bool aims = target && target->Status().Alive();
  // Without a living target the point lies off the entity's own position by a fixed offset, so an
  // idle turret keeps one heading wherever the entity goes.
  aim_.Turn(*turret_, aims ? target->ViewPosition() : Entity().ViewPosition() + Vector3{-5, 0, -5},
            kPace);
}

}  // namespace vorn
