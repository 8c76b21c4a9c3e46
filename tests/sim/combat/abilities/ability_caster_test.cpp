/*
 * Casts abilities, written as short config texts, on a FiringRange and measures what they do to
 * the post, the building they are aimed at. A test names its records, takes a cast from AtPost,
 * changes it where needed and hands it to Cast; DamageTo then tells what the post has lost.
 * Besides damage, the tests cover the choice of targets, resistance, stolen life, the point of a
 * hit and two limits: on casts that set each other off, and on memory. Several also count random
 * draws or list targets in order, since a replay depends on both.
 */
#include "sim/combat/abilities/ability_caster.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/abilities/firing_range.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/support/allocation_count.h"

namespace vorn {
namespace {

// The number of draws matters as much as the damage, because an extra draw would shift the random
// numbers that follow. None is made where the outcome is certain: equal bounds, a chance of 0 or a
// chance left at its default. A quarter as a percentage takes 250 from the post. The two known
// children add 1 each to 10, the unknown one is passed over, and a cast that misses sets off no
// children. Against fire, the resistance of 0.5 uses up the whole chance of 0.5.
TEST(AbilityCaster, DamageAndDrawsFollowTheRecord) {
  const struct {
    const char* fields;
    float least, most;
    uint32_t draws;
  } cases[] = {
      {"damage { min: 10 max: 10 }", 10, 10, 0},
      {"damage { min: 10 max: 20 }", 10, 20, 1},
      {"damage { min: 0.25 percentage: true }", 250, 250, 0},
      {"damage { min: 10 } childAbilities_id: ['child', 'unknown', 'child']", 12, 12, 0},
      {"damage { min: 10 } childAbilities_id: 'child' chance: 0", 0, 0, 0},
      {"damage { min: 10 } chance: 0.99999", 10, 10, 1},
      {"damage { min: 10 } chance: 0.5 resistibleType: 'fire'", 0, 0, 0},
      // A single target is hit although it isn't eligible.
      {"damage { min: 10 } targetableFlags: 'air'", 10, 10, 0},
  };
  for (const auto& one : cases) {
    FiringRange range(fmt::format(R"(abilities {{ id: "a" {} }}
        abilities {{ id: "child" damage {{ min: 1 }} }}
        effects {{ id: "damp" resistEffect {{ resistTypes: "fire" modifier: 0.5 }} }})",
                                  one.fields));
    // The resistance is put on before the draws are counted, so anything it might draw stays out
    // of the sum.
    range.World().EffectsCaster().SelfCast(range.Post(), range.data->GetEffectById("damp"));
    CastData& cast = range.AtPost();
    const uint32_t draws = range.World().RandomDrawCount();
    range.Cast("a", cast);
    EXPECT_GE(DamageTo(range.Post()), one.least) << one.fields;
    EXPECT_LE(DamageTo(range.Post()), one.most) << one.fields;
    EXPECT_EQ(range.World().RandomDrawCount() - draws, one.draws) << one.fields;
  }
}

TEST(AbilityCaster, TheCastersModifierCountsUnlessTheCastHasItsOwn) {
  FiringRange range("abilities { id: 'a' damage { min: 10 } }");
  config::CastModifier twice, thrice;
  twice.damageMultiplier = 2;
  thrice.damageMultiplier = 3;
  range.Caster().SetCastingModifier(&twice);
  range.Cast("a");
  CastData& cast = range.AtPost();
  cast.modifier = &thrice;
  range.Cast("a", cast);
  // 10 * 2 from the caster's modifier and 10 * 3 from the cast's own. If both counted in the
  // second cast, the sum would be 80.
  EXPECT_EQ(DamageTo(range.Post()), 50);
}

TEST(AbilityCaster, AnAreaTakesTheNearestAndOfEqualOnesTheOldest) {
  FiringRange range(R"(
      abilities { id: "all" areaRange { max: 4 } }
      abilities { id: "three" areaRange { min: 4 } maxTargets: 3 damage { min: 10 } })");
  TileEntity* middle = &range.Post();
  TileEntity* east = &range.AddBuilding("post", {18, 10});
  TileEntity* north = &range.AddBuilding("post", {15, 13});
  TileEntity* south = &range.AddBuilding("post", {15, 7});
  range.AddBuilding("post", {21, 10});  // out of reach; the caster is within it, but a friend
  const auto targets = [&](const char* id) {
    const auto found =
        range.World().AbilitiesCaster().FindEligibleTargets(range.Ability(id), range.AtPost());
    return std::vector(found.begin(), found.end());
  };
  // Without a limit on targets they aren't sorted by distance: they come by x and then by y.
  EXPECT_EQ(targets("all"), (std::vector{south, middle, north, east}));
  // The middle one is nearest. The other three are equally far away, so those added first get the
  // two places left, and south, the last added, goes without.
  EXPECT_EQ(targets("three"), (std::vector{middle, east, north}));

  CastData& cast = range.AtPost();
  range.Cast("three", cast);
  EXPECT_EQ(DamageTo(*north), 10);
  EXPECT_EQ(DamageTo(*south), 0);
  // Hitting several targets must leave the cast's own target as it was.
  EXPECT_EQ(cast.target, middle);
}

TEST(AbilityCaster, AnEffectIsResistedByItsStackKey) {
  FiringRange range(R"(
      effects { id: "ward" resistEffect { effectStackKeys: "blind" modifier: 1 } }
      effects { id: "blind" stackKey: "blind" stacks: 1 rangeModifierEffect { multiplyValue: 0.5 } }
      effects { id: "reach" stackKey: "reach" stacks: 1 rangeModifierEffect { multiplyValue: 3 } }
      abilities { id: "a" effects_id: ["ward", "blind", "reach"] })");
  range.Cast("a");
  // The ward comes first in the list and so is in place when "blind" arrives, which it resists
  // completely. Had "blind" got through, its 0.5 would show in the multiplier.
  EXPECT_EQ(range.Post().Abilities().rangeMultiplier, 3);
}

// A hit of 40 is doubled to 80 by "thirst", and a quarter of that is 20. The tick of "bleed" gives
// back a quarter of its plain 40, which is 10.
TEST(AbilityCaster, LifeIsStolenByHitsAndByTheTicksOfEffects) {
  const struct {
    const char* fields;
    float regained;
  } cases[] = {
      {"damage { min: 40 }", 20},  // of the 80 that it becomes
      {"damage { min: 40 blockLifeSteal: true }", 0},
      {"effects_id: 'bleed'", 10},
  };
  for (const auto& one : cases) {
    FiringRange range(fmt::format(R"(abilities {{ id: "a" {} }}
        effects {{ id: "bleed" tickingEffect {{ intervalSeconds: 5 damage {{ min: 40 }} }} }}
        effects {{ id: "thirst" dmgProductionModifier {{ value: 2 lifeSteal: 0.25 }} }}
        entityCombatAbilitiesTemplates {{ id: "leech" passiveEffects_id: "thirst" }}
        buildings {{ id: "leech" width: 1 height: 1 combatAbilities_id: "leech"
                     base_entity {{ hp: 1000 }} }})",
                                  one.fields));
    TileEntity& leech = range.AddBuilding("leech", {5, 5}, Side::Attacker);
    // Far below its 1000, so that the regained life isn't cut off at full health.
    leech.Status().SetHealth(100);
    range.Cast("a", CastData::Create(leech, &range.Post(), {}));
    // A hit lands at once, but the effect does its damage in a later tick.
    ASSERT_TRUE(range.TickUntil([&] { return DamageTo(range.Post()) > 0; }));
    EXPECT_EQ(leech.Status().Health(), 100 + one.regained) << one.fields;
  }
}

