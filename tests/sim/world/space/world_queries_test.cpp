/*
 * Checks questions put to a world without changing it: where a building or a shuttle fits, what
 * stands in the way of a line, and what a castle level unlocks. Many tests build on the last
 * answer before they ask again, so their statements cannot be reordered. Where several answers are
 * equally good, the expected one fixes the order of preference.
 */
#include <gtest/gtest.h>

#include <tuple>
#include <vector>

#include "foundation/logging/captured_log.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/space/castle_unlocks.h"
#include "sim/world/space/landing.h"
#include "sim/world/space/path_blocking.h"
#include "sim/world/space/placement.h"
#include "sim/world/space/shapes.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

TEST(Placement, RoundsHalvesToEven) {
  // A half goes to the even neighbour: 2.5 becomes 2, but 3.5 becomes 4.
  EXPECT_EQ(RoundToTile({2.5f, -2.5f, 3.5f}), (Vector3{2, -2, 4}));
  EXPECT_EQ(RoundFromTopLeft({2.99f, 3.6f, 0}), (Vector3{2, 3, 0}));
}

// The pawn on (4, 4) does not count as an obstacle. The tile itself comes first, then its four
// direct neighbours. Of the corners the one found last wins, so they are used up from (5, 5) back
// to (3, 3), before the next ring starts on the cross again at (2, 4).
TEST(Placement, FreeSpaceIsOnTheCrossFirstAndThenTheLastFound) {
  ShapesWorld field;
  field.AddTroop("pawn", {4.5f, 4.5f});
  for (const TilePosition next : {TilePosition{4, 4},
                                  {3, 4},
                                  {4, 3},
                                  {4, 5},
                                  {5, 4},
                                  {5, 5},
                                  {5, 3},
                                  {3, 5},
                                  {3, 3},
                                  {2, 4}}) {
    // Each answer is built upon before the next question, so the test stops at the first mismatch
    // instead of reporting all that follow from it.
    ASSERT_EQ(FindFreeSpaceToFit(field.World(), TilePosition{4, 4}, {1, 1}), next);
    field.AddBuilding("box-1", next.ToVector2());
  }
  // Two tiles from column 19 would stick out of the 20 columns, so the place moves to 18. A width
  // of 21 fits nowhere and gives no position.
  EXPECT_EQ(FindFreeSpaceToFit(field.World(), TilePosition{19, 10}, {2, 2}),
            (TilePosition{18, 10}));
  EXPECT_EQ(FindFreeSpaceToFit(field.World(), TilePosition{4, 4}, {21, 1}), std::nullopt);
}

// A second fence at (8, 7) makes a column, which goes on at (8, 9). A box does not join fences and
// simply takes a free neighbour. After (7, 8) is added the row is newer than the column and goes
// on at (9, 8). In the end the column covers 7 to 9 and is extended at 6.
TEST(Placement, OneMoreExtendsARow) {
  ShapesWorld field;
  const TileEntity& anchor = field.AddBuilding("fence", {8, 8});
  const auto oneMore = [&](const char* id) {
    return FindPlacementNearEntity(field.World(), *field.data->GetBuildingById(id), &anchor);
  };
  EXPECT_EQ(oneMore("fence"), (TilePosition{7, 8}));
  field.AddBuilding("fence", {8, 7});
  EXPECT_EQ(oneMore("fence"), (TilePosition{8, 9}));
  EXPECT_EQ(oneMore("box-1"), (TilePosition{7, 8}));
  field.AddBuilding("fence", {7, 8});
  EXPECT_EQ(oneMore("fence"), (TilePosition{9, 8})) << "the newest row goes on";
  field.AddBuilding("fence", {9, 8});
  field.AddBuilding("fence", {10, 8});
  field.AddBuilding("fence", {8, 9});
  EXPECT_EQ(oneMore("fence"), (TilePosition{8, 6})) << "it has met others, and goes on at an end";
}

TEST(Placement, OneMoreLargeWallStandsInLine) {
  ShapesWorld field;
  const TileEntity& anchor = field.AddBuilding("wall-1", {8, 8});
  const auto oneMore = [&] {
    return FindPlacementNearEntity(field.World(), anchor.Building()->Template(), &anchor);
  };
  EXPECT_EQ(oneMore(), (TilePosition{6, 8}));
  field.AddBuilding("wall-1", {8, 11});  // joined across a gap
  field.Tick();
  // The distance to the joined wall is repeated on the other side: 11 is 3 above 8, so the next
  // one goes to 5.
  EXPECT_EQ(oneMore(), (TilePosition{8, 5}));
}

