/*
 * Follows a power core as it is put on a troop or a building, taken off, fused with others and
 * removed on expiry. Each command changes the player's cores and gold at once and queues a
 * request, which names the state before the change because the model no longer holds it. Expiry
 * goes through the player's actions instead of a command called directly, but ends in a request in
 * the same way.
 */
#include "net/commands/army/power_core_commands.h"

#include <gtest/gtest.h>

#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_changes.h"
#include "model/context/home_world.h"
#include "model/context/player_actions.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

using config::ResourceType;

// The player owns two cores of the same template and level. The tests work on "a", while "b" is
// there to be consumed.
struct PowerCoreCommands : testing::Test {
  TestClient client{{.editPlayer = [](model::PlayerTO& player) {
    player.profileExtra->unlockedSquadSlots = 9;  // or more power would ask for more
    player.powerCores = FromText<model::PowerCoreLevelsTO>(R"(
        levels { powerCoreId: "a" powerCoreTemplateId: "whetstone" powerCoreLevel: 1 }
        levels { powerCoreId: "b" powerCoreTemplateId: "whetstone" powerCoreLevel: 1 })");
  }}};
  OnlineState& online = client.Online();
  PlayerPowerCores& cores = client.User().PowerCores();
  // Shares ownership, so the core can still be used after the player has lost it.
  std::shared_ptr<PowerCore> core = cores.FindPowerCoreFromId("a");
};

TEST_F(PowerCoreCommands, ChargeOnePriceToEquipAndAnotherToTakeOff) {
  AssignPowerCoreToTroopCommand::Enqueue(online, *core, "lum-vanguard");
  EXPECT_EQ(cores.FindPowerCoreAssignedTroop("lum-vanguard"), core);
  EXPECT_EQ(client.User().resources.Get(ResourceType::Gold), 800);

  AssignPowerCoreToTroopCommand::Enqueue(online, *core, "");
  EXPECT_FALSE(core->IsEquipped());
  // The core is already bare by now, so the request has to say where it was.
  EXPECT_EQ(client.Last().assignPowerCoreToTroop->troopUpgradePathBefore, "lum-vanguard");
  EXPECT_EQ(client.Last().assignPowerCoreToTroop->costs.at(0).amount, 100);
  EXPECT_EQ(client.Tracked("powercore.unequip").at(0).at("ig_item"), "troop");

  // A copy, so the id and template compared below do not depend on the list of buildings.
  const HomeBuilding building = client.User().World()->Buildings().at(0);
  AssignPowerCoreToBuildingCommand::Enqueue(online, *core, building.id);
  // Index 1, as the first equip event belongs to the troop. Here the item is the building's
  // template id, whereas taking the core off a troop gave just "troop".
  EXPECT_EQ(client.Tracked("powercore.equip").at(1).at("ig_item"), building.building->id);
  // -1 stands for no building and takes the core off.
  AssignPowerCoreToBuildingCommand::Enqueue(online, *core, -1);
  EXPECT_EQ(client.Last().assignPowerCoreToBuilding->buildingIdBefore, building.id);
  // The troop's removal took 100 and left 700; equipping the building and clearing it again took
  // 300 together.
  EXPECT_EQ(client.User().resources.Get(ResourceType::Gold), 400);
}

TEST_F(PowerCoreCommands, FuseThoseThatThePlayerHas) {
  // An id the player does not own is passed over without stopping the fusion. The new level is
  // given by the caller and taken as it is.
  FusePowerCoresCommand::Enqueue(online, *core,
                                 {.coresToFuse = {"b", "unknown"},
                                  .costs = core->GetCostsToAddXP(100).costs,
                                  .xpGained = 100,
                                  .newLevel = 2});

  // "b" is used up and the strengthened core is the one that remains.
  EXPECT_EQ(cores.Cores(), PowerCoreList{core});
  EXPECT_EQ(core->LevelTO().powerCoreLevel, 2);
  EXPECT_EQ(client.Last().fuseCores->levelBefore, 1);
  EXPECT_EQ(client.User().resources.Get(ResourceType::Gold), 700);
  EXPECT_TRUE(client.Tracked("powercore.fusion")
                  .at(0)
                  .at("power_cores_consumed")
                  .starts_with("whetstone|1|"));
}

TEST_F(PowerCoreCommands, TellWhoCarriedAnExpiredOne) {
  AssignPowerCoreToTroopCommand::Enqueue(online, *core, "lum-vanguard");
  // The troop must be looked up before the core is removed, or the request could not name its
  // carrier.
  client.Context().Actions().RemoveExpiredPowerCore(client.User(), core);

  EXPECT_EQ(client.Last().removeExpiredPowerCore->troopUpgradePath, "lum-vanguard");
  EXPECT_FALSE(cores.FindPowerCoreFromId("a"));
}

}  // namespace
}  // namespace vorn
