/*
 * Makes the cast records in the producer's world, either from scratch or as a variation of an
 * existing one.
 */
#include "sim/combat/abilities/cast_data.h"

#include "sim/world/entity/tile_entity.h"

namespace vorn {

CastData& CastData::Create(TileEntity& producer, TileEntity* target, Vector3 targetPosition,
                           Vector3 targetOffset) {
  CastData& cast = producer.World().New<CastData>();
  cast.producer = &producer;
  cast.target = target;
  cast.targetPosition = targetPosition;
  cast.targetOffset = targetOffset;
  const TileEntity* parent = producer.parentEntity;
  // Only the direct parent is looked at, not the parent's own parent.
  cast.isCombiner = producer.TemplateAsCombiner() || (parent && parent->TemplateAsCombiner());
  return cast;
}

CastData& CastData::CreateSelfCast(TileEntity& entity) {
  return Create(entity, &entity, entity.CenterPosition());
}

CastData& CastData::Clone() const {
  // The copy keeps the target, its position, the modifier and the combiner flag; later changes to
  // either record don't reach the other.
  CastData& clone = producer->World().New<CastData>(*this);
  clone.targetOffset = {};
  clone.reflected = false;
  return clone;
}

}  // namespace vorn