TEST(PathBlocking, TheFirstThingOnTheLine) {
  ShapesWorld field;
  field.SetFeature(ClientFeatureType::DisableUnitEffectPathfinding, false);
  TileEntity* wall = &field.AddBuilding("fence", {5, 2});
  TileEntity* box = &field.AddBuilding("box-1", {3, 2});
  TileEntity* corner = &field.AddBuilding("fence", {10, 11});
  field.AddBuilding("fence", {11, 10});
  TileEntity* rock = &field.AddBuilding("rock", {15, 5});
  TileEntity* pawn = &field.AddTroop("pawn", {2.5f, 15.5f});
  const CheckTileParameters buildings{.includeBuildings = true};
  // By default the box at x = 3 is passed over and the wall at 5 is found; with buildings included
  // the box comes first. A target on the line ends the search before anything behind it counts,
  // and the end point itself is not tested. A diagonal step is stopped when both tiles beside it
  // are walls, but one alone lets it through. The rock is hit from the row next to it. The last
  // line is far too long to be walked tile by tile and must still return.
  const struct {
    const char* name;
    Vector2 from, to;
    const TileEntity* target;
    CheckTileParameters parameters;
    TileEntity* blocker;
  } cases[] = {
      {"a wall", {0.5f, 2.5f}, {8, 2.5f}, nullptr, {}, wall},
      {"a building", {0.5f, 2.5f}, {8, 2.5f}, nullptr, buildings, box},
      {"the target ends the line", {0.5f, 2.5f}, {8, 2.5f}, box, {}, nullptr},
      {"the end is no sample", {0.5f, 2.5f}, {5.5f, 2.5f}, nullptr, {}, nullptr},
      {"between two corners", {10.5f, 10.5f}, {13, 13}, nullptr, {}, corner},
      {"past one corner", {9.5f, 11.5f}, {12, 14}, nullptr, {}, nullptr},
      {"by an obstacle",
       {12, 6.5f},
       {18, 6.5f},
       nullptr,
       {.includeNonCanvasWalkables = true},
       rock},
      {"a unit",
       {0.5f, 15.5f},
       {5, 15.5f},
       nullptr,
       {.includeOtherBots = true, .outerPosition = {2.2f, 15.5f, 0}},
       pawn},
      {"to nowhere", {0.5f, 18}, {1e15f, 18}, nullptr, buildings, nullptr},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(
        IsPathBlocked(ToVector3(c.from), ToVector3(c.to), field.World(), c.target, c.parameters),
        c.blocker)
        << c.name;
  }
}

// The demo's western zone has the columns -4 and -3 and the rows 12 to 31.
TEST(Landing, TheNearestTileWithoutAShuttleBesideIt) {
  const CapturedLog quiet;
  TestWorld field;
  TileWorld& world = field.World();
  const config::LandingPadTemplate* west = &world.Setup().LandingZones()[0];
  // The point lies outside the zone on both axes, so each coordinate goes to the nearest limit: 5
  // to -3 and 33 to 31.
  EXPECT_EQ(CalculateLandingPositionForShuttle(5, 33, world).position, (Vector3{-3, 31, 0}));

  // It covers the rows 19 to 21.
  world.Entities()
      .CreateShuttle(field.data->GetShuttleTemplateById("shuttle-1"), *world.OffensiveOwner())
      ->Position()
      .SetCenterPosition({-3, 20, 0});
  // A shuttle takes three rows, so at 18 it would still share row 19 with the one that stands
  // there. At 17 it covers 16 to 18 and is free. Row 23 would be just as near, and the lower one
  // is chosen.
  const LandingSpot spot = CalculateLandingPositionForShuttle(5, 20, world);
  EXPECT_EQ(spot.position, (Vector3{-3, 17, 0}));
  EXPECT_EQ(spot.zone, west);
}

TEST(CastleUnlocks, CountWhatStands) {
  ShapesWorld field;
  field.AddBuilding("fence", {1, 1});
  TileEntity& second = field.AddBuilding("fence", {2, 1});
  field.AddBuilding("rock", {3, 1});
  EXPECT_EQ(CountBuildingsByUpgradePath(field.World(), "fence"), 2);
  // The count drops at once, without a tick, although a removed entity leaves the world only when
  // the next walk reaches it.
  second.Remove();
  EXPECT_EQ(CountBuildingsByUpgradePath(field.World(), "fence"), 1);
}

TEST(CastleUnlocks, WhatTheNextLevelBrings) {
  ShapesWorld field(R"(
    buildingUpgradePaths { id: "hut" maximumPerCastleLevel: [0, 0, 3] }
    buildings { id: "hut-1" buildingUpgradePath_id: "hut" base_entity { level: 1 } }
  )");
  field.AddBuilding("castle-1", {2, 2});
  field.AddBuilding("mortar-1", {10, 10});
  const config::BuildingTemplate* hut = field.data->GetBuildingById("hut-1");
  // The hut is listed twice and must still give a single row.
  const config::BuildingTemplate* onSale[] = {hut, field.data->GetBuildingById("bolt-tower-1"),
                                              hut};

  using Row = std::tuple<std::string, int, bool, bool>;
  std::vector<Row> rows;
  for (const BuildingCastleUnlock& unlock : FindBuildingsUnlocked(field.World(), onSale, 0)) {
    rows.emplace_back(unlock.building->id, unlock.addCount, unlock.isNew, unlock.changedLevel);
  }
  // The hut's maximum rises from 0 to 3, so it is new with three to add. The tower is reported by
  // the template of its next level, not the one on sale. The mortar is not on sale at all, but one
  // stands in the field, so its better level is reported with nothing to add.
  EXPECT_EQ(rows, (std::vector<Row>{{"hut-1", 3, true, false},
                                    {"bolt-tower-2", 1, false, true},
                                    {"mortar-2", 0, false, true}}));
  EXPECT_TRUE(FindBuildingsUnlocked(field.World(), onSale, 1, 99).empty());
}

}  // namespace
}  // namespace vorn
