/*
 * Checks how a player's power cores are sorted, equipped, rewarded, levelled, deleted and expired.
 * The fixture loads six records, of which five are of a known kind, into the army of a DemoArmy. A
 * core's own assignment, the lookups by carrier, the cores in the world, the squads and the
 * combined power all have to agree after each change, so most tests alter a core through
 * PlayerPowerCores and then look at several of these.
 */
#include "model/army/power_cores/player_power_cores.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/demo_army.h"
#include "records/config/entity.h"
#include "records/config/reward.h"
#include "records/record.h"

namespace vorn {
namespace {

// An empty troop line and building 0 both mean that nothing carries the core.
model::PowerCoreLevelTO MakeCore(std::string id, std::string kind, std::string troopLine = {},
                                 int32_t building = 0) {
  model::PowerCoreLevelTO core;
  core.powerCoreId = std::move(id);
  core.powerCoreTemplateId = std::move(kind);
  core.assignedTroopUpgradePathId = std::move(troopLine);
  core.assignedBuildingId = building;
  return core;
}

std::string CoreIds(const PowerCoreList& cores) {
  std::string ids;
  for (const auto& core : cores) ids += (ids.empty() ? "" : " ") + core->Id();
  return ids;
}

// What carries the core: "lum-beacon", "7" or "".
std::string CarrierOf(const PlayerPowerCores& cores, std::string_view id) {
  // The id has to be one the player owns, since the result is used at once. Each carrier is also
  // asked for its core, so both directions are compared.
  const auto core = cores.FindPowerCoreFromId(id);
  if (core->IsEquippedToTroop()) {
    const std::string& line = core->AssignedTroopUpgradePathId();
    EXPECT_EQ(cores.FindPowerCoreAssignedTroop(line), core);
    return line;
  }
  if (!core->IsEquippedToBuilding()) return "";
  EXPECT_EQ(cores.FindPowerCoreAssignedBuilding(core->AssignedBuildingId()), core);
  return std::to_string(core->AssignedBuildingId());
}

class PlayerPowerCoresTest : public ::testing::Test {
 protected:
  // At the start lum-vanguard carries "a" and building 7 carries "c"; the rest are free.
  PlayerPowerCoresTest() {
    model::PowerCoreLevelsTO to;
    to.levels = {MakeCore("a", "whetstone", "lum-vanguard"),
                 MakeCore("b", "red-thirst"),
                 MakeCore("x", "no-such-kind"),
                 MakeCore("c", "keystone", "", 7),
                 MakeCore("d", "lamp-oil"),
                 MakeCore("e", "whetstone")};
    cores.PopulateFromPowerCoresTO(to);
  }

