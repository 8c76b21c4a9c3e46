/*
 * Ties clips and concealment to the state of a defence. The trap and the outpost set themselves up
 * once in OnInit, while the castle and the charge view look at their entity again on late frames.
 */
#include "view/buildings/defences/defence_views.h"

#include "engine/templates/settings.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

REGISTER_COMPONENT(TrapViewComponent);
REGISTER_COMPONENT(OutpostViewComponent);

void TrapViewComponent::OnInit() {
  const TileWorld& world = Entity().World();
  const config::WorldType type = world.Setup().GetWorldType();
  // Any world with a battle director counts, whatever its type; battle and visit worlds count even
  // without one.
  if (world.BattleDirector() || type == config::WorldType::BattleWorldType ||
      type == config::WorldType::VisitWorldType) {
    KeepSecretUntilFirstCast(/*conceal=*/true);
  }
}

void OutpostViewComponent::OnInit() {
  ListenWhileBound(Entity().Abilities().onStartCast, [this](auto&, auto&) {
    // The player is looked up at each cast, and a model without one simply shows nothing.
    if (auto* player = Object().GetInChildren<ClipPlayer>()) player->Play("activate");
  });
}

void CastleViewComponent::OnLateFrame() {
  const TileEntity* target = IsRunning() ? Entity().TargetEntity() : nullptr;
  // The distance must be less than the range, so a target exactly at the range doesn't count.
  if (target && target->Status().Alive() &&
      Entity().Position().GetDistance(*target) < Entity().Abilities().PrimaryRange()) {
    Play("activate", ClipWrap::kClamp);
  }
}

void ChargeViewComponent::OnInit() {
  charges_ = Entity().FindComponent<EntityBuildingCharges>();
}

void ChargeViewComponent::OnLateFrame() {
  // The building may have no charges component, so the pointer is checked before it is read.
  if (IsRunning() && charges_ && charges_->Charges() > 0) Play("Arm", ClipWrap::kClamp);
}

}  // namespace vorn
