/*
 * Checks how projectiles fly, aim, miss, get dodged, lie as mines and chain from one target to the
 * next. A test describes one projectile in config text, has a gun fire it at a target that stands
 * still, and counts the ticks until the shot is removed. Payload damage lands one tick after that,
 * which is why a further tick comes before the health is read. Distances are in tiles and a tick
 * is a tenth of a second, so speed 10 means one tile a tick.
 */
#include "sim/combat/entity_projectile.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "records/config/combat.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/support/allocation_count.h"
#include "sim/support/health_lost.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

const std::string kPayload = " payloadDamage { min: 100 max: 100 } ";
const std::string kToAPlace = " projectileType: ProjectileType_Position ";

// A gun at (10, 10) that fires the projectile "shot" when it is told to, and troops that stand
// still.
class Range : public TestWorld {
 public:
  // The text in shot goes inside the braces of the projectile, while moreConfig stands beside it
  // at the top level. Ids link the rest: troop to upgrade path, to combat abilities, to "fire", to
  // "shot". A spawn distance of 0 starts the shot at the gun's centre, so distances count from x =
  // 10.
  explicit Range(const std::string& shot, const std::string& moreConfig = {})
      : TestWorld(R"(projectiles { id: "shot" )" + shot + "}" + moreConfig + R"(
          abilities { id: "fire" spawnProjectiles_id: "shot" spawnDistance: 0 tags: AbilityTag_ManualCast }
          entityCombatAbilitiesTemplates { id: "gun" abilities_id: "fire" }
          entityCombatAbilitiesTemplates { id: "nimble" dodgeChance: 1 }
          entityCommonTemplates { id: "post" physicalRadius: 0.5 }
          entityCommonTemplates { id: "rod" physicalRadius: 0.5 tags: "metal" }
          troopIdentities { id: "post" entityCommon_id: "post" }
          troopIdentities { id: "rod" entityCommon_id: "rod" }
          troopUpgradePaths { id: "gun" troopIdentity_id: "post" combatAbilities_id: "gun" }
          troopUpgradePaths { id: "post" troopIdentity_id: "post" }
          troopUpgradePaths { id: "nimble" troopIdentity_id: "post" combatAbilities_id: "nimble" }
          troopUpgradePaths { id: "rod" troopIdentity_id: "rod" }
          troops { id: "gun" troopUpgradePath_id: "gun" base_entity { hp: 1000 } }
          troops { id: "post" troopUpgradePath_id: "post" base_entity { hp: 1000 } }
          troops { id: "nimble" troopUpgradePath_id: "nimble" base_entity { hp: 1000 } }
          troops { id: "rod" troopUpgradePath_id: "rod" base_entity { hp: 1000 } })") {}

  TileEntity& AddTarget(Vector2 center, std::string_view id = "post") {
    return AddTroop(id, center, Side::Defender);
  }

  // Places a new gun on each call. The shot is caught through the gun's spawn event, so it must
  // appear during the cast itself; the reference returned depends on that.
  TileEntity& FireAt(TileEntity& target, const config::CastModifier* modifier = nullptr) {
    TileEntity& gun = AddTroop("gun", {10, 10});
    TileEntity* shot = nullptr;
    const Subscription onSpawned =
        gun.onSpawnedEntity.Subscribe([&](TileEntity& spawned) { shot = &spawned; });
    CastData& cast = CastData::Create(gun, &target, target.CenterPosition());
    cast.modifier = modifier;
    gun.Abilities().CastCustomAbilityImmediately(*gun.Abilities().PrimaryAbility(), cast);
    return *shot;
  }

  // Counts from the call and not from the firing, so ticks made in between have to be added. A
  // shot that never goes yields the cap of 100.
  int TicksUntilRemoved(const TileEntity& shot) {
    const uint32_t start = World().TickNumber();
    TickUntil([&] { return shot.IsRemoved(); }, 100);
    return static_cast<int>(World().TickNumber() - start);
  }
};