  CapturedLog log;
  DemoArmy player;
  PlayerPowerCores& cores = player.user.PowerCores();
};

TEST_F(PlayerPowerCoresTest, SortsThemByWhatMayCarryThem) {
  EXPECT_EQ(CoreIds(cores.Cores()), "a b c d e");  // the one of an unknown kind is gone
  EXPECT_EQ(CoreIds(cores.TroopCores()), "a b d e");
  EXPECT_EQ(CoreIds(cores.BuildingCores()), "c");
  std::string categories;
  for (const bool isTroop : {true, false}) {
    for (const PowerCoreCategory* category : cores.GetNonSpecialPowerCoreCategoryKeys(isTroop)) {
      categories += category->record.name + ": " + CoreIds(category->cores) + "; ";
    }
  }
  // The castle category is listed though it is empty. "d" is missing because its category is the
  // special one.
  EXPECT_EQ(categories, "cores-troops: a e; cores-warriors: b; cores-towers: c; cores-castle: ; ");
  const PowerCoreCategory* special = cores.GetSpecialPowerCoreCategory();
  ASSERT_TRUE(special);
  EXPECT_EQ(CoreIds(special->cores), "d");

  // A collection also shows what the player lacks.
  EXPECT_EQ(CoreIds(cores.GetAllSortedCoresForCategory(*special)), "d long-wick");
  const std::string all[] = {"d"};
  cores.DeleteCores(all);
  // With "d" gone its kind is still shown, now under the template's id, as a core the player
  // lacks.
  EXPECT_EQ(CoreIds(cores.GetAllSortedCoresForCategory(*special)), "lamp-oil long-wick");
  // This core is not the player's; its kind alone leads to the category.
  EXPECT_EQ(cores.GetCategoryFromPowerCore(PowerCore(DemoGame(), "lamp-oil", 2)), special);

  EXPECT_EQ(CoreIds(cores.GetCoresThatMatch(DemoGame().GetTroopById("lum-lampwright-1"))), "a e");
  EXPECT_EQ(CoreIds(cores.GetCoresThatMatch(DemoGame().GetBuildingById("mortar-1"))), "c");
}

TEST(PlayerPowerCores, OneWithACategoryTypeIsATroopCoreWhateverItRequires) {
  // A copy is altered, so the shared demo game keeps its keystone as a building core.
  config::GameConfig game = DemoGame();
  for (config::PowerCoreTemplate& kind : game.powerCores) {
    if (kind.id == "keystone") kind.powerCoreCategoryType_id = "named";
  }
  const GameData data(std::move(game));
  const CapturedLog log;
  DemoPlayer player(data);
  model::PowerCoreLevelsTO to;
  to.levels = {MakeCore("c", "keystone")};
  player.user.PowerCores().PopulateFromPowerCoresTO(to);
  EXPECT_EQ(CoreIds(player.user.PowerCores().TroopCores()), "c");
  EXPECT_EQ(CoreIds(player.user.PowerCores().BuildingCores()), "");
}

TEST_F(PlayerPowerCoresTest, PassFromOneCarrierToTheNext) {
  const model::PowerCoreLevelsTO before = cores.PopulateToPowerCoresTO();
  std::string told;
  const Subscription onAssigned = cores.assignedToTroop.Subscribe(
      [&](const config::TroopUpgradePath* line) { told += (line ? line->id : "none") + " "; });
  const int32_t power = player.troops.GetCombinedPower();

  cores.AssignCoreToTroop("e", "lum-beacon");
  EXPECT_GT(player.troops.GetCombinedPower(), power);
  // The line is read from "a", which loses it in this very call; "e" must still end up on
  // lum-vanguard.
  cores.AssignCoreToTroop("e", cores.FindPowerCoreFromId("a")->AssignedTroopUpgradePathId());
  EXPECT_EQ(CarrierOf(cores, "a"), "");
  EXPECT_EQ(CarrierOf(cores, "e"), "lum-vanguard");
  // A core has one carrier, so moving "e" also frees lum-beacon.
  EXPECT_FALSE(cores.FindPowerCoreAssignedTroop("lum-beacon"));
  cores.AssignCoreToTroop("e", "");
  cores.AssignCoreToTroop("a", "lum-vanguard");
  // One entry for each of the four calls: pushing "a" off its troop is not told separately.
  EXPECT_EQ(told, "lum-beacon lum-vanguard none lum-vanguard ");

  cores.AssignCoreToBuilding("c", 8);
  EXPECT_EQ(CarrierOf(cores, "c"), "8");
  // Moving the core to building 8 has to clear it from building 7 in the world too.
  EXPECT_EQ(player.World().cores[7], nullptr);
  EXPECT_EQ(player.World().cores[8], cores.FindPowerCoreFromId("c"));
  cores.AssignCoreToBuilding("c", 0);
  EXPECT_EQ(player.World().cores[8], nullptr);
  // With "a" back on lum-vanguard and "c" on building 7, the saved form must equal the one taken
  // at the start.
  cores.AssignCoreToBuilding("c", 7);

  EXPECT_TRUE(veskel::Equal(cores.PopulateToPowerCoresTO(), before));
}

TEST_F(PlayerPowerCoresTest, LeaveNothingBehindWhenDeleted) {
  const int32_t power = player.troops.GetCombinedPower();
  const std::string ids[] = {"a", "no-such-core", "c", "d"};
  // The unknown id makes the result false, but the other three are deleted all the same.
  EXPECT_FALSE(cores.DeleteCores(ids));
  EXPECT_EQ(CoreIds(cores.Cores()), "b e");
  EXPECT_EQ(CoreIds(cores.TroopCores()), "b e");
  EXPECT_EQ(CoreIds(cores.BuildingCores()), "");
  EXPECT_EQ(CoreIds(cores.GetSpecialPowerCoreCategory()->cores), "");
  EXPECT_FALSE(cores.FindPowerCoreAssignedTroop("lum-vanguard"));
  EXPECT_EQ(player.World().cores[7], nullptr);
  // The vanguard has lost the core "a", so the army is weaker.
  EXPECT_LT(player.troops.GetCombinedPower(), power);
}

TEST_F(PlayerPowerCoresTest, ComeFromRewardsOnlyOnce) {
  config::PowerCoreReward reward;
  reward.powerCoreTemplate_id = "mentor";
  reward.powerCoreIds = {"f", "a"};
  EXPECT_FALSE(cores.AddCore(reward));  // not linked to any kind
  veskel::Link(reward, DemoGame().Root());
  EXPECT_FALSE(cores.AddCore(reward));  // the player has "a"
  // "f" was added although the call returned false: one known id does not hold back the others.
  EXPECT_EQ(CoreIds(cores.Cores()), "a b c d e f");
  reward.powerCoreIds = {"g"};
  EXPECT_TRUE(cores.AddCore(reward));
}

TEST_F(PlayerPowerCoresTest, GrowByFusion) {
  std::string told;
  const Subscription onLevel =
      cores.coreLevelChanged.Subscribe([&](const std::string& id) { told += id; });
  EXPECT_TRUE(cores.ChangeCoreLevel("a", 2, 150));
  // An unknown core gives false and no event, so only "a" is told.
  EXPECT_FALSE(cores.ChangeCoreLevel("no-such-core", 2, 150));
  EXPECT_EQ(told, "a");
  // The string joins carrier, kind and the new level 2.
  EXPECT_EQ(GetAnalyticsStringWithTroopUpgradePath(*cores.FindPowerCoreFromId("a")),
            "lum-vanguard:whetstone|2|0");
}

TEST(ExpiredPowerCores, LeaveTheArmy) {
  CapturedLog log;
  DemoArmy player;
  PlayerPowerCores& cores = player.user.PowerCores();
  // Switched on before the cores are loaded, so their end times count from the start.
  player.context.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::PowerCoresTimeLimited,
                                                         true);
  const int32_t power = player.troops.GetCombinedPower();
  model::PowerCoreLevelsTO to;
  to.levels = {MakeCore("a", "whetstone"), MakeCore("b", "whetstone"), MakeCore("c", "mentor")};
  // "a" and "b" end at this very moment; "c" has no end time.
  for (size_t i = 0; i < 2; ++i) to.levels[i].expirationTime = DateTimeToUnixMs(player.now);
  cores.PopulateFromPowerCoresTO(to);
  cores.AssignCoreToTroop("a", "lum-beacon");
  cores.RefreshPowerCoresTimeLimited();
  // A core whose end time equals the clock is still valid.
  EXPECT_EQ(CoreIds(cores.Cores()), "a b c");  // for one more moment
  EXPECT_GT(player.troops.GetCombinedPower(), power);
  // The squad is fetched anew at each call, so no pointer is kept across a refresh.
  const auto coreInSquad = [&] {
    const TroopShuttle* squad = player.user.Squads().GetActiveShuttle();
    return squad->Find(Troop("lum-beacon-1"))->powerCoreTemplateId;
  };
  EXPECT_EQ(coreInSquad(), "whetstone");

  // A single unit of TimeSpan past the end is enough to remove both, whether or not a troop
  // carries them.
  player.now += TimeSpan(1);
  cores.RefreshPowerCoresTimeLimited();
  EXPECT_EQ(CoreIds(cores.Cores()), "c");
  // The power returns exactly to what it was before the core was equipped, and the squad forgets
  // the core as well.
  EXPECT_EQ(player.troops.GetCombinedPower(), power);
  EXPECT_EQ(coreInSquad(), "");
}

}  // namespace
}  // namespace vorn
