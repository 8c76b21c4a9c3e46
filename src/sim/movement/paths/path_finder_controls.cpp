/*
 * Adds up how much the busy entities on a tile hinder a mover, who never counts itself.
 */
#include "sim/movement/paths/path_finder_controls.h"

#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {

float PathFinderControls::SumBusyEntities(const TileContainer& tile, const TileEntity& mover,
                                          bool wideBerth) {
  const auto entities = tile.EntitiesByBlock();
  float sum = 0;
  for (size_t i = entities.size(); i-- > 0;) {
    const TileEntity& entity = *entities[i];
    if (!entity.Status().Busy() || &entity == &mover) continue;
    const float radius = entity.Position().PhysicalRadius();
    if (radius > 0) sum += wideBerth ? 1 : radius * 0.5f;
  }
  // Radii of 0.6 and 0.8 give 0.3 + 0.4 = 0.7; a crowd costs no more than one straight step.
  return std::min(sum, 1.0f);
}

}  // namespace vorn
