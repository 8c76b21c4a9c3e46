/*
 * Checks where troops, techniques and boosts may be placed on a 48 by 48 map, and where a tap that
 * misses is moved to. Each test builds its own Field, adjusts features or layout if it needs to,
 * and then questions the world's inputs. The rules are taken in turn: the edge rule and the tag
 * that lifts it, a zone set by a script, the move to a near tile, walls alone, and the grid in
 * front of standing buildings.
 */
#include "sim/battle/inputs/world_inputs.h"

#include <gtest/gtest.h>

#include "records/config/action.h"
#include "records/support/text_records.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

struct Field : TestWorld {
  Field()
      : TestWorld(R"(entityCommonTemplates { id: "drop" tags: "deployAnywhere" }
                         troopIdentities { id: "drop" entityCommon_id: "drop" }
                         troopUpgradePaths { id: "drop" troopIdentity_id: "drop" }
                         troops { id: "drop" troopUpgradePath_id: "drop" })") {
    Setup().width = Setup().height = 48;
  }
  WorldInputs& Inputs() { return World().Inputs(); }
};

TEST(WorldInputs, TroopsComeFromTwoEdgesAndTheCornerBetween) {
  Field field;
  // Each point is asked about three times. A troop tagged deployAnywhere may stand at (30, -8),
  // where an ordinary one may not, yet (60, 5) is closed to it as well. 1e30 is too large for an
  // integer tile and has to be refused.
  const struct {
    float x, y;
    bool troop, dropTroop, technique;
  } cases[] = {
      {30, -3, true, true, true},       {30, -8, false, true, false},
      {20.5f, -3, false, true, false},  {21.5f, -7, true, true, true},  // halves go to even
      {55, 27, true, true, true},       {50, 28, false, true, false},
      {56, -8, true, true, true},       {60, 5, false, false, false},
      {20, 20, false, true, true},      {0, 0, false, true, false},  // a cut corner
      {1e30f, -3, false, false, false},
  };
  const config::TroopTemplate* drop = field.data->GetTroopById("drop");
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    EXPECT_EQ(field.Inputs().CanDeployTroop(c.x, c.y, nullptr), c.troop);
    EXPECT_EQ(field.Inputs().CanDeployTroop(c.x, c.y, drop), c.dropTroop);
    EXPECT_EQ(field.Inputs().CanDeployTechniqueAt(c.x, c.y), c.technique);
  }
}

TEST(WorldInputs, AScriptsZoneLacksItsFarEdges) {
  Field field;
  config::SetDeployZone zone;
  zone.x = config::IntRange{25, 30};
  zone.y = config::IntRange{-5, 9};
  // The lower ends belong to the zone and the upper ones don't, so x 25 is in and x 30 is out. The
  // zone narrows the usual rules and doesn't replace them: (26, 8) lies inside and stays closed to
  // a troop.
  field.Inputs().SetDeployRect(&zone);
  EXPECT_TRUE(field.Inputs().CanDeployTroop(25, -5, nullptr));
  EXPECT_FALSE(field.Inputs().CanDeployTroop(30, -5, nullptr));
  EXPECT_FALSE(field.Inputs().CanDeployTroop(26, 8, nullptr)) << "the other rules still hold";
  EXPECT_FALSE(field.Inputs().CanDeployTechniqueAt(26, 9));
  field.Inputs().SetDeployRect(nullptr);
  EXPECT_TRUE(field.Inputs().CanDeployTroop(30, -5, nullptr));
}

TEST(WorldInputs, ANearMissIsMovedToWhereItIsAllowed) {
  Field field;
  const auto near = [&](float x, float y) {
    return field.Inputs().GetDeployablePositionNear(x, y, nullptr);
  };
  EXPECT_EQ(near(30.2f, -3.1f), (Vector2{30.2f, -3.1f}));
  // An allowed point keeps its fraction, whereas a moved one lands on whole tiles: 30.2 becomes
  // 30. The six tiles from 43 to 49 are still near enough; from (20, 20) nothing is found.
  EXPECT_EQ(near(30.2f, 1), (Vector2{30, -2}));
  EXPECT_EQ(near(43, 20), (Vector2{49, 20}));
  EXPECT_EQ(near(20, 20), std::nullopt);
  const config::BattleBoost& spell = *field.data->GetBoostById("sunfall");
  const config::BattleBoost& troops = *field.data->GetBoostById("old-friends");
  EXPECT_EQ(field.Inputs().GetDeployablePositionNear(20, 20, spell), (Vector2{20, 20}));
  EXPECT_EQ(field.Inputs().GetDeployablePositionNear(43, 20, troops), (Vector2{49, 20}));

  const auto tap = [&](Vector3 at, bool withOffset) {
    // The identity function stands in for the projection, so the expected points are in the
    // coordinates of the tap itself.
    return field.Inputs().GetDeployPositionFromView([](Vector3 p) { return p; }, at, withOffset);
  };
  EXPECT_EQ(tap({-9.5f, 58, 1}, false), (Vector3{-8, 56, 1}));
  EXPECT_EQ(tap({-12, 58, 1}, false), (Vector3{-12, 58, 1}));
  EXPECT_EQ(tap({5, -100, 0}, true), (Vector3{5, 20, 0}));
}

TEST(WorldInputs, WithoutTheEdgeRuleOnlyWallsAreInTheWay) {
  Field field;
  field.features.Deploy_EdgesOnly = false;
  field.AddBuilding("wall-1", {10, 10});
  field.AddBuilding("bolt-tower-1", {20, 20});
  EXPECT_FALSE(field.Inputs().CanDeployAt(10, 10));
  EXPECT_TRUE(field.Inputs().CanDeployAt(20, 20));
}

TEST(WorldInputs, TheGridKeepsTroopsInFrontOfTheStandingBuildings) {
  Field field;
  field.features.Deploy_EdgesOnly = false;
  field.features.Deploy_DeployAnywhere = false;
  field.Setup().layout = FromText<config::VillageLayout>(R"(
      entities { type: LayoutEntityType_Building id: 1 entityId: "bolt-tower-1" x: 30 y: 20 building {} })");
  const auto can = [&](int32_t x, int32_t y) { return field.Inputs().CanDeployAt(x, y); };
  EXPECT_TRUE(can(33, 18));
  EXPECT_FALSE(can(32, 19)) << "next to the tower";
  EXPECT_FALSE(can(27, 24)) << "behind it";
  EXPECT_TRUE(can(10, 13));
  EXPECT_FALSE(can(10, 14)) << "15 rows beyond it";
  EXPECT_FALSE(can(40, -1));

  // Once the tower has fallen and a tick has passed, the three tiles refused above must be open.
  field.World().Entities().GetEntityById(1)->Status().SetHealth(0);
  field.Tick();
  EXPECT_TRUE(can(32, 19));
  EXPECT_TRUE(can(27, 24));
  EXPECT_TRUE(can(10, 14));
}

}  // namespace
}  // namespace vorn
