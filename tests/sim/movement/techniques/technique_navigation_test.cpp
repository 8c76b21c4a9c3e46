/*
 * Lets one hero perform each kind of technique on a bare field, and then the units of the demo
 * perform theirs. A test writes the technique and its ability as config, places hero and targets,
 * and calls Start, which spends one tick and leaves the navigation ready for its first step. The
 * rest is told by ticks, positions and lost health. Ticks last a tenth of a second, so a speed of
 * 4 is 0.4 tiles per tick, and many expected numbers count on that.
 */
#include "sim/movement/techniques/technique_navigation.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "records/config/combat.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/entity_minion.h"
#include "sim/movement/techniques/technique_field.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

// Times of 0.15 lie half way between two ticks, where rounding of floats can't decide in which
// tick they run out.
const std::string kHundred = " castTime: 0.15 postCastTime: 0.15 damage { min: 100 max: 100 } ";

float GroundDistance(const TileEntity& entity, Vector2 point) {
  return Distance(ToVector2(entity.CenterPosition()), point);
}

// From one edge of the grid to the other, so that no way leads around.
std::vector<TileEntity*> AddWallAcross(TechniqueField& field, float x) {
  std::vector<TileEntity*> walls;
  // The 8 tiles of margin on both sides belong to the grid as well. A gap there would let a path
  // lead around the wall.
  for (int y = -8; y < field.Setup().height + 8; ++y) {
    walls.push_back(&field.AddFence({x, static_cast<float>(y)}));
  }
  return walls;
}

// ---- Warrior ----

TEST(WarriorTechnique, ChargesAtTheSpeedForItsDistance) {
  // Speeds between two entries are interpolated: a distance of 4 is half way from 2 to 6, which
  // gives a speed of 6 and a step of 0.6. Beyond the last entry its speed holds, so 8 gives 0.2.
  // At 1.2 the step would be 1.0, but only 1.2 - 0.5 = 0.7 is left to the edge of the post.
  const std::string table =
      "speedByDistance { key: 2 value: 10 } speedByDistance { key: 6 value: 2 }";
  const std::string percentages =
      "distancesArePercentages: true speedByDistance { key: 50 value: 1 } "
      "speedByDistance { key: 150 value: 7 }";
  const struct {
    std::string fields;
    float distance;
    float step;
  } cases[] = {
      {"", 8, 0.4f},          {table, 4, 0.6f},
      {table, 8, 0.2f},       {table, 6, 1.0f},  // an entry for the very distance is passed over
      {table, 1.2f, 0.7f},                       // as far as the target's body
      {percentages, 9, 0.4f},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.fields + " from " + std::to_string(c.distance));
    TechniqueField field("moveSpeed: 4" + Kind("Warrior", c.fields), kHundred);
    const TileEntity& hero = field.AddHero({10, 10});
    field.AddPost({10 + c.distance, 10});
    field.Start({20, 10});
    // The first step is made in this tick. The velocity read below is what it covers per tick, not
    // per second.
    field.Tick();
    EXPECT_NEAR(hero.Navigation()->velocity.x, c.step, 1e-4);
  }
}

// The final strike counts as one of the hits. With 9, both huts are rammed for 100 * 0.5 and the
// hero strikes at the edge of its target, 25 - 1. With 2, it rams the first, has none to spare for
// the second and strikes from its edge, 20 - 1 = 19. The target loses its 100 in each case, even
// from that far.
TEST(WarriorTechnique, RamsWhatIsInItsWayUntilItHasUsedUpItsHits) {
  const struct {
    int numHits;
    float first, second;  // health lost
    float strikesAtX;
  } cases[] = {{9, 50, 50, 24}, {2, 50, 0, 19}, {1, 0, 0, 14}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.numHits);
    TechniqueField field(
        "moveSpeed: 5" +
            Kind("Warrior", "pierceBuildingMultiplier: 0.5 numHits: " + std::to_string(c.numHits)),
        kHundred);
    const TileEntity& hero = field.AddHero({10, 10});
    const TileEntity& first = field.AddHut({15, 10});
    const TileEntity& second = field.AddHut({20, 10});
    const TileEntity& target = field.AddHut({25, 10});
    field.Start({25, 10});
    ASSERT_TRUE(field.TickUntil([&] { return HealthLost(target) > 0; }, 100));
    EXPECT_EQ(hero.CenterPosition().x, c.strikesAtX);
    ASSERT_TRUE(field.TickToItsEnd());
    EXPECT_EQ(HealthLost(first), c.first);
    EXPECT_EQ(HealthLost(second), c.second);
    EXPECT_EQ(HealthLost(target), 100);
  }
}

