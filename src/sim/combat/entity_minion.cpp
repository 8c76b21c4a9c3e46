/*
 * Sums up the time to travel and to get ready, and casts a sleep of that length on its bearer.
 */
#include "sim/combat/entity_minion.h"

#include "records/config/combat.h"
#include "sim/combat/effects/effects_factory.h"

namespace vorn {

void EntityMinion::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  // 6 tiles at 3 tiles/s take 2 s; without speed the way takes none.
  travelTime_ = travelSpeed_ > 0 ? Distance(origin_, CenterPosition()) / travelSpeed_ : 0;

  const float seconds = travelTime_ + activationTime_;
  if (seconds > 0) {  // a sleep without a time would never end
    auto& sleep = World().New<config::EffectTemplate>();
    sleep.effectTime = config::FloatRange{.min = seconds, .max = seconds};
    sleep.sleep.Ensure();
    World().EffectsCaster().SelfCast(parent, &sleep);
  }
}

}  // namespace vorn
