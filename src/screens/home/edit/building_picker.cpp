#include "screens/home/edit/building_picker.h"

#include <algorithm>

#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"
#include "view/highlights/world_highlights.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr char kCantSelectObstaclesSwitch[] = "cant-select-obstacles";

// It is drawn raised, so a touch on its picture lands a little behind it.
bool IsOnFloating(const TileEntity& building, Vector3 point) {
  constexpr Vector2 kProbes[] = {{0, 0}, {1, -0.5f}, {0.5f, -1}};
  return std::ranges::any_of(kProbes, [&](Vector2 probe) {
    return building.Position().IsTileWithinBounds(FloorToInt(point.x + probe.x),
                                                  FloorToInt(point.y + probe.y));
  });
}

TileEntity* StandingOn(const TileContainer* tile) {
  if (!tile) return nullptr;
  return tile->GetBuilding() ? tile->GetBuilding() : tile->GetWallSegment();
}

bool MayPick(const EntityBuilding& building, const WorldEditor& editor) {
  if (building.IsShuttle()) return !editor.Mode().Active();
  return !building.IsRemovableObstacle() || !Session::HasProfile() ||
         !User().Info().HasSwitch(kCantSelectObstaclesSwitch);
}

}  // namespace

TileEntity* GetBuildingAtTile(WorldEditor& editor, Vector3 point, bool flexSelect) {
  for (TileEntity* floating : editor.Mover().InvalidItems()) {
    if (IsOnFloating(*floating, point)) return floating;
  }
  const TileMap& map = editor.World().Tiles();
  if (!map.Get(point)) return nullptr;
  TileEntity* found = StandingOn(map.Get(point));
  if (!found && flexSelect) found = StandingOn(map.Get(point + Vector3{1, -1, 0}));
  if (!found || !MayPick(*found->Building(), editor)) return nullptr;
  const EntityBuilding* parent = found->Building()->placementParent;
  return parent ? &parent->Entity() : found;
}

TileEntity* GetBuildingAtPixel(WorldEditor& editor, Vector2 pixel) {
  if (TileEntity* shown = WorldHighlights::FindShownBuildingAt(pixel)) return shown;
  const Vector3 ground = WorldView::Current()->GetGroundPointFromScreen(pixel);
  return GetBuildingAtTile(editor, ground, /*flexSelect=*/true);
}

TileArea AreaBetween(Vector3 a, Vector3 b) {
  return {FloorToInt(std::min(a.x, b.x)), FloorToInt(std::min(a.y, b.y)),
          TileArea::LastBelow(std::max(a.x, b.x)), TileArea::LastBelow(std::max(a.y, b.y))};
}

std::vector<TileEntity*> GetMovableBuildingsIn(WorldEditor& editor, const TileArea& area) {
  std::vector<TileEntity*> buildings;
  editor.World().Tiles().ForEachTileContainerInArea(area, [&](const TileContainer& tile) {
    TileEntity* found = GetBuildingAtTile(editor, tile.Position().ToVector3(), false);
    if (found && found->Selectable()->Movable() && std::ranges::count(buildings, found) == 0) {
      buildings.push_back(found);
    }
    return true;
  });
  return buildings;
}

}  // namespace vorn
