// A shown world to which a test adds buildings of its own.
#pragma once

#include <string_view>

#include "config/game_data.h"
#include "sim/world/buildings/entity_building.h"
#include "view/support/world_scene.h"

namespace vorn {

class BuildingScene : public WorldScene {
 public:
  using WorldScene::WorldScene;

  // Finished, and with its view. The default is a corner [tiles] that the demo's bases leave free.
  TileEntity& Build(std::string_view id, Vector2 corner = {34, 34}) {
    TileEntity& building = AddEntity(Data().GetBuildingById(id), corner);
    building.Building()->StartBuilding();
    building.Building()->FinishWork();
    RunSeconds(0.2f);
    return building;
  }

  static SceneObject& ModelOf(const TileEntity& entity) {
    return View().FindView(&entity)->ModelObject();
  }
  // The active objects in the world view that have this name, as copies have their template's.
  static int32_t CountShown(std::string_view name, const SceneObject& root = View().Object()) {
    int32_t count = root.name == name;
    for (const auto& child : root.Children()) {
      if (child->IsActive()) count += CountShown(name, *child);
    }
    return count;
  }
};

}  // namespace vorn