// Steps of 0.4 from 10.1 put the hero on the wall's tile in three ticks, and each takes 100 * 0.1,
// together 30. A defending hero passes its own side's wall without harming it.
TEST(WarriorTechnique, RamsAWallInEveryTickOnItsTileUnlessItDefends) {
  for (const Side side : {Side::Attacker, Side::Defender}) {
    TechniqueField field("moveSpeed: 4" + Kind("Warrior", "pierceWallMultiplier: 0.1"), kHundred);
    field.AddHero({10.1f, 10.5f}, side);
    const TileEntity& wall = field.AddFence({12, 10});  // at 12.1, 12.5 and 12.9
    const TileEntity& target =
        field.AddPost({18, 10.5f}, side == Side::Attacker ? Side::Defender : Side::Attacker);
    field.Start({18, 10.5f});
    ASSERT_TRUE(field.TickToItsEnd());
    EXPECT_EQ(HealthLost(wall), side == Side::Attacker ? 30 : 0);
    EXPECT_EQ(HealthLost(target), 100);
  }
}

TEST(WarriorTechnique, ComesBackToTheGroundWhenItsTargetFallsFirst) {
  TechniqueField field("moveSpeed: 4" + Kind("Warrior", "finalWait: 0.45"), kHundred);
  const TileEntity& hero = field.AddHero({10, 10});
  TileEntity& target = field.AddHut({20, 10});
  field.Start({20, 10});
  field.Tick(2);
  EXPECT_TRUE(hero.Position().Flying());

  // Two steps have brought the hero to 10.8, where it stays. After the tick in which it notices,
  // the 0.45 seconds keep the technique going for 5 ticks, and the next one ends it and puts the
  // hero down.
  target.Status().SetHealth(0);
  field.Tick(1 + 5);  // it notices, then waits
  EXPECT_TRUE(field.Technique().TechniqueIsInProgress());
  EXPECT_EQ(hero.CenterPosition().x, 10.8f);
  field.Tick();
  EXPECT_FALSE(field.Technique().TechniqueIsInProgress());
  EXPECT_FALSE(hero.Position().Flying());
}

// ---- Gunner ----

TEST(GunnerTechnique, DrivesIntoRangeAndFiresItsShots) {
  // With the radii of hero and hut, 0.5 and 1, a range of 2 to 6 becomes 3.5 to 7.5. The hero
  // stops at the first step inside it, so it is at most 0.4 past the limit. From 15 it is in range
  // at once and doesn't move.
  const struct {
    bool unifiedRange;
    float fromX;
    float nearest, farthest;  // where it fires, from centre to centre
  } cases[] = {
      {true, 5, 7, 7.5f},   // the radii count
      {false, 5, 5.5f, 6},  // they don't
      {true, 18, 3.5f, 4},  // too close: it backs off
      {true, 15, 5, 5},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.unifiedRange << " from " << c.fromX);
    TechniqueField field("moveSpeed: 4" + Kind("Gunner", "numHits: 2.5"),
                         "range { min: 2 max: 6 }" + kHundred);
    field.SetFeature(ClientFeatureType::UnifiedRangeCheck, c.unifiedRange);
    const TileEntity& hero = field.AddHero({c.fromX, 10});
    const TileEntity& target = field.AddHut({20, 10});
    field.Start({20, 10});
    ASSERT_TRUE(field.TickUntil([&] { return HealthLost(target) > 0; }, 100));
    EXPECT_GE(GroundDistance(hero, {20, 10}), c.nearest);
    EXPECT_LE(GroundDistance(hero, {20, 10}), c.farthest);
    ASSERT_TRUE(field.TickToItsEnd());
    // 2.5 hits come to three whole shots.
    EXPECT_EQ(HealthLost(target), 300);
  }
}

