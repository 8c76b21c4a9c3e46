/*
 * Works out where a hit lands and takes it to the target's status. ProduceAttack goes through the
 * attacker's status, or straight to ReceiveOnTarget without an attacker. The same AttackData is
 * passed on by reference, so life steal is paid from the damage as it stands after the target has
 * received it.
 */
#include "sim/combat/abilities/attack_data.h"

#include <cmath>

#include "foundation/logging/decimals.h"
#include "records/config/entity.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

// Where a ray from the middle of the footprint leaves it.
Vector3 PointOnOutline(const config::BuildingTemplate& building, Vector3 direction) {
  const float halfWidth = static_cast<float>(building.width) * 0.5f;
  const float halfHeight = static_cast<float>(building.height) * 0.5f;
  // Dividing by the half sizes shows which side the ray meets. On a 4 by 2 footprint, direction
  // (4, 1) gives 2 and 1, so the point is (2, 0.5) on the right side.
  const float across = direction.x / halfWidth;
  const float along = direction.y / halfHeight;
  if (std::abs(across) > std::abs(along)) {
    return {across < 0 ? -halfWidth : halfWidth, direction.y / std::abs(across), 0};
  }
  // Both shares are 0 here; the middle is returned before anything is divided by 0.
  if (along == 0) return {};
  return {direction.x / std::abs(along), along < 0 ? -halfHeight : halfHeight, 0};
}

}  // namespace

void AttackData::GeneratePosition() {
  if (!target) return;
  position = target->CenterPosition();
  if (!attacker) return;
  const Vector3 toAttacker = attacker->CenterPosition() - position;
  const config::BuildingTemplate* building = target->TemplateAsBuilding();
  // A projectile as attacker gets the target's physical radius even on a building.
  position += building && !attacker->TemplateAsProjectile()
                  ? PointOnOutline(*building, toAttacker)
                  : Normalized(toAttacker) * target->Position().PhysicalRadius();
}

void AttackData::ProduceAttack() {
  if (attacker) {
    attacker->Status().ProduceAttack(*this);
  } else {
    ReceiveOnTarget();
  }
}

void AttackData::ReceiveOnTarget() {
  if (!target) return;
  target->Status().ReceiveAttack(*this);
  if (!(damage > 0)) return;
  for (const LifeSteal& steal : lifeSteals_) {
    const float stolen = damage * steal.share;
    target->World().Trace(*steal.source, "Life stolen:", Decimals{stolen, 2, 2}, "from", *target);
    if (!blockLifeSteal) steal.status->SetHealthAsReceivedAttack(stolen, *this);
  }
  // Emptied so that receiving the same attack again can't pay these shares twice.
  lifeSteals_.clear();
}

}  // namespace vorn
