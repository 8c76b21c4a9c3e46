/*
 * Turns the change between an entity's last two facings into a tilted up vector, which a
 * remembered one follows at limited speed.
 */
#include "sim/movement/vehicles/banking.h"

#include "sim/host/world_host.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {

Quaternion Banking::Lean(const TileEntity& entity, Quaternion level) const {
  constexpr float kRadiansPerDegreeOfTurn = 0.1f;

  const EntityPosition& position = entity.Position();
  if (NearlyEqual(position.LastFacing(), {})) return level;

  const Vector3 facing = ToVector3(ToVector2(position.Facing()));
  const Vector3 lastFacing = ToVector3(ToVector2(position.LastFacing()));
  float turn = Angle(facing, lastFacing);
  // The angle has no sign, so the cross product tells left from right. A turn of 5 degrees then
  // asks for a lean of 0.5 radians.
  if (Cross(facing, lastFacing).z < 0) turn = -turn;

  const Vector3 up = RotateTowards(kViewUp, level * kViewRight, turn * kRadiansPerDegreeOfTurn, 0);
  prevUp_ = RotateTowards(prevUp_, up, radiansPerSecond_ * entity.World().Host().frameTime(), 0);
  return LookRotation(level * kViewForward, prevUp_);
}

}  // namespace vorn