// Both delays last until the first tick at or after their end. The shot falls in the third tick
// for 0.25 seconds, and the technique ends in the fifth after it, as 0.35 seconds are not over
// before four have passed.
TEST(GunnerTechnique, WaitsBeforeAndAfterFiring) {
  TechniqueField field(Kind("Gunner", "numHits: 1 delayBeforeFiring: 0.25 delayAfterFiring: 0.35"),
                       "range { max: 6 } damage { min: 100 max: 100 }");
  field.AddHero({15, 10});
  const TileEntity& target = field.AddHut({20, 10});
  field.Start({20, 10});
  field.Tick(2);
  EXPECT_EQ(HealthLost(target), 0);
  field.Tick();
  EXPECT_EQ(HealthLost(target), 100);
  field.Tick(4);
  EXPECT_TRUE(field.Technique().TechniqueIsInProgress());
  field.Tick();
  EXPECT_FALSE(field.Technique().TechniqueIsInProgress());
}

// It can't move and stands 14.5 tiles from a target that it could reach at 2. Once its patience is
// over it fires all the same, so that the technique comes to an end.
TEST(GunnerTechnique, FiresFromAfarWhenItIsStuck) {
  TechniqueField field("moveSpeed: 0" + Kind("Gunner", "numHits: 1"),
                       "range { max: 2 }" + kHundred);
  field.AddHero({5.5f, 10.5f});
  const TileEntity& target = field.AddHut({20, 10});
  field.Start({20, 10});
  field.Tick(25);  // the demo game's patience
  EXPECT_EQ(HealthLost(target), 0);
  field.Tick(8);
  EXPECT_EQ(HealthLost(target), 100);
}

TEST(GunnerTechnique, WaitingForATargetIsNotBeingStuck) {
  TechniqueField field("moveSpeed: 4" + Kind("Gunner", "numHits: 1"),
                       "range { max: 2 }" + kHundred);
  const TileEntity& hero = field.AddHero({5.5f, 10.5f});
  field.Start({20, 10});
  // Four times the patience of the test above. If these ticks counted as being stuck, the hero
  // would fire from where it stands as soon as the post appears, and not from within 2 + 0.5 + 0.5
  // = 3.
  field.Tick(100);
  const TileEntity& target = field.AddPost({20, 10});
  ASSERT_TRUE(field.TickUntil([&] { return HealthLost(target) > 0; }, 100));
  EXPECT_LE(GroundDistance(hero, {20, 10}), 3);
}

// From the same spot there is no direction that leads away from the target, so the facing has to
// supply one. The 5 tiles are the middle of the range with both radii added, 3 to 7.
TEST(GunnerTechnique, BacksOffTheWayItFacesFromTheVeryCentreOfItsTarget) {
  TechniqueField field("moveSpeed: 4" + Kind("Gunner", "numHits: 1"),
                       "range { min: 2 max: 6 }" + kHundred);
  field.AddPost({20, 10});
  TileEntity& hero = field.AddHero({20, 10});
  hero.Position().FaceVector({1, 0, 0});
  field.Start({20, 10});
  EXPECT_EQ(hero.Navigation()->targetPosition, (Vector3{25, 10, 0}));
}

// The place that was tapped differs from where the enemy stands, so the result tells which of them
// was used. A defending hero takes the enemy's position.
TEST(GunnerTechnique, AimsAtTheChosenPlaceOnlyForTheAttacker) {
  for (const Side side : {Side::Attacker, Side::Defender}) {
    TechniqueField field("targetsLocation: true" + Kind("Gunner", "numHits: 1"), kHundred);
    field.AddHero({10, 10}, side);
    field.AddPost({20, 10}, side == Side::Attacker ? Side::Defender : Side::Attacker);
    field.Start({22, 13});
    EXPECT_EQ(field.Technique().GetTechniqueTarget(),
              (side == Side::Attacker ? Vector3{22, 13, 0} : Vector3{20, 10, 0}));
  }
}

// ---- Mode ----

TEST(ModeTechnique, ClosesAGapOfLessThanATile) {
  // The centres are 2.66 apart and the reach is 1.5 plus two radii of 0.5, so just 0.16 is
  // missing. A way counted in whole tiles could take that for arrival and leave the hero standing
  // out of reach.
  TechniqueField field("moveSpeed: 4" + Kind("Mode", "modeTime: 8"),
                       "range { max: 1.5 }" + kHundred);
  field.AddHero({30.5f, 24.5f});
  const TileEntity& target = field.AddPost({33, 23.6f});
  field.Start({33, 23.6f});
  EXPECT_TRUE(field.TickUntil([&] { return HealthLost(target) > 0; }, 20));
}

