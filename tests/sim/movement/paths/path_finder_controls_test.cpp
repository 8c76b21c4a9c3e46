/*
 * Pins down the costs and stopping rules that different kinds of movers feed to the path search.
 * Costs are asked for directly, one step or tile at a time, on a field with walls, buildings and
 * obstacles at known places. The later tests run whole searches or offer a single tile, to show
 * how range, pass and role decide where a path ends. Accepting a tile on the way can also give the
 * troop a target, so these calls change more than the path.
 */
#include <gtest/gtest.h>

#include <limits>

#include "sim/movement/entity_navigation.h"
#include "sim/movement/paths/home_path_finder_controls.h"
#include "sim/movement/paths/troop_path_finder_controls.h"
#include "sim/movement/paths/vehicle_path_finder_controls.h"
#include "sim/world/space/line_of_sight_tracker.h"
#include "sim/world/space/shapes.h"

namespace vorn {
namespace {

// Both reach 4.5 tiles. The looter would rather have resources, and must see what it shoots at.
constexpr std::string_view kShooters = R"(
  abilities { id: "lob" range { max: 4.5 } outerMaxRange: 4.5 }
  abilities {
    id: "aim" range { max: 4.5 } outerMaxRange: 4.5 requiresLineOfSight: true preferences: "resource"
  }
  entityCombatAbilitiesTemplates { id: "lob" abilities_id: "lob" }
  entityCombatAbilitiesTemplates { id: "aim" abilities_id: "aim" }
  troopUpgradePaths { id: "lobber" troopIdentity_id: "pawn" speed: 1 combatAbilities_id: "lob" }
  troopUpgradePaths { id: "looter" troopIdentity_id: "pawn" speed: 1 combatAbilities_id: "aim" }
  troops { id: "lobber" troopUpgradePath_id: "lobber" base_entity { hp: 100 } }
  troops { id: "looter" troopUpgradePath_id: "looter" base_entity { hp: 100 } }
)";

// The last two tiles are the corners a diagonal step squeezes between: (2, 3) to (3, 2) has (2, 2)
// and (3, 3). For a straight step they are just its two ends.
PathStep Step(ShapesWorld& field, TilePosition from, TilePosition to) {
  return {field.Tile(to.x, to.y), from.x != to.x && from.y != to.y, field.Tile(from.x, to.y),
          field.Tile(to.x, from.y)};
}

TEST(PathFinderControls, PassingCostsByKind) {
  ShapesWorld field;
  TileEntity& mover = field.AddTroop("pawn", {18, 18});
  field.AddBuilding("fence", {2, 2});
  field.AddBuilding("box-1", {3, 3});
  field.AddBuilding("box-3", {6, 6});
  field.AddBuilding("rock", {12, 2});
  // Stays on its tile but can't be targeted, unlike the removed box in the next line, which costs
  // a troop nothing to pass.
  field.AddBuilding("fence", {2, 12}).Status().ReleaseTargetable();
  field.AddBuilding("box-1", {2, 15}).Remove();
  field.AddBuilding("gate-1", {12, 12});
  const TroopPathFinderControls troop(mover, 1, {});
  const TroopPathFinderControls breaker(mover, 1, {.reducedWallCost = true});
  const CanvasTroopPathFinderControls stroller(mover);
  const CarPathFinderControls car(mover);
  const WarriorPathFinderControls warrior(mover);
  const EntrancePathFinderControls inBattle(mover, false);
  const EntrancePathFinderControls atHome(mover, true);

  // A troop pays 2, and 0.005 for each point of health, but at most 6.
  const struct {
    const char* name;
    TilePosition from, to;
    // On a diagonal the troop, breaker and stroller pay for the cheaper corner and the others for
    // the dearer one. Between the fence and the box, the troop pays min(4.5, 2.5) = 2.5 and the
    // breaker min(2.25, 2.5) = 2.25, since its discount halves walls but not buildings. The car
    // pays max(10000, 100).
    float troop, breaker, stroller, car, warrior, inBattle, atHome;
  } cases[] = {
      {"open ground", {0, 0}, {1, 0}, 0, 0, 0, 1, 1, 0, 0},
      {"diagonally", {0, 0}, {1, 1}, 0, 0, 0, 15, 1.5, 0, 0},
      {"a wall", {1, 2}, {2, 2}, 4.5, 2.25, 220, 10000, 1, 10000, 10000},
      {"a building", {4, 3}, {3, 3}, 2.5, 2.5, 20, 100, 1000, 100, 100},
      {"between them", {2, 3}, {3, 2}, 2.5, 2.25, 20, 10000, 1000, 10000, 10000},
      {"past a corner", {4, 3}, {3, 4}, 0, 0, 0, 100, 1000, 100, 100},
      {"a rim", {5, 6}, {6, 6}, 0, 0, 2, 1, 1, 0, 0},
      {"by an obstacle", {10, 2}, {11, 2}, 0, 0, 20, 1, 1, 0, 100},
      {"no target", {1, 12}, {2, 12}, 9, 4.5, 220, 10000, 1, 10000, 10000},
      {"just destroyed", {1, 15}, {2, 15}, 0, 0, 2, 1, 1, 0, 0},
      {"a gate", {11, 12}, {12, 12}, 6, 3, 0, 10000, 1, 10000, 10000},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const PathStep step = Step(field, c.from, c.to);
    EXPECT_FLOAT_EQ(troop.GetPassingCost(step), c.troop);
    EXPECT_FLOAT_EQ(breaker.GetPassingCost(step), c.breaker);
    EXPECT_FLOAT_EQ(stroller.GetPassingCost(step), c.stroller);
    EXPECT_FLOAT_EQ(car.GetPassingCost(step), c.car);
    EXPECT_FLOAT_EQ(warrior.GetPassingCost(step), c.warrior);
    EXPECT_FLOAT_EQ(inBattle.GetPassingCost(step), c.inBattle);
    EXPECT_FLOAT_EQ(atHome.GetPassingCost(step), c.atHome);
  }

  // Both values fit a tenth for each tile from the nearest edge: 20 - 16 = 4 gives 0.4, and three
  // tiles outside gives -0.3.
  EXPECT_FLOAT_EQ(inBattle.GetTileCost(field.Tile(10, 16)), 0.4f);
  EXPECT_FLOAT_EQ(inBattle.GetTileCost(field.Tile(-3, 10)), -0.3f);
  EXPECT_EQ(CritterPathFinderControls().GetTileCost(field.Tile(3, 3)), 3);
}

TEST(PathFinderControls, ATroopsTileCost) {
  ShapesWorld field;
  field.SetFeature(ClientFeatureType::WiderBerthForBusyEntities, false);
  TileEntity& mover = field.AddTroop("pawn", {3.5f, 2.5f});
  // The mover is busy on the very tile that is priced, and must not count itself.
  mover.Status().AddBusyLocker(mover.Position());
  const TroopPathFinderControls troop(mover, 7, {});
  const TileContainer& tile = field.Tile(3, 2);

  // The randomness is 0.33. A negative product, also one that wrapped, leaves a negative remainder.
  const float jitter = 0.000033f * (7 * 19) - 0.165f;
  // 133 * 0.000033 - 0.165 is about -0.161; the subtraction centres the spread of 0.33 on zero.
  EXPECT_FLOAT_EQ(troop.GetTileCost(tile), jitter);
  // The largest int times 2 wraps to -2 in 32 bits, hence the factor -2.
  EXPECT_FLOAT_EQ(TroopPathFinderControls(mover, std::numeric_limits<int32_t>::max(), {})
                      .GetTileCost(field.Tile(2, 0)),
                  0.000033f * -2 - 0.165f);

  // One other busy troop changes nothing. From the second on, the cost is 0.25 for each, in place
  // of the jitter, and it stops at 1: the fifth adds nothing.
  for (const float cost : {jitter, 0.5f, 0.75f, 1.0f, 1.0f}) {
    TileEntity& other = field.AddTroop("pawn", {3.5f, 2.5f});
    other.Status().AddBusyLocker(other.Position());
    EXPECT_FLOAT_EQ(troop.GetTileCost(tile), cost);
  }

  // A robot's step adds 0.5 to the 1 from above. It is counted by tile, so (3.2, 2.9) and (3.5,
  // 2.5) are the same place.
  field.Tiles().AddRobotPathStep({3.2f, 2.9f, 0});
  EXPECT_EQ(troop.GetTileCost(tile), 1.5f);
  // Removed twice but added once: the count must not fall below zero, or the cost would drop under
  // 1.
  for (int i = 0; i < 2; ++i) field.Tiles().RemoveRobotPathStep({3.5f, 2.5f, 0});
  EXPECT_EQ(troop.GetTileCost(tile), 1);
}

TEST(PathFinderControls, WhereATroopsPathEnds) {
  ShapesWorld field(kShooters);
  TroopPathFinderControls controls(field.AddTroop("lobber", {1.5f, 5.5f}), 1, {});
  // Reuses one controls object, so the parameters have to be set anew before each search.
  const auto end = [&](TroopPathParams params) {
    controls.SetParams(params);
    return field.Tiles().FindPath({1.5f, 5.5f}, {15.5f, 5.5f}, controls).back();
  };
  // 11.5 is 4 tiles from the goal and within the range of 4.5, while 10.5 would be 5 away.
  EXPECT_EQ(end({}), (Vector2{11.5f, 5.5f}));
  // The first pass ignores the range and ends next to the goal; a defender goes right up to it.
  EXPECT_EQ(end({.firstPass = true}), (Vector2{14.5f, 5.5f}));
  EXPECT_EQ(end({.defender = true}), (Vector2{15.5f, 5.5f}));

  // Off the grid it goes as far as the margin does.
  CritterPathFinderControls critter;
  // The grid has 20 tiles and a margin of 8, so the outermost tile centres are -7.5 and 27.5. 1e30
  // doesn't fit an int, so it has to be limited before it becomes a tile number.
  EXPECT_EQ(field.Tiles().FindPath({1, 1}, {-50, 1e30f}, critter).back(), (Vector2{-7.5f, 27.5f}));
}

TEST(PathFinderControls, ATroopWithPreferencesStopsForOtherThreats) {
  ShapesWorld field(kShooters);
  TileEntity& post = field.AddBuilding("post", {10, 10});
  // The looter's ability needs line of sight, which has to be worked out for the new post before
  // the cases run.
  field.World().LineOfSightTracker()->QueueUpdateAllEntities();
  field.Tick();
  const struct {
    const char* troop;
    TroopPathParams params;
    TilePosition tile, goal;
    // The 41 is twice 4.5 * 4.5 + 0.5 * 0.5 = 20.5. A goal 6 tiles away gives 36 and the troop
    // stops; 7 tiles give 49 and it walks on. In the first pass it stops on the post's own tile,
    // but not from a distance.
    bool stops;
  } cases[] = {
      {"looter", {.firstPass = true}, {10, 10}, {19, 19}, true},
      {"lobber", {.firstPass = true}, {10, 10}, {19, 19}, false},
      {"looter", {.defender = true}, {10, 10}, {19, 19}, false},
      // The post is 4.5 and 0.5 away: it stops if the goal is no more than the root of 41 away.
      {"looter", {}, {6, 10}, {6, 16}, true},
      {"looter", {}, {6, 10}, {6, 17}, false},
      {"looter", {.firstPass = true}, {6, 10}, {6, 16}, false},
      {"looter", {}, {5, 10}, {5, 11}, false},  // out of range
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << "case " << &c - cases);
    // A new troop for each case, so that no target is left over from the one before.
    TileEntity& troop = field.AddTroop(c.troop, {1, 1});
    TroopPathFinderControls controls(troop, 1, c.params);
    EXPECT_EQ(controls.AcceptEnRouteTile(field.Tile(c.tile.x, c.tile.y), c.goal), c.stops);
    // Stopping and taking the post as target go together; a refused tile must leave the troop
    // without one.
    EXPECT_EQ(troop.TargetEntity(), c.stops ? &post : nullptr);
  }
}

}  // namespace
}  // namespace vorn
