#include "sim/world/space/entity_decollider.h"

#include "foundation/collections/lists.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/tile_world.h"

namespace vorn {

void TileWorldEntityDecollider::Remove(const EntityPosition& position) {
  RemoveFirst(collidables_, &position);
}

// All forces come first, so that none depends on who has moved already. By index, because whoever
// hears of a collision or a move may add a unit.
void TileWorldEntityDecollider::Tick(float /*deltaTime*/) {
  if (World().AwaitsAttack()) return;
  const size_t count = collidables_.size();
  for (size_t i = 0; i < count; ++i) {
    EntityPosition& position = *collidables_[i];
    position.CalCollisionForces(position.decolliderIgnores, EntityPosition::Pass::Decollider);
    position.decollided_ = true;
  }
  for (size_t i = 0; i < count; ++i) {
    EntityPosition& position = *collidables_[i];
    position.decollided_ = false;
    position.ApplyCollisionForces();
  }
}

}  // namespace vorn