// A hut falls after two casts of 500. The chosen one comes first although the other is nearer, and
// that one is attacked only when the first is gone.
TEST(ModeTechnique, HuntsOneTargetAfterAnotherUntilItsTimeIsUp) {
  TechniqueField field("moveSpeed: 5" + Kind("Mode", "modeTime: 7.95"),
                       "range { max: 1.5 } castTime: 0.15 damage { min: 500 max: 500 }");
  field.AddHero({10, 10});
  const TileEntity& nearest = field.AddHut({13, 16});
  const TileEntity& chosen = field.AddHut({20, 10});
  field.Start({20, 10});
  const uint32_t startedAt = field.World().TickNumber();
  ASSERT_TRUE(field.TickUntil([&] { return chosen.IsRemoved(); }, 40));
  EXPECT_EQ(HealthLost(nearest), 0);
  ASSERT_TRUE(field.TickToItsEnd());
  EXPECT_TRUE(nearest.IsRemoved());
  // Counted from the end of Start: 7.95 seconds last 80 ticks, and one more ends the technique.
  EXPECT_EQ(field.World().TickNumber() - startedAt, 80u + 1);
}

TEST(ModeTechnique, BreaksTheWallInItsWayAndGoesOnToItsTarget) {
  TechniqueField field("moveSpeed: 5" + Kind("Mode", "modeTime: 12"),
                       "range { max: 1.5 } castTime: 0.15 damage { min: 5000 max: 5000 }");
  const TileEntity& hero = field.AddHero({10.5f, 10.5f});
  const std::vector<TileEntity*> walls = AddWallAcross(field, 15);
  const TileEntity& target = field.AddHut({22, 10});
  const uint32_t draws = field.World().RandomDrawCount();
  field.Start({22, 10});
  // No way leads around, so the first target is the wall on the path and not the hut that was
  // chosen. One cast of 5000 fells a wall, and exactly one may fall.
  ASSERT_TRUE(hero.TargetEntity()->IsWall());

  ASSERT_TRUE(field.TickUntil([&] { return target.IsRemoved(); }, 100));
  EXPECT_EQ(std::ranges::count_if(walls, &TileEntity::IsRemoved), 1);
  EXPECT_EQ(field.World().RandomDrawCount() - draws, 1u);  // one seed for all its searches
}

// Without walls to look for it aims at the hut from the start, and Start must not draw a random
// number. An extra draw would shift the results of everything that draws later.
TEST(ModeTechnique, LooksForNoWallsWhenItIgnoresThem) {
  TechniqueField field("moveSpeed: 5" + Kind("Mode", "modeTime: 12 ignoreWalls: true"),
                       "range { max: 1.5 }" + kHundred);
  const TileEntity& hero = field.AddHero({10.5f, 10.5f});
  AddWallAcross(field, 15);
  const TileEntity& target = field.AddHut({22, 10});
  const uint32_t draws = field.World().RandomDrawCount();
  field.Start({22, 10});
  EXPECT_EQ(hero.TargetEntity(), &target);
  EXPECT_EQ(field.World().RandomDrawCount(), draws);
}

TEST(ModeTechnique, CastsFromAnyDistanceAfterFifteenSeconds) {
  TechniqueField field("moveSpeed: 0" + Kind("Mode", "modeTime: 20"),
                       "range { max: 1 }" + kHundred);
  field.AddHero({10, 10});
  const TileEntity& target = field.AddHut({22, 10});
  field.Start({22, 10});
  // Start has already spent a tick, so these make 150, the full fifteen seconds. The cast then
  // needs its 0.15 seconds, which the 4 further ticks cover.
  field.Tick(149);
  EXPECT_EQ(HealthLost(target), 0);
  field.Tick(4);
  EXPECT_EQ(HealthLost(target), 100);
}

// ---- Fighter jet ----

std::string Jet(const std::string& fields) {
  // At 0.7 tiles per tick, a lap of radius 4, about 25.1 tiles long, takes some 36 ticks.
  return "moveSpeed: 7" + Kind("Air", "flightPathRadius: 4 flightHeight: 5 " + fields);
}

