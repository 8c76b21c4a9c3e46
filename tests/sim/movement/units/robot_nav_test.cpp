/*
 * Puts walking troops into small worlds and checks how they choose a target, plan a route and deal
 * with what stands in the way. Targets are compared by a distance that their kind can stretch or
 * shorten, and a route through a wall makes the wall the target first. Other tests cover when a
 * robot may change its mind: on a hit, when its reason is gone, or on new preferences. Guards,
 * falling and changing into a vehicle on the way come last.
 */
#include "sim/movement/units/robot_nav.h"

#include "sim/battle/setups/world_setup.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/journeys/entity_canvas_change_form.h"
#include "sim/movement/plain_units.h"
#include "sim/movement/units/robot_obstacles.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/line_of_sight_tracker.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_determinism.h"

namespace vorn {
namespace {

class RobotNavTest : public testing::Test {
 protected:
  // The cast is to a reference, so it throws if the troop's navigation is of another type.
  RobotNav& Robot(Vector2 at = {10.5f, 10.5f}, Side side = Side::Attacker) {
    return dynamic_cast<RobotNav&>(*field.AddTroop("walker", at, side).Navigation());
  }
  // Across the whole map, so that there is no way round.
  void BuildWall(float x) {
    for (float y = 0; y < static_cast<float>(field.World().Tiles().Height()); ++y) {
      field.AddBuilding("brick", {x, y});
    }
  }
  // Planned routes leave a cost on the tiles they cross. The sum over the whole map shows whether
  // marks were left behind, wherever they are.
  float CostOfRoutes() {
    float sum = 0;
    const TileMap& tiles = field.World().Tiles();
    tiles.ForEachTileContainerInArea(tiles.Grid(), [&](const TileContainer& tile) {
      sum += tile.GetRobotPathCost();
      return true;
    });
    return sum;
  }
  static bool IsHurt(const TileEntity& entity) { return entity.Status().HealthRatio() < 1; }

