// Who casts an ability, and at what. The ability's state and all effects that come of one cast
// share one of these and see each other's changes to it, so it belongs to the world and is never
// copied.
#pragma once

#include "foundation/math/vector3.h"
#include "records/forward.h"

namespace vorn {

class TileEntity;

struct CastData {
  static CastData& Create(TileEntity& producer, TileEntity* target, Vector3 targetPosition,
                          Vector3 targetOffset = {});
  static CastData& CreateSelfCast(TileEntity& entity);
  // Another cast like this one, but without its offset and not reflected.
  CastData& Clone() const;

  TileEntity* producer = nullptr;
  TileEntity* target = nullptr;
  Vector3 targetPosition;  // the middle of an area
  Vector3 targetOffset;    // the spot of a building that the producer can see
  const config::CastModifier* modifier = nullptr;
  bool reflected = false;
  bool isCombiner = false;  // the producer or its parent is one
};

}  // namespace vorn