// Shots are about 31 ticks apart, from the cast time of 0.1 and the 3 seconds after it. The fourth
// leaves some 93 ticks after the first, while two laps take about 72, so the jet has to begin
// another run.
TEST(FighterJetTechnique, CirclesItsTargetFiringAndLandsWhereItStarted) {
  TechniqueField field(
      Jet("numHits: 4 returnToStartPos: true"),
      "range { max: 6 } castTime: 0.1 postCastTime: 3 damage { min: 100 max: 100 }");
  const TileEntity& hero = field.AddHero({8, 20});
  const TileEntity& target = field.AddHut({20, 20});
  // A place off the hut's centre is chosen. The technique reports that very place, while the
  // circle below is measured around the hut itself.
  field.Start({21, 21});
  EXPECT_EQ(field.Technique().GetTechniqueTarget(), (Vector3{21, 21, 0}));
  EXPECT_TRUE(hero.Position().Flying());

  // The fourth shot leaves after more than the two laps of one run.
  ASSERT_TRUE(field.TickUntil([&] { return HealthLost(target) == 200; }));
  float farthestX = 0;
  ASSERT_TRUE(field.TickUntil([&] {
    EXPECT_LT(GroundDistance(hero, {20, 20}), 4.5f);
    farthestX = std::max(farthestX, hero.CenterPosition().x);
    return HealthLost(target) == 400;
  }));
  // The circle reaches x = 24 on the far side, so this proves that it flew around and didn't turn
  // back.
  EXPECT_GT(farthestX, 23.5f);

  ASSERT_TRUE(field.TickToItsEnd());
  EXPECT_EQ(HealthLost(target), 400);
  EXPECT_LT(GroundDistance(hero, {8, 20}), 1.1f);
  EXPECT_FALSE(hero.Position().Flying());
}

TEST(FighterJetTechnique, BreaksOffAndEndsOverOpenGround) {
  enum class Reason { LastShot, TargetFalls, ShotIsCancelled };
  // In the last two cases 9 hits are allowed and one has been fired, so the end can't come from
  // running out of shots.
  for (const Reason reason : {Reason::LastShot, Reason::TargetFalls, Reason::ShotIsCancelled}) {
    SCOPED_TRACE(static_cast<int>(reason));
    TechniqueField field(Jet(reason == Reason::LastShot ? "numHits: 1" : "numHits: 9"),
                         "range { max: 6 }" + kHundred);
    const TileEntity& hero = field.AddHero({8, 20});
    TileEntity& target = field.AddHut({20, 20});
    field.Start({20, 20});
    ASSERT_TRUE(field.TickUntil([&] { return HealthLost(target) > 0; }));
    if (reason == Reason::TargetFalls) target.Status().SetHealth(0);
    if (reason == Reason::ShotIsCancelled) hero.Abilities().CancelCurrent();
    field.Tick(3);
    EXPECT_FALSE(field.Technique().TechniqueIsInProgress());
  }
}

// ---- Healer ----

TEST(HealerTechnique, CastsAtEachTargetOnceWithoutTheLevelsModifier) {
  for (const int maxNumCasts : {2, 5}) {
    SCOPED_TRACE(maxNumCasts);
    TechniqueField field("techniqueLevels { level: 0 modifier { damageMultiplier: 2 } }" +
                             Kind("Healer", "maxNumCasts: " + std::to_string(maxNumCasts)),
                         "targets: AbilityTargets_Friendly castTime: 0.15 "
                         "damage { min: -100 max: -100 }");
    const TileEntity& hero = field.AddHero({10, 10});
    TileEntity* friends[] = {&field.AddPost({13, 10}, Side::Attacker),
                             &field.AddPost({16, 10}, Side::Attacker),
                             &field.AddPost({19, 10}, Side::Attacker)};
    // Wounded beforehand, so that there is health to give back.
    for (TileEntity* hurt : friends) hurt->Status().SetHealth(500);
    field.Start({19, 10});
    ASSERT_TRUE(field.TickToItsEnd());
    EXPECT_EQ(friends[2]->Status().Health(), 600);  // the chosen one, then the nearest
    EXPECT_EQ(friends[0]->Status().Health(), 600);
    EXPECT_EQ(friends[1]->Status().Health(), maxNumCasts == 2 ? 500 : 600);
    EXPECT_EQ(hero.CenterPosition(), (Vector3{10, 10, 0}));
  }
}