// The way is 4.2 tiles: 5 ticks at 1 tile each, or 13 at 0.333, since 12.6 is rounded up. The last
// step is cut short to end exactly on the target. Speed 0 arrives in a single tick.
TEST(Projectile, FliesInEqualStepsAndDealsItsPayloadATickAfterItArrives) {
  const struct {
    const char* speed;
    float step;
    int ticks;
  } cases[] = {{"10", 1, 5}, {"3.3333", 0.333f, 13}, {"0", 0, 1}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.speed);
    Range range(std::string("speed: ") + c.speed + kPayload);
    TileEntity& target = range.AddTarget({14.2f, 10});
    const TileEntity& shot = range.FireAt(target);
    EXPECT_EQ(shot.Navigation()->velocity, (Vector3{c.step, 0, 0}));
    EXPECT_EQ(range.TicksUntilRemoved(shot), c.ticks);
    EXPECT_EQ(shot.CenterPosition(), target.CenterPosition());
    EXPECT_EQ(HealthLost(target), 0);
    range.Tick();
    EXPECT_EQ(HealthLost(target), 100);
  }
}

TEST(Projectile, FollowsItsTargetOnlyIfItTracks) {
  for (const bool tracks : {true, false}) {
    Range range("speed: 10" + (tracks ? "" : kToAPlace));
    TileEntity& target = range.AddTarget({15.5f, 10});
    const TileEntity& shot = range.FireAt(target);
    range.Tick();
    // The flight of 5.5 tiles was set to 6 ticks, one of which is over. The tracking shot must
    // cover the longer way to (20, 20) in the remaining 5.
    target.Position().SetCenterPosition({20, 20, 0});
    EXPECT_EQ(range.TicksUntilRemoved(shot), 5);  // in the time that it was given at the start
    EXPECT_EQ(shot.CenterPosition(), (tracks ? Vector3{20, 20, 0} : Vector3{15.5f, 10, 0}));
  }
}

// The target is 4 tiles away. Degrees turn the aim around the gun: 90 leads to (10, 14), and up to
// 30 either way gives x from 4 * cos 30 = 3.46 and y within 2. Linear offsets lengthen or shorten
// the way, but -5 stops 0.8 tiles in front of the gun instead of passing behind it. Fixed offsets
// need no random draw, free ones take one, and targetOffset takes one for each axis.
TEST(Projectile, AimsOffAsItsTemplateSays) {
  const struct {
    const char* fields;
    Vector2 lowest, highest;
    uint32_t draws;  // the last of which is for missing
  } cases[] = {
      {"", {14, 10}, {14, 10}, 1},
      {"targetOffsetDegrees: 90 fixedDegree: true", {10, 14}, {10, 14}, 1},
      {"targetOffsetLinear: 2 fixedLinear: true", {16, 10}, {16, 10}, 1},
      {"targetOffsetLinear: -5 fixedLinear: true", {10.8f, 10}, {10.8f, 10}, 1},
      {"targetOffsetDegrees: 30", {13.46f, 8}, {14, 12}, 2},
      {"targetOffsetLinear: 1", {13, 10}, {15, 10}, 2},
      {"targetOffset: 0.5", {13.5f, 9.5f}, {14.5f, 10.5f}, 3},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.fields);
    Range range(std::string("speed: 10 ") + c.fields);
    TileEntity& target = range.AddTarget({14, 10});
    const uint32_t drawsBefore = range.World().RandomDrawCount();
    const TileEntity& shot = range.FireAt(target);
    EXPECT_EQ(range.World().RandomDrawCount() - drawsBefore, 2 + c.draws);  // two to spawn it
    range.TicksUntilRemoved(shot);
    const Vector3 end = shot.CenterPosition();
    // Clamping leaves a value unchanged only if it lies within the bounds, so this is a range
    // check that prints the value when it fails.
    EXPECT_EQ(end.x, std::clamp(end.x, c.lowest.x, c.highest.x));
    EXPECT_EQ(end.y, std::clamp(end.y, c.lowest.y, c.highest.y));
    EXPECT_EQ(end == target.CenterPosition(), *c.fields == '\0');
  }
}