  // The bait counts as 3 tiles nearer than it is, and the shy one as twice as far. The tower's
  // cast of 99 keeps its own shots out of the tests.
  TestWorld field{PlainUnits() + PlainBuilding{.common = "targetDistDiff: -3"}.Named("bait") +
                  PlainBuilding{.common = "targetDistMod: 1"}.Named("shy") +
                  PlainBuilding{.ability = "range { max: 6 } castTime: 99"}.Named("tower") +
                  PlainTroop{.line = "speed: 0"}.Named("statue")};
};

TEST_F(RobotNavTest, WalksStraightOverOpenGroundAndStopsInRange) {
  TileEntity& post = field.AddBuilding("post", {20, 10});
  RobotNav& robot = Robot();
  robot.velocity = {0.2f, 0, 0};  // one that stands is in its own way, and takes no short cut
  field.Tick();
  EXPECT_EQ(robot.TargetEntity(), &post);
  // One waypoint means a straight line, with no detour over tiles.
  EXPECT_EQ(robot.Waypoints().size(), 1u);
  EXPECT_FALSE(robot.Travelling());  // that tick went on planning

  field.Tick();
  EXPECT_TRUE(robot.Travelling());
  EXPECT_NEAR(Magnitude(robot.velocity), 0.2f, 1e-6f);
  // About 9 tiles at 0.2 a tick take some 45 ticks, which leaves ten to spare for the strike.
  ASSERT_TRUE(field.TickUntil([&] { return IsHurt(post); }, 55));
  EXPECT_NEAR(robot.Position().GetDistanceFromOuterToOuter(post), 0.4f, 0.1f);
  EXPECT_FALSE(robot.Travelling());
}

TEST_F(RobotNavTest, TheKindOfATargetStretchesItsDistance) {
  RobotNav& robot = Robot();
  field.AddBuilding("shy", {13, 10});                     // 3 count as 6
  TileEntity& post = field.AddBuilding("post", {5, 10});  // 5
  EXPECT_EQ(robot.FindTarget(nullptr).entity, &post);
  // Being the furthest away, it can win only by the 3 tiles taken off.
  TileEntity& bait = field.AddBuilding("bait", {10, 17});  // 7 count as 4
  EXPECT_EQ(robot.FindTarget(nullptr).entity, &bait);
  // The limit is on the true distance.
  EXPECT_EQ(robot.FindTargetForAbility(robot.Abilities().PrimaryAbility(), {.overrideRangeSq = 25}),
            &post);
}

TEST_F(RobotNavTest, GoesRoundAShortWall) {
  TileEntity& post = field.AddBuilding("post", {20, 10});
  // A single brick on the straight line, which is cheaper to pass than to break.
  TileEntity& brick = field.AddBuilding("brick", {15, 10});
  Robot();
  EXPECT_TRUE(field.TickUntil([&] { return IsHurt(post); }, 80));
  EXPECT_FALSE(IsHurt(brick));
}

TEST_F(RobotNavTest, BreaksThroughALongWall) {
  TileEntity& post = field.AddBuilding("post", {20, 10});
  BuildWall(15);
  RobotNav& robot = Robot();
  field.Tick();
  // The post is what it wants, but the first target has to be the wall in between.
  const TileEntity& wall = *robot.TargetEntity();
  ASSERT_TRUE(wall.IsWall());
  EXPECT_TRUE(field.TickUntil([&] { return IsHurt(post); }, 150));
  EXPECT_TRUE(wall.IsRemoved());
}

TEST_F(RobotNavTest, LeavesAWallWhenItsReasonIsGone) {
  // The wall was attacked to get at the post. Its reason is gone if the post falls, and also if
  // the brick beside it does, as there is then a way through.
  for (const bool gapOpens : {false, true}) {
    // A world for each case, since the first leaves damage behind.
    TestWorld base(PlainUnits());
    TileEntity& post = base.AddBuilding("post", {20, 10});
    for (float y = 0; y < 30; ++y) base.AddBuilding("brick", {15, y});
    const TileEntity& robot = base.AddTroop("walker", {6.5f, 10.5f});
    base.Tick();
    const TileEntity& wall = *robot.TargetEntity();
    // It must have begun on the wall, or leaving it would prove nothing.
    ASSERT_TRUE(base.TickUntil([&] { return IsHurt(wall); }, 60));

    const Vector3 beside = wall.CenterPosition() + Vector3{0, 1, 0};
    TileEntity& doomed = gapOpens ? *base.World().Tiles().Get(beside)->GetWallSegment() : post;
    doomed.Status().SetHealth(0);
    base.Tick(70);
    // The wall keeps what it had left, though the robot had 70 more ticks to strike it.
    EXPECT_EQ(wall.Status().Health(), 90) << gapOpens;
    // This tells something only when the gap opens: the robot went through and reached the post.
    // In the other case the post's health was set to 0 above.
    EXPECT_TRUE(IsHurt(post));
  }
}

TEST_F(RobotNavTest, ItsRouteCostsOthersOnlyWhileItHasOne) {
  field.AddBuilding("post", {20, 10});
  BuildWall(15);
  RobotNav& robot = Robot();
  field.Tick();
  const float perWaypoint = field.World().Tunables().GamePlay_PathCostPerRobotPath;
  // Guards against a route so short that the sum below would say little.
  ASSERT_GT(robot.Waypoints().size(), 3u);
  EXPECT_FLOAT_EQ(CostOfRoutes(), perWaypoint * static_cast<float>(robot.Waypoints().size()));
  // Giving up the route must take back exactly what it added, or others would avoid tiles that
  // nobody uses.
  robot.ResetNavigation();
  EXPECT_EQ(CostOfRoutes(), 0);

  // Its seed was drawn by the first search, and a preview marks nothing.
  const uint32_t draws = field.World().RandomDrawCount();
  field.World().Determinism().PauseAndSaveDeterminism();
  // The preview plans at once, without a tick, and comes to the same kind of target as the real
  // search.
  EXPECT_TRUE(robot.PredictTargetForUi()->IsWall());
  EXPECT_EQ(field.World().RandomDrawCount(), draws);
  EXPECT_EQ(CostOfRoutes(), 0);
}

TEST(RobotObstacles, WhatStandsRightAheadSlowsStopsOrIsAttacked) {
  enum Ahead { EnemyWall, OwnWall, TroopAtTargetWall };
  // An enemy wall becomes the target. One of its own side only slows it. Behind another troop, the
  // robot keeps the wall it already had, and the feature decides whether it goes on pushing or
  // counts as barred.
  const struct {
    Ahead ahead;
    bool reevaluateOnBots;
    WayAhead way;
    bool targetsWall;
  } cases[] = {{EnemyWall, false, WayAhead::Crowded, true},
               {OwnWall, false, WayAhead::Crowded, false},
               {TroopAtTargetWall, false, WayAhead::Crowded, true},
               {TroopAtTargetWall, true, WayAhead::Barred, true}};
  for (const auto& [ahead, reevaluateOnBots, way, targetsWall] : cases) {
    TestWorld field(PlainUnits());
    field.SetFeature(ClientFeatureType::BotsReevaluateIfStuckOnBots, reevaluateOnBots);
    // The wall's tile begins at x 11, just 0.2 ahead of the robot.
    TileEntity& wall =
        field.AddBuilding("brick", {11, 10}, ahead == OwnWall ? Side::Attacker : Side::Defender);
    EntityNavigation& robot = *field.AddTroop("walker", {10.8f, 10.5f}).Navigation();
    if (ahead == TroopAtTargetWall) {
      field.AddTroop("walker", {11.2f, 10.5f});
      // The robot already has this target, so the last two cases check that it is kept, not that
      // it is found.
      robot.SetTargetEntity(&wall);
    }
    // The check looks along the velocity, so a robot that stands still would have no direction to
    // test.
    robot.velocity = {1, 0, 0};
    // The route is empty, so that the result comes from what is right ahead and not from later
    // waypoints.
    EXPECT_EQ(CheckObstacleTowardsTravel(robot, {}), way) << ahead;
    EXPECT_EQ(robot.TargetEntity() == &wall, targetsWall) << ahead;
  }
}

TEST(RobotObstacles, ALongRangeTakesOnABuildingThatItsRouteCrosses) {
  TestWorld field(PlainUnits() + PlainTroop{.ability = "range { max: 4 }"}.Named("archer"));
  field.SetFeature(ClientFeatureType::BetterBlockedPathNavigationCheck, false);
  TileEntity& post = field.AddBuilding("post", {12, 10});
  EntityNavigation& robot = *field.AddTroop("archer", {10.5f, 10.5f}).Navigation();
  // The second point lies on the post's tile and the third beyond it. A route that ends at the
  // post is clear, and one that goes on past it is barred.
  const Vector3 route[] = {{11.5f, 10.5f, 0}, {12.5f, 10.5f, 0}, {13.5f, 10.5f, 0}};
  EXPECT_EQ(CheckObstacleTowardsTravel(robot, std::span(route).first(2)), WayAhead::Clear);
  EXPECT_EQ(CheckObstacleTowardsTravel(robot, route), WayAhead::Barred);
  EXPECT_EQ(robot.TargetEntity(), &post);
}

TEST_F(RobotNavTest, TurnsOnATowerThatHitsItButThinksOnlyEveryThreeSeconds) {
  // Enough health to last the whole test, so that the robot doesn't change its target because the
  // post fell.
  field.AddBuilding("post", {12, 10}).Status().AddMaxhealth(1000);
  TileEntity& farTower = field.AddBuilding("tower", {30, 10});
  TileEntity& nearTower = field.AddBuilding("tower", {10, 14});
  TileEntity& hackedTower = field.AddBuilding("tower", {10, 6}, Side::Attacker);
  RobotNav& robot = Robot();
  field.World().LineOfSightTracker()->QueueUpdateAllEntities();
  // Compares right after the hit, without a tick, so a change of target must come from the hit
  // itself.
  const auto hitBy = [&](TileEntity& tower) {
    AttackData(&tower, &robot.Entity(), 1, "", 0).ReceiveOnTarget();
    return robot.TargetEntity() == &tower;
  };
  field.Tick();
  EXPECT_FALSE(hitBy(farTower));
  // Together with the tick before, this makes 29, just short of the 30 ticks in three seconds. The
  // four that follow take it past them.
  field.Tick(28);
  EXPECT_FALSE(hitBy(nearTower));
  field.Tick(4);
  // This hit comes first on purpose: being refused, it must not use up the turn that the near
  // tower's hit needs.
  EXPECT_FALSE(hitBy(hackedTower)) << "one of its own side, which it can't attack";
  EXPECT_TRUE(hitBy(nearTower));
}

// He swung between two and reached neither.
TEST_F(RobotNavTest, AGiantStrikesTheTowerThatHitHimBeforeHeTurnsOnAnother) {
  // Both towers are equally far from the unit, so distance gives neither an advantage.
  TileEntity& left = field.AddBuilding("tower", {5, 10});
  TileEntity& right = field.AddBuilding("tower", {15, 10});
  const config::EntityTemplate* walker = field.data->GetTroopById("walker");
  const config::EntityTemplate* giant = field.data->GetCombinerLevelTemplateById("lum-zenith-2-1");
  // The walker is the counterexample: the same hits make it change its target.
  for (const auto* unit : {walker, giant}) {
    TileEntity& entity = field.Add(unit, {10.5f, 10.5f}, Side::Attacker);
    auto& robot = dynamic_cast<RobotNav&>(*entity.Navigation());
    robot.SetWalkSpeedMultiplier(0.3f);  // he needs longer than until he may change his mind
    field.World().LineOfSightTracker()->QueueUpdateAllEntities();
    // The hits alternate, starting from the right. An even count ends with the left tower, so both
    // calls stop at the same point of the pattern.
    const auto targetAfterHits = [&](int count) {
      for (int i = 0; i < count; ++i) {
        AttackData(i % 2 ? &left : &right, &entity, 1, "", 0).ReceiveOnTarget();
        field.Tick();
      }
      return robot.TargetEntity();
    };
    const TileEntity* first = targetAfterHits(4);
    // These 34 ticks last longer than the three seconds between two decisions. The walker has
    // turned to the other tower by then, and the giant has not.
    EXPECT_EQ(targetAfterHits(34) == first, unit == giant);
    // Otherwise the walker would still be there, and a target of its own, while the giant is
    // tested.
    entity.Remove();
  }
}

TEST_F(RobotNavTest, HeadsForTheNearSideOfWhatNoPathLeadsTo) {
  field.SetFeature(ClientFeatureType::StopBotsFromGettingStuckOnWalls, true);
  field.AddTroop("statue", {10.9f, 10.5f});
  RobotNav& guard = Robot({10.1f, 10.5f}, Side::Defender);  // on the same tile
  // Plans the route at once, before a tick can move either of them. It ends half a tile short of
  // the statue, on the guard's side.
  guard.PredictTargetForUi();
  EXPECT_TRUE(IsNear(guard.Waypoints().back(), {10.4f, 10.5f, 0}));
}

TEST_F(RobotNavTest, ADefenderWalksThroughItsWallsAndFollowsItsOpponent) {
  // It stands between the two, so the guard has to pass it to get at the intruder.
  BuildWall(15);
  TileEntity& intruder = field.AddTroop("statue", {10.5f, 10.5f});
  RobotNav& guard = Robot({20.5f, 10.5f}, Side::Defender);
  field.Tick(5);
  EXPECT_EQ(guard.TargetEntity(), &intruder);

  // The opponent jumps five tiles, and a single tick has to bring the end of the route after it.
  intruder.Position().SetCenterPosition({10.5f, 15.5f, 0});
  field.Tick();
  EXPECT_LT(Distance(guard.Waypoints().back(), intruder.CenterPosition()), 2);
  ASSERT_TRUE(field.TickUntil([&] { return IsHurt(intruder); }, 70));
  // While it strikes, it keeps the distance of its range.
  EXPECT_NEAR(guard.Position().GetDistanceFromOuterToOuter(intruder), 0.5f, 0.01f);
}

// A guard has to come closer than it stands high.
TEST(RobotNav, AGuardOnTheGroundGoesAfterAFlyer) {
  // The range of 2.2 is less than the kite's height of 2.5, so stopping at the usual distance
  // would leave it out of reach.
  TestWorld field(PlainUnits() +
                  PlainTroop{.ability = "range { max: 2.2 } castTime: 0.2 postCastTime: 0.3"
                                        " damage { min: 10 max: 10 }"}
                      .Named("archer") +
                  PlainTroop{.line = "speed: 0", .identity = "flightHeight: 2.5"}.Named("kite"));
  const TileEntity& kite = field.AddTroop("kite", {10.5f, 10.5f});
  const TileEntity& guard = field.AddTroop("archer", {20.5f, 10.5f}, Side::Defender);
  EXPECT_TRUE(field.TickUntil([&] { return kite.Status().HealthRatio() < 0.9f; }, 150));
  // It strikes from below and doesn't rise to the kite.
  EXPECT_EQ(guard.CenterPosition().z, 0);
}

TEST(RobotNav, AGuardNeitherLeapsNorRunsOffTheGroundBeforeACharge) {
  for (const char* guardId : {"vor-cinder-3", "vor-marauder-3", "vor-broodwright-3"}) {
    SCOPED_TRACE(guardId);
    TestWorld field;
    TileEntity& attacker = field.AddTroop("lum-vanguard-prime-4", {41.5f, 20.5f});
    const TileEntity& guard = field.AddTroop(guardId, {43.5f, 21.5f}, Side::Defender);
    float longestStep = 0;
    // Ends early once either is gone, as nothing is left to watch then.
    for (int tick = 0; tick < 300 && !guard.IsRemoved() && !attacker.IsRemoved(); ++tick) {
      // The charge is aimed at where the guard was placed, after two seconds in which they could
      // meet.
      if (tick == 20) attacker.Technique()->StartTechnique(43.5f, 21.5f);
      const Vector3 before = guard.CenterPosition();
      field.Tick();
      longestStep = std::max(longestStep, Distance(before, guard.CenterPosition()));
      // The guard starts at 43.5, so getting to 50 would mean that it runs away from the attacker.
      ASSERT_LT(guard.CenterPosition().x, 50);
    }
    // Walking takes a fraction of a tile in a tick, so a whole tile at once would be a leap.
    EXPECT_LT(longestStep, 1);
    // If they never fought, the limits above would hold without proving anything.
    EXPECT_TRUE(guard.IsRemoved() || attacker.IsRemoved()) << "they never met";
  }
}

TEST_F(RobotNavTest, ReachesAnOpponentWhoStandsOffTheGround) {
  // The opponent stands 4.5 tiles beyond the edge of the map, and the guard starts 3 tiles inside
  // it.
  const float edge = static_cast<float>(field.World().Setup().width);
  TileEntity& intruder = field.AddTroop("statue", {edge + 4.5f, 10.5f});
  Robot({edge - 3, 10.5f}, Side::Defender);
  EXPECT_TRUE(field.TickUntil([&] { return IsHurt(intruder); }, 100));
}

TEST_F(RobotNavTest, ANewPreferenceEndsWhatItIsDoing) {
  TileEntity& post = field.AddBuilding("post", {11, 10});
  TileEntity& tower = field.AddBuilding("bolt-tower-1", {30, 30});
  RobotNav& robot = Robot();
  // The post is right beside it, so it is in the middle of a strike when the preference changes.
  ASSERT_TRUE(field.TickUntil([&] { return robot.Abilities().Casting(); }, 5));
  // Handed over by pointer, so the list has to live on through the ticks below.
  const std::vector<std::string> defences{"defence"};
  robot.SetOverridePreferences(&defences);
  field.Tick(5);
  EXPECT_EQ(robot.TargetEntity(), &tower);
  // The strike was broken off before it landed.
  EXPECT_FALSE(IsHurt(post));
}

TEST_F(RobotNavTest, FallsToTheGroundEvenWhenTheBattleIsOver) {
  field.AddBuilding("post", {20, 10});
  RobotNav& robot = Robot();
  robot.CelebrateEndOfBattle();
  robot.Position().SetCenterPosition({10.5f, 10.5f, 2});
  field.Tick();
  // The first tick takes it down by 1.5, and the later ones stop at the ground instead of going
  // below.
  EXPECT_EQ(robot.CenterPosition(), (Vector3{10.5f, 10.5f, 0.5f}));
  field.Tick(5);
  EXPECT_EQ(robot.CenterPosition(), (Vector3{10.5f, 10.5f, 0}));
  // The post is still there, but a robot that celebrates looks for nobody.
  EXPECT_EQ(robot.TargetEntity(), nullptr);
}

TEST(RobotNav, DrivesToAFarTargetIfItsClassDoesSoAndWalksWithoutAVehicle) {
  // The post is about 5 or 20 tiles away, on either side of the limit of 10 set below. The last
  // case is far enough but names no vehicle.
  const struct {
    float targetX;
    const char* vehicle;
    bool drives;
  } kCases[] = {
      {15, R"(form: TransformedFormType_Alt1 canvasVehicleBehaviour_id: "road-cruise")", false},
      {30, R"(form: TransformedFormType_Alt1 canvasVehicleBehaviour_id: "road-cruise")", true},
      {30, "", false}};
  for (const auto& test : kCases) {
    TestWorld field(
        PlainUnits() +
        R"(troopClasses { id: "roving" extensions { key: "transformOnRoute" value: "1" } })" +
        PlainTroop{.line = R"(speed: 2 techniques_id: "dawn-charge")",
                   .identity = fmt::format(
                       R"(troopClass_id: "roving" canvasVehicleBehaviours {{ {} }})", test.vehicle)}
            .Named("rover"));
    field.features.Battle_TransformIfTargetFurtherThan = 10;
    field.AddBuilding("post", {test.targetX, 10});
    const TileEntity& rover = field.AddTroop("rover", {10.5f, 10.5f});
    field.Tick();
    EXPECT_EQ(rover.FindComponent<EntityCanvasChangeForm>()->IsInProgress(), test.drives);
    field.Tick(30);
    // Whether it drives or not, it must get on: a robot that waits for a vehicle it doesn't have
    // would still be at 10.5.
    EXPECT_GT(rover.CenterPosition().x, 12);
  }
}

TEST(RobotNav, SetsOutOnNoJourneyInTheMidstOfItsTechnique) {
  TestWorld field(PlainUnits());
  field.features.Battle_TransformIfTargetFurtherThan = 10;
  TileEntity& near = field.AddBuilding("post", {15, 10});
  // Over 27 tiles away and past the limit of 10, so as the next target it would be worth a
  // journey.
  field.AddBuilding("post", {38, 10});
  TileEntity& prism = field.AddTroop("lum-prism-1", {10.5f, 10.5f});
  prism.Technique()->StartTechnique(15, 10);
  field.Tick(2);
  // With the near post gone, the far one is the target left to choose.
  near.Status().SetHealth(0);
  // Raised by hand and with no tick after it, so the checks see what its listeners do at once.
  prism.Position().botsCollide.Raise();
  // Had the technique ended already, the last check would say nothing about it.
  EXPECT_TRUE(prism.Technique()->TechniqueIsInProgress());
  EXPECT_FALSE(prism.FindComponent<EntityCanvasChangeForm>()->IsInProgress());
}

}  // namespace
}  // namespace vorn