// ---- Scout ----

TEST(ScoutTechnique, CastsInPassingRoundsTheBuildingAndReturns) {
  TechniqueField field("moveSpeed: 6" + Kind("Scout", "returnDistance: 8"),
                       "range { max: 3 }" + kHundred);
  const TileEntity& hero = field.AddHero({4.5f, 10.5f});
  const TileEntity& target = field.AddHut({25, 10});
  field.Start({25, 10});
  ASSERT_TRUE(field.TickUntil([&] { return hero.Status().Busy(); }, 100));
  const float castAtX = hero.CenterPosition().x;
  EXPECT_NEAR(castAtX, 23, 1);

  float farthestX = 0;
  ASSERT_TRUE(field.TickUntil([&] {
    farthestX = std::max(farthestX, hero.CenterPosition().x);
    return !field.Technique().CastInProgress();
  }));
  EXPECT_GT(farthestX, 25.5f);
  EXPECT_EQ(HealthLost(target), 100);
  EXPECT_NEAR(hero.CenterPosition().x, castAtX - 8, 2);
}

TEST(ScoutTechnique, GoesAfterATargetThatHasWalkedOn) {
  TechniqueField field("moveSpeed: 6" + Kind("Scout", "returnDistance: 8"),
                       "range { max: 3 }" + kHundred);
  field.AddHero({4.5f, 10.5f});
  TileEntity& target = field.AddPost({20, 10});
  field.Start({20, 10});
  // Moved after the start, so flying to the chosen place alone would lead it 15 tiles away from
  // the target.
  target.Position().SetCenterPosition({20, 25, 0});
  ASSERT_TRUE(field.TickToItsEnd());
  EXPECT_EQ(HealthLost(target), 100);
}

TEST(ScoutTechnique, CastsFromAfarAndTurnsBackWhenItRunsIntoAWall) {
  TechniqueField field("moveSpeed: 8" + Kind("Scout", "returnDistance: 8"),
                       "range { max: 3 }" + kHundred);
  const TileEntity& hero = field.AddHero({4.5f, 10.5f});
  const TileEntity& target = field.AddHut({25, 10});
  AddWallAcross(field, 14);
  hero.Position().ReleaseCollider();  // or the wall would push it off its tiles
  field.Start({25, 10});

  ASSERT_TRUE(field.TickUntil([&] { return hero.Status().Busy(); }, 100));
  // Busy this early means that it casts at the wall, some 8 tiles or more from the hut. The hut
  // still takes the full damage, and the way back counts from here, which brings the hero below
  // 10.
  EXPECT_LT(hero.CenterPosition().x, 17);
  ASSERT_TRUE(field.TickToItsEnd());
  EXPECT_EQ(HealthLost(target), 100);
  EXPECT_LT(hero.CenterPosition().x, 10);
}

// The cast is done, but the way back is still ahead. It must not depend on a target, or the
// technique would go on for ever.
TEST(ScoutTechnique, ComesHomeThoughSomebodyHasTakenItsTarget) {
  TechniqueField field("moveSpeed: 6" + Kind("Scout", "returnDistance: 8"),
                       "range { max: 3 }" + kHundred);
  const TileEntity& hero = field.AddHero({4.5f, 10.5f});
  const TileEntity& target = field.AddHut({25, 10});
  field.Start({25, 10});
  ASSERT_TRUE(field.TickUntil([&] { return HealthLost(target) > 0; }, 100));
  hero.Navigation()->SetTargetEntity(nullptr);  // as when it is hacked
  EXPECT_TRUE(field.TickToItsEnd());
}

// ---- Spawner ----

TEST(SpawnerTechnique, ThrowsOutItsMinionsOnceTowardsItsTarget) {
  for (const std::string times : {"", "castTime: 0.5 postCastTime: 0.3", "postCastTime: 0.3"}) {
    SCOPED_TRACE(times);
    TechniqueField field(
        Kind("Spawner", "travelSpeed: 4 activationTime: 1 distanceFromSpawner: 2"),
        R"(range { max: 20 } spawnTroops_id: "post" spawnDistance: 0 tags: AbilityTag_SpawnOnTarget )" +
            times);
    TileEntity& hero = field.AddHero({10, 10});
    field.AddHut({20, 10});
    std::vector<TileEntity*> spawned;
    const Subscription onSpawned =
        hero.onSpawnedEntity.Subscribe([&](TileEntity& entity) { spawned.push_back(&entity); });
    field.Start({20, 10});
    ASSERT_TRUE(field.TickToItsEnd());

    ASSERT_EQ(spawned.size(), 1u);
    EXPECT_EQ(spawned[0]->CenterPosition(), (Vector3{12, 10, 0}));
    const auto* minion = spawned[0]->FindComponent<EntityMinion>();
    ASSERT_NE(minion, nullptr);
    EXPECT_EQ(minion->Origin(), (Vector3{10, 10, 0}));
    EXPECT_EQ(minion->TravelTime(), 0.5f);
  }
}

