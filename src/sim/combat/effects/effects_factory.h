// Turns an effect template and a cast into effects on the cast's target: one for each component of
// the template, unless their stack is full or the target resists.
#pragma once

#include <cstdint>

#include "sim/combat/effects/entity_effect.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class EffectsFactory : public TileWorldComponent {
 public:
  // Gives the effects that were attached; none without a template or a target. They keep the cast.
  EntityEffectList Add(CastData& cast, const config::EffectTemplate* effectTemplate);

  // The same with a new cast, aimed at the target's centre.
  EntityEffectList SelfCast(TileEntity& entity, const config::EffectTemplate* effectTemplate);
  EntityEffectList SelfCast(TileEntity& producer, TileEntity& target,
                            const config::EffectTemplate* effectTemplate);

 private:
  bool Resists(const TileEntity& target, const config::EffectTemplate& effectTemplate) const;

  int32_t nextStackGroup_ = 0;
};

}  // namespace vorn
