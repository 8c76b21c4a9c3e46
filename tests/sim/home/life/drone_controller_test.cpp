/*
 * Checks how drones share out building work and how they keep to their pads. Jobs are started on a
 * base from text, and DroneTargets then reads where each drone is bound. The other tests cover a
 * pad that goes through the inventory and a config with an absurd number of builders.
 */
#include "sim/home/life/drone_controller.h"

#include <gtest/gtest.h>

#include "sim/home/life/lively_home.h"
#include "sim/host/home_actions.h"
#include "sim/movement/home/drone_nav.h"

namespace vorn {
namespace {

// The id of what each drone is bound for.
std::vector<int32_t> DroneTargets(LivelyHome& home) {
  std::vector<int32_t> ids;
  for (DroneNav* drone : home.All<DroneNav>()) {
    // No tick runs between a change and this reading, so the drone is made to look at its work
    // first. The answer itself is not needed.
    drone->HasValidWork();
    ids.push_back(drone->TargetEntity()->Id());
  }
  return ids;
}

TEST(DroneController, SendsIdleDronesInTurnToWorkThatIsWorthTheFlight) {
  LivelyHome home;
  home.LogIn(Standing(1, "drone-pad-1", 5, 5) + Standing(2, "drone-pad-1", 10, 5) +
             Standing(3, "mortar-1", 20, 20, R"(upgradeStartTime: 5 upgradeTargetId: "mortar-2")") +
             Standing(4, "mortar-1", 25, 20) + Standing(5, "mortar-1", 30, 20) +
             Standing(6, "wall-1", 20, 30));
  const auto upgrade = [&](uint32_t id) {
    home.Building(id).StartUpgrade(home.Building(id).FindNextLevel());
  };
  // One job draws the first drone, and the second stays at its own pad, id 2.
  EXPECT_EQ(DroneTargets(home), (std::vector{3, 2}));

  home.Building(3).FinishWork();
  upgrade(6);
  // The wall's upgrade draws nobody, so both are bound for their pads.
  EXPECT_EQ(DroneTargets(home), (std::vector{1, 2}));
  upgrade(4);
  upgrade(5);
  // The first drone had the last job, so the second gets mortar 4 and the first gets mortar 5.
  EXPECT_EQ(DroneTargets(home), (std::vector{5, 4}));
}

TEST(DroneController, ANewPadBringsADroneWhichFollowsItThroughTheInventory) {
  LivelyHome home;
  home.LogIn("");
  const config::BuildingTemplate& pad = *home.data->GetBuildingById("drone-pad-1");
  TileEntity& bought = home.host.Home().StartBuilding(home.user, pad, {5, 5});
  bought.Building()->FinishWork();
  ASSERT_EQ(home.All<DroneNav>().size(), 1u);

  home.Editor().StartEditMode();
  home.Editor().Inventory().MoveAllToInventory();
  const TileEntity* back =
      home.Editor().Inventory().PlaceInventoryBuildingOnCanvas(pad, {30, 30, 0}, false);
  // The old pad's entity is gone from the base, so the drone has to dock at the one placed from
  // the inventory.
  EXPECT_EQ(home.All<DroneNav>().at(0)->DockingPosition(), back->CenterPosition());
}

TEST(DroneController, ASenselessNumberOfBuildersStopsNothing) {
  LivelyHome home(R"(
      buildings { id: "hive" width: 2 height: 2 base_entity { hp: 10 upgradeSecs: 60 }
                  providesBuilder: 4000000000 requiresBuilder: 4000000000 })");
  home.LogIn("");
  home.host.Home().StartBuilding(home.user, *home.data->GetBuildingById("hive"), {5, 5});
  // The config's number exceeds what an int32_t holds, and the drones still stop at ten.
  EXPECT_EQ(home.All<DroneNav>().size(), 10u);
}

}  // namespace
}  // namespace vorn