TEST(Projectile, AMissComesDownBehindTheTargetAndDoesNoHarm) {
  Range range("speed: 10 missChance: 1 missRadius { min: 2 max: 2 }" + kPayload);
  TileEntity& target = range.AddTarget({14.2f, 10});
  const TileEntity& shot = range.FireAt(target);
  bool toldMissed = false;
  const Subscription onRemoved = EntityProjectile::Of(shot)->onProjectileRemoved.Subscribe(
      [&](bool dodged, bool missed) { toldMissed = missed && !dodged; });
  EXPECT_EQ(range.TicksUntilRemoved(shot), 5);
  range.Tick();
  // 5 tiles beyond the target's 14.2 and 2 to either side, yet the shot is gone after 5 ticks, as
  // a hit would be.
  EXPECT_EQ(shot.CenterPosition().x, 19.2f);
  EXPECT_EQ(std::abs(shot.CenterPosition().y - 10), 2);
  EXPECT_EQ(HealthLost(target), 0);
  EXPECT_TRUE(toldMissed);
}

TEST(Projectile, OnlyOneThatTracksCanBeDodgedAndThenDriftsOn) {
  for (const bool tracks : {true, false}) {
    Range range("speed: 10" + kPayload + (tracks ? "" : kToAPlace));
    TileEntity& target = range.AddTarget({19.5f, 10}, "nimble");
    const TileEntity& shot = range.FireAt(target);
    // It is dodged after the sixth step, 3.5 tiles away, and is gone after more than half a second.
    EXPECT_EQ(range.TicksUntilRemoved(shot), tracks ? 6 + 6 : 10);
    range.Tick();
    // Dodged at x = 16, it flies on for 6 ticks at 1 tile each and ends at 22, past the target. A
    // shot at a place ignores the dodge chance of 1 and hits after 10 ticks.
    EXPECT_EQ(shot.CenterPosition().x, tracks ? 22 : 19.5f);
    EXPECT_EQ(HealthLost(target), tracks ? 0 : 100);
  }
}

TEST(Projectile, CastsOnceShortlyBeforeItArrivesAndOnceAtItsEnd) {
  Range range(R"(speed: 10 combatAbilities_id: "shot")" + kPayload, R"(
      abilities { id: "whistle" damage { min: 1 max: 1 } }
      abilities { id: "burst" areaRange { max: 1 } damage { min: 10 max: 10 } }
      entityCombatAbilitiesTemplates {
        id: "shot" abilitiesProjectileWithinProximity_id: "whistle" abilitiesOnDestroy_id: "burst"
      })");
  TileEntity& target = range.AddTarget({19.2f, 10});
  config::CastModifier twice;
  twice.damageMultiplier = 2;
  range.FireAt(target, &twice);
  range.Tick(6);  // 0.32 s to go
  EXPECT_EQ(HealthLost(target), 0);
  range.Tick();
  EXPECT_EQ(HealthLost(target), 2);
  range.Tick(4);
  // The modifier doubles everything: 2 from the whistle, 200 from the payload and 20 from the
  // burst. A second whistle would make it 224.
  EXPECT_EQ(HealthLost(target), 222);
}

TEST(Projectile, AMineLiesNearItsTargetBeforeItGoesOff) {
  Range range("speed: 10 isLandmine: true landmineExplodeTime: 0.95" + kToAPlace + kPayload);
  TileEntity& target = range.AddTarget({14.5f, 10});
  const TileEntity& mine = range.FireAt(target);
  // 4 ticks of flight to a point half a tile short of the target, then 0.95 s on the ground, which
  // fills 10 ticks.
  EXPECT_EQ(range.TicksUntilRemoved(mine), 4 + 10);
  EXPECT_EQ(mine.CenterPosition(), (Vector3{14, 10, 0}));
  range.Tick();
  EXPECT_EQ(HealthLost(target), 100);
}

TEST(Projectile, AMineThrownFromTheCornerOfTheMapFliesLikeAnyOther) {
  Range range("speed: 10 isLandmine: true landmineExplodeTime: 0.95" + kToAPlace);
  TileEntity& target = range.AddTarget({6, 0.5f});
  TileEntity& mine = range.Add(range.data->GetProjectileById("shot"), {0.5f, 0.5f}, Side::Attacker);
  mine.Navigation()->SetTargetEntity(&target);
  range.TicksUntilRemoved(mine);
  EXPECT_EQ(mine.CenterPosition(), (Vector3{5.5f, 0.5f, 0}));
}

