/*
 * Makes a unit pick its targets for the producer's owner while the effect lasts, and restores its
 * side and defender role at the end; switched_ ties the two ends together, so without a producer
 * nothing is changed or undone.
 */
#include "sim/combat/effects/control/switch_owner_effect.h"

#include "sim/movement/units/robot_nav.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {

void SwitchOwnerEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  if (!Producer()) return;
  switched_ = true;
  if (auto* robot = dynamic_cast<RobotNav*>(Navigation())) {
    // Remembered so that OnRemoved doesn't make a defender of a robot that wasn't one.
    wasDefender_ = robot->IsDefender();
    robot->SetDefender(false);
  }
  FightFor(Producer()->Owner());
  Status().AddUserAbilityBusyLocker(*this);
}

void SwitchOwnerEffect::OnRemoved() {
  if (!switched_) return;
  auto* robot = dynamic_cast<RobotNav*>(Navigation());
  if (robot && wasDefender_) robot->SetDefender(true);
  FightFor(Owner());
  Status().RemoveUserAbilityBusyLocker(*this);
}

void SwitchOwnerEffect::FightFor(EntityOwner& owner) {
  Entity().SetAssumedOwner(owner);
  if (Navigation()) Navigation()->SetTargetEntity(nullptr);
}

}  // namespace vorn