// Cancelled one tick after the start, before the cast time of 0.15 has run out, so the first cast
// does nothing. The 100 lost in the end come from the second.
TEST(SpawnerTechnique, CastsAgainWhenItWasInterrupted) {
  TechniqueField field(Kind("Spawner", ""), "range { max: 20 }" + kHundred);
  const TileEntity& hero = field.AddHero({10, 10});
  const TileEntity& target = field.AddHut({20, 10});
  field.Start({20, 10});
  field.Tick();
  hero.Abilities().CancelCurrent();
  ASSERT_TRUE(field.TickToItsEnd());
  EXPECT_EQ(HealthLost(target), 100);
}

// ---- The demo game ----

// A technique that never ends would keep its troop from fighting for the rest of the battle.
TEST(DemoTechniques, EachTakesEffectAndEnds) {
  const char* const units[] = {
      "lum-vanguard-1",   "lum-beacon-1",   "lum-courier-1", "lum-mender-1",      "lum-kestrel-1",
      "lum-lampwright-1", "lum-prism-1",    "lum-rampart-1", "vor-marauder-1",    "vor-cinder-1",
      "vor-shade-1",      "vor-stitcher-1", "vor-corvid-1",  "vor-broodwright-1", "vor-twinfang-1",
      "vor-tremor-1",     "lum-zenith-3-1", "vor-nadir-3-1"};
  // The last one is a guard, who doesn't wait for them.
  const char* const targets[] = {"gold-mine-1", "bolt-tower-1", "castle-1", "decoy-1",
                                 "vor-stitcher-4"};
  int starts = 0;
  for (const char* id : units) {
    for (const char* targetId : targets) {
      TestWorld field;
      const config::EntityTemplate* unitTemplate = field.data->GetTroopById(id);
      // The last two ids belong to combiner levels and are not found among the troops.
      if (!unitTemplate) unitTemplate = field.data->GetCombinerLevelTemplateById(id);
      // Eleven different starts between 8.3 and 12, so that the units set out from various places
      // within a tile and not all from the same one.
      const Vector2 start{8.3f + 0.37f * static_cast<float>(++starts % 11), 12.6f};
      TileEntity& unit = field.Add(unitTemplate, start, Side::Attacker);
      const TileEntity& target = field.data->GetTroopById(targetId)
                                     ? field.AddTroop(targetId, {20, 16}, Side::Defender)
                                     : field.AddBuilding(targetId, {20, 16});
      field.AddBuilding("vault-1", {27, 22});
      EntityTechnique& technique = *unit.Technique();

      // All techniques of a unit run in one world, one after another. A later one starts from
      // wherever the former has left the unit and its target.
      for (const std::string_view techniqueId : technique.GetSubtechniqueIds()) {
        SCOPED_TRACE(testing::Message() << techniqueId << " at " << targetId);
        ASSERT_TRUE(technique.SetCurrentTechnique(techniqueId));
        const config::AbilityTemplate* ability = technique.GetTechniqueTemplate()->abilityToCast();
        int casts = 0;
        // Compared by address with the technique's own ability, so that the unit's ordinary
        // attacks don't count as its effect.
        const Subscription onCasted = unit.Abilities().casted.Subscribe(
            [&](const config::AbilityTemplate& cast, CastData&) { casts += &cast == ability; });
        technique.StartTechnique(target.CenterPosition().x, target.CenterPosition().y);
        EXPECT_TRUE(field.TickUntil([&] { return !technique.CastInProgress(); }, 250));
        EXPECT_FALSE(unit.IsRemoved());
        EXPECT_GT(casts, 0);
      }
    }
  }
}

}  // namespace
}  // namespace vorn