// The way is 25 tiles at half a tile a tick, 50 ticks in all, so the shot is still flying after
// 41. The first tick is left out of the count and may allocate.
TEST(Projectile, FliesWithoutAllocating) {
  Range range("speed: 5" + kPayload);
  const TileEntity& shot = range.FireAt(range.AddTarget({30, 25}, "nimble"));
  range.Tick();
  const size_t before = AllocationCount();
  range.Tick(40);
  EXPECT_EQ(AllocationCount(), before);
  EXPECT_FALSE(shot.IsRemoved());
}

// The health that each of five targets in a row loses when the first is shot at.
std::vector<float> LossesInARow(const std::string& chaining, std::string_view third = "post") {
  Range range("speed: 10" + kPayload + "chaining { damage: 80 damageModifier: 0.5 " + chaining +
              "}");
  // Braced lists are evaluated from left to right, so the targets join the world in the order of
  // the row, 2 tiles apart.
  const std::vector<TileEntity*> row = {&range.AddTarget({14, 10}), &range.AddTarget({16, 10}),
                                        &range.AddTarget({18, 10}, third),
                                        &range.AddTarget({20, 10}), &range.AddTarget({22, 10})};
  range.FireAt(*row[0]);
  range.Tick(60);
  std::vector<float> losses;
  for (const TileEntity* target : row) losses.push_back(HealthLost(*target));
  return losses;
}

// Each link halves the 80 once more: 40, 20, 10, 5. The first target is not hit again, so a chain
// of 9 ends when the row does. Links that branch from the same hit still weaken one after another.
// Huge amounts must give the same result as 9.
TEST(AttackChain, PassesFromTargetToTargetEachTimeWeaker) {
  using Losses = std::vector<float>;
  EXPECT_EQ(LossesInARow("projectileAmount: 3 range { max: 2 }"), (Losses{100, 40, 20, 10, 0}));
  EXPECT_EQ(LossesInARow("projectileAmount: 3 range { max: 1 }"), (Losses{100, 0, 0, 0, 0}));
  EXPECT_EQ(LossesInARow("projectileAmount: 9 range { max: 2 }"), (Losses{100, 40, 20, 10, 5}));
  // All three from the first hit, and never more than the chain has.
  EXPECT_EQ(LossesInARow("projectileAmount: 3 range { max: 9 } branching { min: 4 max: 4 }"),
            (Losses{100, 40, 20, 10, 0}));
  EXPECT_EQ(LossesInARow("projectileAmount: 4000000000 range { max: 2 } "
                         "branching { min: 1000000000 max: 1000000000 }"),
            (Losses{100, 40, 20, 10, 5}));
}

// From x = 14 a range of 6 reaches the targets at 16, 18 and 20 but not 22. The rod at 18 is
// preferred; without it the one at 20 is taken.
TEST(AttackChain, TakesTheFirstPreferredTargetOrElseTheLastThatItMeets) {
  using Losses = std::vector<float>;
  const std::string chaining = R"(projectileAmount: 1 range { max: 6 } preferences: "metal")";
  EXPECT_EQ(LossesInARow(chaining, "rod"), (Losses{100, 0, 40, 0, 0}));
  EXPECT_EQ(LossesInARow(chaining, "post"), (Losses{100, 0, 0, 40, 0}));
}

TEST(DemoProjectiles, EachDoesSomethingToItsTarget) {
  for (const char* id : {"bolt", "rocket", "arc-spark", "mortar-shell", "pellet", "lantern",
                         "ember", "slab", "bomb", "satchel"}) {
    SCOPED_TRACE(id);
    Range range("");
    TileEntity& target = range.AddTarget({15, 12});
    // The shots are placed without a gun, so each is given its target by hand. Three in a row make
    // up for a miss, as any loss of health will do.
    for (int i = 0; i < 3; ++i) {  // one may miss
      TileEntity& shot = range.Add(range.data->GetProjectileById(id), {10, 10}, Side::Attacker);
      shot.Navigation()->SetTargetEntity(&target);
      EXPECT_LT(range.TicksUntilRemoved(shot), 40);
    }
    range.Tick();
    EXPECT_GT(HealthLost(target), 0);
  }
}

}  // namespace
}  // namespace vorn
