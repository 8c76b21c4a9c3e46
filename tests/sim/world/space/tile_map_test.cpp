/*
 * Checks the grid itself: its limits, what occupies a tile, the searches over it and the amount of
 * searching allowed in a tick. The searches are compared as ordered lists, so the order of visits
 * is part of what callers may rely on. Visitors steer a search by their return value: true goes
 * on, false ends it.
 */
#include "sim/world/space/tile_map.h"

#include <gtest/gtest.h>

#include <cmath>
#include <stdexcept>
#include <vector>

#include "foundation/logging/captured_log.h"
#include "sim/movement/paths/home_path_finder_controls.h"
#include "sim/world/space/shapes.h"

namespace vorn {
namespace {

using EntityList = std::vector<TileEntity*>;

EntityList InRange(TileMap& map, Vector3 center, SearchRange range) {
  EntityList found;
  map.ForEachEntityInRange(center, range, [&](TileEntity& entity, float) {
    found.push_back(&entity);
    return true;
  });
  return found;
}

TEST(TileMap, HasAMarginAndCutCorners) {
  ShapesWorld field;
  WorldSetup& setup = field.Setup();
  // The setup has to be finished before Tiles() is called, because that builds the world from it.
  setup.cutBottomLeft = 3;
  setup.cutTopRight = 1;
  setup.walkBottomLeft = setup.walkLeft = false;
  setup.walkRight = true;
  setup.walkBottom = false;
  const TileMap& map = field.Tiles();

  // Positions are rounded down, not towards zero, so -7.5 belongs to tile -8. The margin is 8
  // tiles on each side of the 20 by 20 ground, which makes -8 and 27 the outermost tiles. Beyond
  // them, even at 1e30, there is no tile, and GetBounded leaves out the margin as well.
  EXPECT_EQ(map.Get(-7.5f, 27.9f)->Position(), (TilePosition{-8, 27}));
  EXPECT_FALSE(map.Get(-9, 0) || map.Get(28, 0) || map.Get(0.0f, 1e30f) || map.GetBounded(-1, 5));
  // With a cut of 3 at the bottom left, tile (1, 1) is outside because 1 + 1 is below 3, and (2,
  // 1) is just inside. A cut of 1 takes the corner tile alone.
  EXPECT_FALSE(map.InRange(1, 1) || map.InRange(19, 19));
  EXPECT_TRUE(map.InRange(2, 1) && map.InRange(18, 19) && map.InRange(19, 0));

  EXPECT_FALSE(map.IsTileWithinWalkableBoundsForCanvas(2, 1));  // on the cut's own diagonal
  EXPECT_TRUE(map.IsTileWithinWalkableBoundsForCanvas(2, 2));
  EXPECT_FALSE(map.IsTileWithinWalkableBoundsForCanvas(0, 9));
  EXPECT_FALSE(map.IsTileWithinWalkableBoundsForCanvas(9, 0));
  EXPECT_TRUE(map.IsTileWithinWalkableBoundsForCanvas(19, 9));
}

// The size is checked when the world is built, so the exception comes from World() and not from
// changing the setup.
TEST(TileMap, RefusesAGroundOfNoSensibleSize) {
  for (const int32_t width : {-20, 2'000'000'000}) {
    ShapesWorld field;
    field.Setup().width = width;
    EXPECT_THROW(field.World(), std::invalid_argument);
  }
}

TEST(TileMap, WhatBlocksATile) {
  const CapturedLog quiet;
  ShapesWorld field;
  TileEntity& large = field.AddBuilding("box-3", {2, 2});
  field.AddBuilding("box-2", {6, 2});
  field.AddBuilding("fence", {9, 2});
  field.AddBuilding("trap", {11, 2});
  field.AddBuilding("rock", {14, 2});
  // The 3 by 3 building can be driven over at its edge but not in its middle, while the 2 by 2 one
  // blocks the tile tested. Path points on the edge move 0.3 outwards, and only along the axis on
  // which the tile is at the edge: (4, 3) gives 4.8 but stays at 3.5. The rock also spoils (15, 3)
  // for a conga, although it is one tile wide.
  const struct {
    TilePosition tile;
    bool drive, conga;
    Vector2 pathPoint;
  } cases[] = {
      {{2, 2}, true, false, {2.2f, 2.2f}},   {{4, 3}, true, false, {4.8f, 3.5f}},
      {{3, 3}, false, false, {3.5f, 3.5f}},  {{5, 3}, true, true, {5.5f, 3.5f}},
      {{7, 3}, false, false, {7.5f, 3.5f}},  {{9, 2}, false, false, {9.5f, 2.5f}},
      {{11, 2}, true, false, {11.5f, 2.5f}}, {{14, 2}, true, false, {14.5f, 2.5f}},
      {{15, 3}, true, false, {15.5f, 3.5f}}, {{16, 2}, true, true, {16.5f, 2.5f}},
  };
  for (const auto& [tile, drive, conga, pathPoint] : cases) {
    SCOPED_TRACE(testing::Message() << tile.x << ", " << tile.y);
    EXPECT_EQ(field.Tiles().TileIsClearForDriving(tile.x, tile.y), drive);
    EXPECT_EQ(field.Tiles().TileIsClearForConga(tile.x, tile.y), conga);
    EXPECT_LT(Distance(field.Tile(tile.x, tile.y).PathPoint(), pathPoint), 1e-5);
  }

  int changes = 0;
  const Subscription onChange =
      field.Tile(3, 3).buildingChanged.Subscribe([&](TileContainer&) { ++changes; });
  // The first building keeps the tile when another is put on it. When it leaves, the tile becomes
  // empty and the second one does not take its place.
  field.AddBuilding("box-1", {3, 3});
  EXPECT_EQ(field.Tile(3, 3).GetBuilding(), &large);
  large.RemoveImmediately();
  EXPECT_EQ(field.Tile(3, 3).GetBuilding(), nullptr);
  EXPECT_EQ(changes, 2);
}

// Columns are walked from low x to high x, and within one tile the newest comes first, hence
// second before first. Height counts: the kite is 3 away on the ground and 2 up, about 3.6 in all,
// so a maximum of 3 misses it and 4 finds it.
TEST(TileMap, RangeSearchGoesByColumnsAndOffersEachOnce) {
  ShapesWorld field;
  TileEntity& east = field.AddTroop("pawn", {13, 10});
  TileEntity& first = field.AddTroop("pawn", {10, 10.25f});
  TileEntity& second = field.AddTroop("pawn", {10.25f, 10});
  TileEntity& west = field.AddTroop("pawn", {8, 10});
  TileEntity& above = field.AddTroop("kite", {10, 13});
  TileMap& map = field.Tiles();
  const Vector3 center{10, 10, 0};

  EXPECT_EQ(InRange(map, center, {.max = 3}), (EntityList{&west, &second, &first, &east}));
  EXPECT_EQ(InRange(map, center, {.min = 1, .max = 4}), (EntityList{&west, &above, &east}));
  EXPECT_EQ(InRange(map, center, {.usePhysicalRadius = true}), (EntityList{&second, &first}));
  // The pawn's radius of 0.5 and the extra 0.5 widen the maximum of 2 to 3, which just reaches the
  // pawn at x = 13. The kite at 3.6 stays outside.
  EXPECT_EQ(InRange(map, center, {1, 2, true, 0.5f}), (EntityList{&west, &east}));
  EXPECT_EQ(InRange(map, center, {.max = 1e30f}).size(), 7);  // with the owners, in the margin
  // Neither a huge range nor one that is not a number may upset the conversion to tiles; the
  // latter finds nothing.
  EXPECT_EQ(InRange(map, center, {.max = std::nanf("")}), EntityList{});
}

TEST(TileMap, RangeSearchOutlastsItsVisitorsSearchingAndClearingTiles) {
  ShapesWorld field;
  EntityList pawns;
  for (const float y : {10.0f, 10.1f, 10.2f, 10.3f})
    pawns.push_back(&field.AddTroop("pawn", {10, y}));
  EntityList met;
  // All four share one tile, and the newest is met first. Its visit takes the two in the middle
  // off the tile, so the outer search has to step over them to pawns[0]. The inner search finds 4
  // before that and 2 afterwards, and must not disturb the outer one.
  field.Tiles().ForEachEntityInRange({10, 10, 0}, {.max = 2}, [&](TileEntity& entity, float) {
    met.push_back(&entity);
    EXPECT_EQ(InRange(field.Tiles(), {10, 10, 0}, {.max = 2}).size(), met.size() == 1 ? 4 : 2);
    pawns[1]->Position().GiveUpTiles();
    pawns[2]->Position().GiveUpTiles();
    return true;
  });
  EXPECT_EQ(met, (EntityList{pawns[3], pawns[0]}));
}

TEST(TileMap, SpiralSearchGoesClockwiseFromTheTopLeft) {
  ShapesWorld field;
  EntityList expected;
  for (const Vector2 tile : {Vector2{5, 5}, {4, 6}, {6, 6}, {6, 4}, {4, 4}, {4, 5}, {3, 7}}) {
    expected.push_back(&field.AddBuilding("box-1", tile));
  }
  field.AddBuilding("box-1", {4, 7});
  EntityList met;
  // The search starts on tile (5, 5), goes round the ring about it and opens the next ring at (3,
  // 7). There the visitor returns false, so the building at (4, 7) is never met.
  field.Tiles().ForEachEntityInSpiralSearch({5.9f, 5.9f, 0}, [&](TileEntity& entity) {
    met.push_back(&entity);
    return &entity != expected.back();
  });
  EXPECT_EQ(met, expected);
}

// Both ends are visited, and a diagonal step is split in two. When both axes are equally due, x
// goes first, as from (0, 0) to (1, 0) and then (1, 1).
TEST(TileMap, ALineMovesAlongOneAxisAtATime) {
  const auto line = [](TilePosition from, TilePosition to) {
    std::vector<TilePosition> tiles;
    VisitAllOnLine(from, to, [&](TilePosition tile) { return tiles.push_back(tile), true; });
    return tiles;
  };
  using Line = std::vector<TilePosition>;
  EXPECT_EQ(line({3, 1}, {0, 0}), (Line{{3, 1}, {2, 1}, {1, 1}, {0, 1}, {0, 0}}));
  EXPECT_EQ(line({0, 0}, {2, 2}), (Line{{0, 0}, {1, 0}, {1, 1}, {2, 1}, {2, 2}}));
}

TEST(TileMap, BudgetsLastATick) {
  ShapesWorld field;
  TileMap& map = field.Tiles();
  CritterPathFinderControls critter;
  map.FindPath({1, 1}, {7.9f, 1}, critter);  // costs 6 of 10
  // A goal at or beyond the origin stands for none. It costs the least there is, 3.
  EXPECT_EQ(map.FindPath({5, 5}, {-2, 0}, critter).back(), (Vector2{6.5f, 6.5f}));
  EXPECT_TRUE(map.HasCycleToPathFind());
  // After 6 + 3 one unit of 10 is left, which is enough to begin another search. It costs at least
  // 3 and overruns the budget, so callers ask before a search and not for its price.
  map.FindPath({1, 1}, {1, 1}, critter);
  EXPECT_FALSE(map.HasCycleToPathFind());

  int searches = 0;
  // The loop ends only because each search reported takes one from the budget; asking alone takes
  // nothing.
  for (; map.HasCycleToSearchEntity(); ++searches) map.SearchedEntity();
  EXPECT_EQ(searches, 6);
  field.Tick();
  EXPECT_TRUE(map.HasCycleToPathFind() && map.HasCycleToSearchEntity());
}

}  // namespace
}  // namespace vorn