TEST(AbilityCaster, AHitLandsWhereTheTargetFacesTheAttacker) {
  FiringRange range("");
  const auto hitFrom = [&](Vector3 attacker, TileEntity& target) {
    range.Caster().Position().SetCenterPosition(attacker);
    AttackData attack(&range.Caster(), &target, 1, "", 0);
    attack.GeneratePosition();
    return attack.position;
  };
  // The post covers x from 15 to 17 and y from 10 to 12, with its centre at (16, 11). The hit lies
  // where the line from the attacker to the centre crosses the outline: from (12, 13) y falls by
  // half a tile for a tile of x, which gives 11.5 at x = 15. An attacker right on the centre has
  // no direction, so the hit stays there. A troop is treated as round, here with a radius of 0.4.
  EXPECT_EQ(hitFrom({12, 13, 0}, range.Post()), (Vector3{15, 11.5f, 0}));
  EXPECT_EQ(hitFrom({18, 3, 0}, range.Post()), (Vector3{16.25f, 10, 0}));
  EXPECT_EQ(hitFrom({16, 11, 0}, range.Post()), (Vector3{16, 11, 0}));
  EXPECT_EQ(hitFrom({0, 9, 0}, range.AddTroop("lum-vanguard-1", {0, 0})), (Vector3{0, 0.4f, 0}));
}

// The ability sets itself off twice, so the casts would double from one generation to the next. It
// is their total that is limited, to 64 for one outer cast, and the error is logged once, not for
// each cast refused.
TEST(AbilityCaster, ACircleOfChildAbilitiesIsCutOffWithAnError) {
  FiringRange range("abilities { id: 'a' damage { min: 1 } childAbilities_id: ['a', 'a'] }");
  CapturedLog log;
  range.Cast("a");
  const std::string error = "Error tileworld: Casts set each other off without end; stopped at a";
  EXPECT_EQ(log.Lines(), std::vector{error});
  range.Cast("a");  // the next one starts afresh
  EXPECT_EQ(DamageTo(range.Post()), 2 * 64);
}

TEST(AbilityCaster, CastsThatHitOneTargetAllocateNothing) {
  // The type's name is too long for the space inside a std::string, so copying it anywhere on the
  // way would show up as an allocation. Stolen life, a chance and a damage range take the cast
  // through those branches as well.
  FiringRange range(R"(
      effects { id: "thirst" dmgProductionModifier { value: 1 lifeSteal: 0.25 } }
      abilities {
        id: "a" range { max: 5 } castTime: 0.15 chance: 0.99 nonTargetableFlags: "air"
        damage { min: 1 max: 2 type: "a type with a name that no short string holds" }
      })",
                    "'a'");
  range.World().EffectsCaster().SelfCast(range.Caster(), range.data->GetEffectById("thirst"));
  range.Aim();
  range.Tick(10);
  // A fresh block of the arena, so that the casts don't come to its end.
  for (const size_t owned = range.World().BytesOwned(); range.World().BytesOwned() == owned;) {
    range.AtPost();
  }

  const float damage = DamageTo(range.Post());
  const size_t allocations = AllocationCount();
  for (int i = 0; i < 100; ++i) range.Caster().Tick(0.1f);  // the test world's log would grow
  EXPECT_EQ(AllocationCount(), allocations);
  // Proves that casts took place. At 0.15 seconds a cast takes two ticks, so 100 ticks hold about
  // 50 casts of at least 1 damage; 40 leaves room for a few misses.
  EXPECT_GT(DamageTo(range.Post()), damage + 40);
}

}  // namespace
}  // namespace vorn
