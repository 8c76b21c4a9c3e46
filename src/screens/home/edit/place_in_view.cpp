#include "screens/home/edit/place_in_view.h"

#include <limits>

#include "engine/drawing/cameras/camera.h"
#include "records/config/entity.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/space/placement.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/tile_world.h"
#include "view/cameras/iso_camera.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// On the screen a building covers about as many tiles behind it as it is wide.
bool IsCovered(const TileMap& map, TilePosition tile) {
  constexpr TilePosition kTowardsTheViewer{1, -1};
  constexpr int32_t kWidest = 5;
  for (int32_t steps = 1; steps < kWidest; ++steps) {
    tile = tile + kTowardsTheViewer;
    const TileContainer* before = map.GetBounded(tile.x, tile.y);
    const TileEntity* building = before ? before->GetBuilding() : nullptr;
    if (building && building->Position().TileWidth() > steps) return true;
  }
  return false;
}

float GetCoveredShare(const TileMap& map, TilePosition topLeft, TileSize size) {
  int32_t covered = 0;
  for (int32_t dx = 0; dx < size.width; ++dx) {
    for (int32_t dy = 0; dy < size.height; ++dy) {
      covered += IsCovered(map, topLeft + TilePosition{dx, dy}) ? 1 : 0;
    }
  }
  return static_cast<float>(covered) / static_cast<float>(size.width * size.height);
}

}  // namespace

std::optional<TilePosition> FindPlaceInView(const TileWorld& world, Vector3 middle,
                                            const config::BuildingTemplate& building) {
  constexpr float kTilesForRoom = 4, kTilesForView = 4;  // the latter for each of its width
  const TileSize size = GetSize(building), withRoom{size.width + 2, size.height + 2};
  const TileMap& map = world.Tiles();
  std::optional<TilePosition> best;
  float least = std::numeric_limits<float>::max();
  for (int32_t x = 0; x < map.Width(); ++x) {
    for (int32_t y = 0; y < map.Height(); ++y) {
      const TilePosition place{x, y};
      float cost = Distance(place.ToVector2(), ToVector2(middle));
      if (cost >= least || !CanPlaceBuildingAt(world, place, size)) continue;
      if (!CanPlaceBuildingAt(world, place - TilePosition{1, 1}, withRoom)) cost += kTilesForRoom;
      cost += kTilesForView * static_cast<float>(size.width) * GetCoveredShare(map, place, size);
      if (cost >= least) continue;
      least = cost;
      best = place;
    }
  }
  return best;
}

void BringIntoView(const WorldView& view, const TileEntity& building) {
  constexpr float kEdge = 0.2f;  // of the screen
  const Vector3 centre = building.CenterPosition();
  const Vector3 seen = view.EngineCamera()->WorldToViewport(TileViewUtils::ModelToView(centre));
  const auto isInside = [](float share) { return share > kEdge && share < 1 - kEdge; };
  if (isInside(seen.x) && isInside(seen.y)) return;
  view.camera->SoftPanToPosition(ToVector2(centre));
}

}  // namespace vorn
