// A rich player who edits his base, and a server that knows of it only what it is told.
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "sim/home/test_home.h"
#include "sim/host/home_actions.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/factories/entity_factory.h"

namespace vorn {

using Corners = std::map<uint32_t, std::pair<float, float>>;  // by the building's id

// A wall of a single tile, and a hall of which a base holds just one.
inline constexpr char kEditorBuildings[] = R"(
  buildingUpgradePaths { id: "fence" entityCommon_id: "wall" }
  buildings { id: "fence-1" buildingUpgradePath_id: "fence" width: 1 height: 1
              base_entity { level: 1 hp: 10 } }
  entityCommonTemplates { id: "hall" }
  buildingUpgradePaths { id: "hall" entityCommon_id: "hall" }
  buildings { id: "hall-1" buildingUpgradePath_id: "hall" width: 24 height: 24
              base_entity { level: 1 hp: 10 } })";

struct EditedHome : TestHome {
  // The order matters: the reporter is in place before anything can be reported, and known is
  // taken from the loaded base before an edit can move a building.
  explicit EditedHome(const std::string& layout) : TestHome(kEditorBuildings) {
    host.SetHome(std::make_unique<Reporter>(*this));
    Load(layout);
    known = Standings();
    Refill();
    Editor().StartEditMode();
  }

  // Reads the world as it stands in the middle of an edit, whereas Written reads what the user's
  // world would store; the two can differ until the edit ends.
  Corners Standings() { return CornersOf(World().Factory().PopulateLayoutTO()); }
  Corners Written() { return CornersOf(user.World()->WriteLayout()); }
  static Corners CornersOf(const config::VillageLayout& layout) {
    Corners corners;
    // emplace refuses an id that it already holds, so a building written twice fails the test
    // instead of being dropped silently.
    for (const auto& to : layout.entities) {
      EXPECT_TRUE(corners.emplace(to.id, std::pair(to.x, to.y)).second) << "twice: " << to.id;
    }
    return corners;
  }

  // The building must stand in the world: for one that is put aside, At gives null.
  TilePosition TileOf(int32_t id) { return At(id)->Position().Tile(); }

  // The pointer starts at the origin, so its end point is the offset itself: {10, 0} moves ten
  // tiles in x. The move is over on return, and the buildings have landed, swapped or float.
  void Drag(const std::vector<int32_t>& ids, Vector2 by) {
    Select(ids);
    Editor().Mover().StartMoving({});
    Editor().Mover().UpdateMoving(ToVector3(by));
    Editor().Mover().StopMoving();
  }
  void PutAside(const std::vector<int32_t>& ids) {
    Select(ids);
    Editor().Inventory().MoveSelectionToInventory();
  }

  static std::vector<int32_t> Ids(const std::vector<TileEntity*>& entities) {
    std::vector<int32_t> ids;
    for (const TileEntity* entity : entities) ids.push_back(entity->Id());
    return ids;
  }
  std::vector<int32_t> Selected() { return Ids(Editor().Selection().Selections()); }
  std::vector<int32_t> Floating() { return Ids(Editor().Mover().InvalidItems()); }

  // Starts as the loaded places and is then changed by Reporter, so a comparison with Standings
  // reveals a move that wasn't reported.
  Corners known;  // to the server
  // Counts calls, not moved buildings, and leaves purchases out.
  int reports = 0;

 private:
  struct Reporter : HomeActions {
    explicit Reporter(EditedHome& ofHome) : home(ofHome) {}

    void MoveBuildings(std::span<const model::MoveBuildingTO> moves) override {
      ++home.reports;
      for (const model::MoveBuildingTO& move : moves) {
        // Compared before it is overwritten, as a move must start where the server last saw the
        // building. An id that the server doesn't know makes at() throw.
        EXPECT_EQ(home.known.at(move.id), std::pair(move.previousX, move.previousY)) << move.id;
        home.known[move.id] = {move.newX, move.newY};
      }
    }
    TileEntity& StartBuilding(UserProfile& buyer, const config::BuildingTemplate& building,
                              TilePosition place) override {
      TileEntity& bought = HomeActions::StartBuilding(buyer, building, place);
      // From here on the purchase can be moved and compared like the loaded buildings.
      home.known[bought.Uid()] = {place.x, place.y};
      return bought;
    }

    EditedHome& home;
  };
};

}  // namespace vorn
