/*
 * Covers where entities stand, which tiles list them and how they push each other apart. A
 * position change updates the lists of the tiles, which TilesOf reads back from the map, so the
 * tests compare the two. Collisions run either directly through TranslateWithCollisions or as part
 * of a tick, and move the centre by a part of the overlap. Centres are rounded to hundredths,
 * which is why many expected values look slightly off.
 */
#include "sim/world/entity/entity_position.h"

#include <gtest/gtest.h>

#include <vector>

#include "foundation/collections/lists.h"
#include "foundation/logging/captured_log.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/space/shapes.h"

namespace vorn {
namespace {

using Tiles = std::vector<TilePosition>;

// Finds the tiles from the map's side, by looking for the entity in the list of each one. It goes
// over the whole grid, including tiles below 0, column by column, which sets the order of the
// expected lists.
Tiles TilesOf(const TileEntity& entity) {
  Tiles tiles;
  const TileMap& map = entity.World().Tiles();
  map.ForEachTileContainerInArea(map.Grid(), [&](const TileContainer& tile) {
    if (Contains(tile.EntitiesByBlock(), &entity)) tiles.push_back(tile.Position());
    // Returning true keeps the walk going.
    return true;
  });
  return tiles;
}

TEST(EntityPosition, ABuildingIsPlacedByItsCorner) {
  ShapesWorld field;
  TileEntity& box = field.AddBuilding("box-2", {10, 12});
  EntityPosition& position = box.Position();
  EXPECT_EQ(position.Center(), (Vector3{11, 13, 0}));
  EXPECT_EQ(TilesOf(box), (Tiles{{10, 12}, {10, 13}, {11, 12}, {11, 13}}));
  EXPECT_TRUE(position.IsTileWithinBounds(11, 13));
  EXPECT_FALSE(position.IsTileWithinBounds(12, 13));
  // A box two tiles wide centred at x = 19 covers columns 18 and 19; centred at 20 it would need
  // column 20, which is outside.
  EXPECT_TRUE(position.IsCenterPositionWithinTileBounds({19, 1, 0}));
  EXPECT_FALSE(position.IsCenterPositionWithinTileBounds({20, 1, 0}));
  EXPECT_EQ(position.TilesAroundCenterPosition({5, 5, 0}).size(), 4);

  int givenUp = 0;
  const Subscription onGivenUp = position.givenUpTiles.Subscribe([&] { ++givenUp; });
  position.GiveUpTiles();
  // Giving up twice tells listeners only once. While the tiles are given up, a move changes the
  // position but lists the box nowhere, until TakeUpTiles enters it at the new place.
  position.GiveUpTiles();
  position.SetTopLeftPosition({1, 2, 0});
  EXPECT_EQ(givenUp, 1);
  EXPECT_EQ(TilesOf(box), Tiles{});
  position.TakeUpTiles();
  EXPECT_EQ(TilesOf(box), (Tiles{{1, 2}, {1, 3}, {2, 2}, {2, 3}}));
}

TEST(EntityPosition, AUnitIsListedWhereItsBodyIs) {
  const CapturedLog quiet;
  ShapesWorld field;
  TileEntity& pawn = field.AddTroop("pawn", {5.25f, 5.25f});
  EXPECT_EQ(TilesOf(pawn), (Tiles{{4, 4}, {4, 5}, {5, 4}, {5, 5}}));
  pawn.Position().Translate({0.375f, 0, 0});
  // 5.25 + 0.375 = 5.625, kept as 5.63. The body now reaches into column 6 and no longer into
  // column 4.
  EXPECT_EQ(pawn.CenterPosition(), (Vector3{5.63f, 5.25f, 0}));
  EXPECT_EQ(TilesOf(pawn), (Tiles{{5, 4}, {5, 5}, {6, 4}, {6, 5}}));
  pawn.Position().SetCenterPosition({-8, -8, 0});
  EXPECT_EQ(TilesOf(pawn), (Tiles{{-8, -8}}));
  // A position far beyond the grid must leave the unit in no tile, and the huge number must not
  // break the search for its tiles.
  pawn.Position().Translate({1e30f, 0, 0});
  EXPECT_EQ(TilesOf(pawn), Tiles{});

  // Once removed, an entity can still be given a position but must not get back into a tile's
  // list.
  pawn.RemoveImmediately();
  pawn.Position().SetCenterPosition({5, 5, 0});
  EXPECT_EQ(TilesOf(pawn), Tiles{});
}

// The order within a tile's list is kept by a step that stays in the tile, while a placement
// enters the unit again at the end, even at the very same spot.
TEST(EntityPosition, AStepKeepsItsPlaceInATileAndAPlacementDoesNot) {
  ShapesWorld field;
  TileEntity& first = field.AddTroop("pawn", {5.25f, 5.25f});
  TileEntity& second = field.AddTroop("pawn", {5.75f, 5.75f});
  first.Position().Translate({0.5f, 0, 0});
  EXPECT_EQ(field.Tile(5, 5).EntitiesByBlock().back(), &second);
  first.Position().SetCenterPosition(first.CenterPosition());
  EXPECT_EQ(field.Tile(5, 5).EntitiesByBlock().back(), &first);
}

TEST(EntityPosition, TheLastFacingFollowsATickLater) {
  ShapesWorld field;
  EntityPosition& position = field.AddBuilding("box-1", {5, 5}).Position();
  field.Tick(3);
  // Without the second argument a vector straight along z is ignored and the old facing stays.
  // With true it is taken and brought to length 1.
  position.FaceVector({0, 0, 5});
  EXPECT_EQ(position.Facing(), (Vector3{0, -1, 0}));
  position.FaceVector({0, 0, 5}, true);
  EXPECT_EQ(position.LastFacing(), (Vector3{0, -1, 0}));
  field.Tick();
  EXPECT_EQ(position.LastFacing(), (Vector3{0, 0, 1}));
}

// The mover steps to 5.2, which is 0.6 short of a troop and 0.3 short of a building. The push is a
// quarter of the overlap, of which at least 0.5 counts.
TEST(EntityCollisions, APushDependsOnTheNeighbour) {
  // A pawn at 0.6 overlaps by 0.4, which counts as 0.5; a quarter is 0.125, so 5.2 becomes 5.075,
  // kept as 5.08. A fence at 0.3 overlaps by 0.7; a quarter is 0.175, five times that 0.875, so
  // 4.325, kept as 4.33.
  const struct {
    const char* neighbour;
    float speed;
    CollisionsIgnored ignored;
    float x;
  } cases[] = {
      {"pawn", 1, {}, 5.08f},
      {"pawn", 2, {}, 5.14f},  // half as far from a faster one
      {"pawn", 0, {}, 4.95f},  // twice from a slower one
      {"pawn", 1, {.troops = true}, 5.2f},
      {"kite", 1, {}, 5.2f},
      {"fence", 1, {.troops = true}, 4.33f},  // five times
      {"fence", 1, {.walls = true}, 5.2f},
      {"box-1", 1, {.walls = true}, 4.33f},
      {"box-1", 1, {.buildings = true}, 5.2f},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << "case " << &c - cases);
    ShapesWorld field;
    TileEntity& mover = field.AddTroop("pawn", {5, 5.5f});
    mover.Add<EntityNavigation>().velocity = {1, 0, 0};
    // A name that is no troop is taken as a building. Troops are placed by their centre, buildings
    // by their corner, so the fence's centre is at 5.5.
    TileEntity& neighbour = field.data->GetTroopById(c.neighbour)
                                ? field.AddTroop(c.neighbour, {5.8f, 5.5f})
                                : field.AddBuilding(c.neighbour, {5, 5});
    // No tick runs here, so the neighbour stays where it is and only its speed matters.
    neighbour.Add<EntityNavigation>().velocity = {0, c.speed, 0};
    int moves = 0;
    const Subscription onMoved =
        mover.Position().moved.Subscribe([&](EntityPosition&) { ++moves; });

    const bool pushed = mover.Position().TranslateWithCollisions({0.2f, 0, 0}, c.ignored);
    EXPECT_NEAR(mover.CenterPosition().x, c.x, 0.011);
    EXPECT_EQ(pushed, c.x != 5.2f);
    // The event tells of a push only; a step that meets nothing raises none, though the centre has
    // moved.
    EXPECT_EQ(moves, pushed ? 1 : 0);
  }
}

TEST(EntityCollisions, OnlyTheFirstOfAPairGivesWay) {
  ShapesWorld field;
  TileEntity& first = field.AddTroop("pawn", {5.25f, 5.5f});
  TileEntity& second = field.AddTroop("pawn", {5.5f, 5.5f});
  field.Tick();
  EXPECT_EQ(first.CenterPosition(), (Vector3{5.06f, 5.5f, 0}));  // by a quarter of 0.75
  EXPECT_EQ(second.CenterPosition(), (Vector3{5.5f, 5.5f, 0}));

  // Without a collider the second no longer pushes, although the two still overlap.
  second.Position().ReleaseCollider();
  field.Tick();
  EXPECT_EQ(first.CenterPosition().x, 5.06f);
}

// Two units on one spot give no direction to push in, so it is drawn at random. The draws come
// from the world's own generator, which keeps the result repeatable.
TEST(EntityCollisions, ChanceSeparatesTwoOnOneSpot) {
  const CapturedLog log;
  ShapesWorld field;
  field.host.headless = false;
  TileEntity& first = field.AddTroop("pawn", {5, 5});
  field.AddTroop("pawn", {5, 5});
  const uint32_t draws = field.World().RandomDrawCount();
  field.Tick();
  EXPECT_EQ(field.World().RandomDrawCount(), draws + 2);  // from each side
  EXPECT_EQ(first.CenterPosition().x, 5.02f);
  EXPECT_NE(log.Lines().back().find("Troops in same place!"), std::string::npos);
}

// The first pawn has one neighbour in x and one in y and is pushed by 0.19 from both, with or
// without the events. Unskipped there are four events a tick. Skipping leaves one, and holds only
// for the pass in which it was asked for, hence two after two ticks.
TEST(EntityCollisions, SkippingTheEventsOfAPassLeavesItsPushes) {
  for (const bool skip : {false, true}) {
    ShapesWorld field;
    EntityPosition& first = field.AddTroop("pawn", {5.25f, 5.25f}).Position();
    field.AddTroop("pawn", {5.5f, 5.25f});
    field.AddTroop("pawn", {5.25f, 5.5f});
    int events = 0;
    const Subscription onCollide = first.botsCollide.Subscribe([&] {
      ++events;
      if (skip) first.SkipFurtherCollisionEvents();
    });
    field.Tick();
    EXPECT_EQ(first.Center(), (Vector3{5.06f, 5.06f, 0}));
    field.Tick();
    EXPECT_EQ(events, skip ? 2 : 8);
  }
}

// The fence's centre is (5.5, 5.5), so one listener is 5 away and the other 5.1: the limit lies
// between, and exactly 5 is still told. A distance left at 0 means nothing was heard.
TEST(EntityNavObstacle, TellsThoseNearByWhenItFalls) {
  struct Listener : EntityNavigation {
    void NearbyObstacleDestroyed(TileEntity&, float distance) override { heardFrom = distance; }
    float heardFrom = 0;
  };
  ShapesWorld field;
  TileEntity& fence = field.AddBuilding("fence", {5, 5});
  const Listener& near = field.AddTroop("pawn", {10.5f, 5.5f}).Add<Listener>();
  const Listener& far = field.AddTroop("pawn", {5.5f, 10.6f}).Add<Listener>();
  fence.Remove();
  field.Tick();
  EXPECT_EQ(near.heardFrom, 5);
  EXPECT_EQ(far.heardFrom, 0);
}

}  // namespace
}  // namespace vorn
