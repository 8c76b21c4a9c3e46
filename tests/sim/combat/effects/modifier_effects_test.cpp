/*
 * Tests effects that change an entity's numbers: damage, resistance, health, speed, range, tags
 * and preferences. A test puts the effect on, measures through Attack or a getter, and often lifts
 * it to see whether the old value returns. The last test collects what effects report for display.
 * Floats are compared exactly except where a projectile is reflected, so even another order of
 * multiplying can make a test fail.
 */
#include <fmt/core.h>

#include "sim/combat/effects/effect_field.h"

namespace vorn {
namespace {

TEST(DmgModifierEffect, ChangesTheAttacksThatItConcerns) {
  // Without a direction a modifier concerns damage only, so a heal of -40 stays as it is. An
  // additive value stops at 0 and cannot turn damage into healing or the reverse. One match in a
  // list of types is enough: the attack is "fire" and a dummy is "ground".
  const struct {
    const char* record;
    float amount;
    float expected;
  } kCases[] = {
      {"value: 1.5", 40, 60},
      {"value: 1.5", -40, -40},
      {"value: 1.5 direction: DamageModifierDirection_HealOnly", 40, 40},
      {"value: 1.5 direction: DamageModifierDirection_HealOnly", -40, -60},
      {"additive: true value: -15", 40, 25},
      {"additive: true value: -100 direction: DamageModifierDirection_DamageOrHeal", 40, 0},
      {"additive: true value: 100 direction: DamageModifierDirection_DamageOrHeal", -40, 0},
      {R"(value: 2 damageTypes: ["cold", "fire"])", 40, 80},
      {R"(value: 2 damageTypes: "cold")", 40, 40},
      {R"(value: 2 targetTypes: ["air", "ground"])", 40, 80},
      {R"(value: 2 targetTypes: "air")", 40, 40},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.record);
    // The same record is used for dealing and for taking. Doubled braces come out of the format as
    // single ones.
    EffectField field(fmt::format(R"(effects {{ id: "deals" dmgProductionModifier {{ {0} }} }}
                                     effects {{ id: "takes" dmgReceivingModifier {{ {0} }} }})",
                                  test.record));
    TileEntity& dealer = field.Dummy({5, 5});
    TileEntity& taker = field.Dummy({9, 5});
    TileEntity& plain = field.Dummy({13, 5});
    // Half health leaves room in both directions; at 1000 a heal would not show.
    for (TileEntity* entity : {&dealer, &taker, &plain}) entity->Status().SetHealth(500);
    field.Put("deals", dealer);
    field.Put("takes", taker);

    EXPECT_EQ(field.Attack(dealer, plain, test.amount, "fire"), test.expected);
    EXPECT_EQ(field.Attack(plain, taker, test.amount, "fire"), test.expected);
    // With the roles swapped neither effect applies: the dealer's concerns only what it deals, the
    // taker's only what it takes.
    EXPECT_EQ(field.Attack(taker, dealer, test.amount, "fire"), test.amount);
  }
}

TEST(DmgModifierEffect, StealsLifeCastsAndAppliesButLeavesItsOwnCastsAlone) {
  EffectField field(R"(
    effects {
      id: "rich"
      dmgProductionModifier { value: 2 lifeSteal: 0.25 triggerAbilities_id: "hurt-1"
        applyEffects_id: "mentored" }
    })");
  TileEntity& bearer = field.Dummy({5, 5});
  TileEntity& victim = field.Dummy({9, 5}, Side::Defender);
  bearer.Status().SetHealth(500);
  field.Put("rich", bearer);

  // The triggered "hurt-1" adds its plain 1. If the effect worked on its own cast, that 1 would be
  // doubled too.
  EXPECT_EQ(field.Attack(bearer, victim, 40), 80 + 1);
  // A quarter of the 80 dealt comes back as 20. The 1 from "hurt-1" steals nothing.
  EXPECT_EQ(bearer.Status().Health(), 520);
  EXPECT_EQ(EffectsOn(victim), Ids{"mentored"});

  // For a child it does all that but cast.
  TileEntity& child = field.Dummy({5, 9});
  // The attacks of a child go through its parent's effect: they are doubled, the stolen 20 heal
  // the parent, and the victim gets a second "mentored".
  child.parentEntity = &bearer;
  EXPECT_EQ(field.Attack(child, victim, 40), 80);
  EXPECT_EQ(bearer.Status().Health(), 540);
  EXPECT_EQ(EffectsOn(victim).size(), 2);
}

TEST(TakePercentageFromProducerEffect, GivesHealthForGoodAndStrengthWhileItLasts) {
  EffectField field(
      R"(effects { id: "kin" takePercentageFromProducer { hp: 0.25 damage: 0.75 } })");
  TileEntity& child = field.Dummy({5, 5});
  TileEntity& victim = field.Dummy({9, 5}, Side::Defender);
  const auto kin = field.Put("kin", child, field.Dummy({5, 9}, Side::Attacker, "strong-dummy"));

  // The producer's multiplier of 2 times the share of 0.75 makes 60 out of 40.
  EXPECT_EQ(field.Attack(child, victim, 40), 2 * 40 * 0.75f);
  // An attack on itself gets none of that strength.
  EXPECT_EQ(field.Attack(child, child, 40), 40);
  field.Lift(kin);
  EXPECT_EQ(field.Attack(child, victim, 40), 40);
  // A quarter of the producer's 1000 health was added, and these 250 stay after the effect has
  // ended.
  EXPECT_EQ(child.Status().MaxHealth(), 1250);
}

TEST(ReflectDmgEffect, SendsAShareBackToEnemiesNearByButNeverTwice) {
  // At x = 9 the attacker is exactly 4 away, which is still within maxDistance; at 9.1 it is not.
  const struct {
    const char* name;
    Side side;
    float x;
    const char* type;
    float reflected;
  } kCases[] = {
      {"near enemy", Side::Defender, 9, "ray", 25},
      {"far enemy", Side::Defender, 9.1f, "ray", 0},
      {"friend", Side::Attacker, 9, "ray", 0},
      {"other type", Side::Defender, 9, "fire", 0},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.name);
    EffectField field(R"(
      effects { id: "mirror" reflectDmgEffect { percentage: 0.25 maxDistance: 4
        damageTypes: "ray" } })");
    TileEntity& bearer = field.Dummy({5, 5}, Side::Attacker, "strong-dummy");
    TileEntity& attacker = field.Dummy({test.x, 5}, test.side);
    field.Put("mirror", bearer);
    // The attacker bears a mirror too, so a reflection could bounce between the two.
    field.Put("mirror", attacker);

    // A loss of exactly 100 shows that the 25 were not sent back again, which would add 6.25. The
    // bearer's damage multiplier of 2 does not raise them to 50 either.
    EXPECT_EQ(field.Attack(attacker, bearer, 100, test.type), 100);
    EXPECT_EQ(HealthLost(attacker), test.reflected);
  }
}

TEST(ReflectDmgEffect, HitsWhoShotRatherThanTheProjectile) {
  EffectField field("");
  TileEntity& bearer = field.Dummy({5, 5});
  TileEntity& tower = field.AddBuilding("bolt-tower-1", {8, 4});
  field.Put("mirrored", bearer);
  // The tower shoots by itself, so the test waits for the first bolt to land. Without a hit there
  // would be nothing to reflect, hence the ASSERT.
  ASSERT_TRUE(field.TickUntil([&] { return HealthLost(bearer) > 0; }));
  // The tower gets 42 * 0.2 = 8.4, though it was the projectile that brought the damage.
  EXPECT_NEAR(HealthLost(tower), 42 * 0.2f, 0.001);
}

TEST(ResistEffect, ResistancesFoldInOrder) {
  EffectField field(R"(
    effects { id: "add"   resistEffect { resistTypes: "fire" effectStackKeys: "k" modifier: 0.25 } }
    effects { id: "halve" resistEffect { resistTypes: "fire" modifier: 0.5
      multiplicative: true } })");
  TileEntity& first = field.Dummy({5, 5});
  TileEntity& second = field.Dummy({9, 5});
  for (const char* id : {"add", "halve"}) field.Put(id, first);
  for (const char* id : {"halve", "add"}) field.Put(id, second);

  EXPECT_EQ(first.Effects().GetResistance("fire"), 0.125f);
  EXPECT_EQ(second.Effects().GetResistance("fire"), 0.25f);
  EXPECT_EQ(first.Effects().GetResistance("cold"), 0);
  EXPECT_EQ(first.Effects().GetEffectResistance("k"), 0.25f);
  // Damage types and stack keys are kept apart, so a resistance to the type "fire" says nothing
  // about a key of that name.
  EXPECT_EQ(first.Effects().GetEffectResistance("fire"), 0);
}

TEST(ResistEffect, AFullOneCleansesAndRefusesWithoutADraw) {
  EffectField field(R"(
    effects { id: "immune" resistEffect { resistTypes: "cold" effectStackKeys: "burning"
      modifier: 1 } })");
  TileEntity& bearer = field.Dummy({5, 5});
  // "burning" is put on twice to show that the cleansing takes all of them, not just the first.
  for (const char* id : {"burning", "exposed", "burning"}) field.Put(id, bearer);

  const uint32_t draws = field.World().RandomDrawCount();
  field.Put("immune", bearer);
  EXPECT_TRUE(field.Put("chilled", bearer).empty());
  // A resistance of 1 leaves nothing to chance, so a refusal must not use up a random number.
  EXPECT_EQ(field.World().RandomDrawCount(), draws);
  field.Tick();
  EXPECT_EQ(EffectsOn(bearer), (Ids{"exposed", "immune"}));
}

TEST(BonusHealthEffect, AddsItsAmountWhileItLasts) {
  // A plain value is a share of the 1000 maximum health, an additive one is the amount itself, and
  // scaleValue multiplies it by the producer's damage multiplier: 40 * 2 = 80.
  const std::pair<const char*, float> kCases[] = {
      {"value: 0.25", 250},
      {"value: 40 additive: true", 40},
      {"value: 40 additive: true scaleValue: true", 80},
  };
  for (const auto& [record, amount] : kCases) {
    SCOPED_TRACE(record);
    EffectField field(fmt::format(R"(effects {{ id: "more" bonusHealth {{ {} }} }})", record));
    TileEntity& bearer = field.Dummy({5, 5});
    const auto more =
        field.Put("more", bearer, field.Dummy({9, 5}, Side::Attacker, "strong-dummy"));
    // The current health rises together with the maximum.
    EXPECT_EQ(bearer.Status().Health(), 1000 + amount);
    field.Lift(more);
    EXPECT_EQ(bearer.Status().MaxHealth(), 1000);
  }
}

TEST(SpeedEffect, TwoOfOneTemplateCountTwiceForCastingAndOnceForWalking) {
  EffectField field(
      R"(effects { id: "slow" speedEffect { walkSpeedMulti: 0.5 castSpeedMulti: 0.25 } })");
  TileEntity& bearer = field.Dummy({5, 5});
  const auto first = field.Put("slow", bearer);
  field.Put("slow", bearer);
  // Walking counts a template once, so two give 0.5, while casting multiplies both: 0.25 * 0.25 =
  // 0.0625.
  EXPECT_EQ(bearer.Navigation()->WalkSpeedMultiplier(), 0.5f);
  EXPECT_EQ(bearer.Abilities().castSpeedMultiplier, 0.0625f);

  field.Lift(first);
  // The single walking entry of the template goes with the first that ends, though the second is
  // still borne. Casting loses just one factor.
  EXPECT_EQ(bearer.Navigation()->WalkSpeedMultiplier(), 1);
  EXPECT_EQ(bearer.Abilities().castSpeedMultiplier, 0.25f);
  // The vault takes no speed effect, so nothing is added.
  EXPECT_TRUE(field.Put("slow", field.AddBuilding("vault-1", {20, 20})).empty());
}

TEST(ModifierEffects, RangeTagsAndPreferencesChangeWhileTheyLast) {
  EffectField field(R"(
    effects {
      id: "odd" rangeModifierEffect { multiplyValue: 0.5 } preferenceEffect { preferences: "decoy" }
      modifyTagEffect { addTags: ["marked", "lit"] removeTags: "lit" }
    })");
  TileEntity& bearer = field.Dummy({5, 5});
  const auto odd = field.Put("odd", bearer);
  EXPECT_EQ(bearer.Abilities().PrimaryRange(), 30);
  EXPECT_TRUE(bearer.HasTag("marked"));
  // "lit" is both added and removed by the same effect, and the removal wins.
  EXPECT_FALSE(bearer.HasTag("lit"));
  // Has to be an ASSERT, because front() of an empty list is undefined.
  ASSERT_EQ(bearer.Navigation()->PrimaryPreferences().size(), 1);
  EXPECT_EQ(bearer.Navigation()->PrimaryPreferences().front(), "decoy");

  field.Lift(odd);
  EXPECT_EQ(bearer.Abilities().PrimaryRange(), 60);
  EXPECT_FALSE(bearer.HasTag("marked"));
  EXPECT_TRUE(bearer.Navigation()->PrimaryPreferences().empty());
}

TEST(ModifierEffects, TellScreensWhatTheyAdd) {
  EffectField field("");
  TileEntity& bearer = field.Dummy({5, 5});
  for (const char* id : {"fortified", "rallied", "hardened", "chilled", "overcharged"}) {
    field.Put(id, bearer);
  }
  // The stats are asked for another troop than the bearer, so shares are reckoned from that
  // troop's template.
  EffectStats stats{.entityTemplate = field.data->GetTroopById("lum-vanguard-1")};
  for (const EntityEffect* effect : bearer.Effects().List())
    effect->ApplyToEntityStatSetting(stats);

  // A quarter of 1400, where the bearer's own 1000 would have given 250.
  EXPECT_EQ(stats.healthAdd, 1400 / 4);
  EXPECT_EQ(stats.dmgMulti, 1.25f);
  // Each effect works on the same stats in turn, so two factors for casting multiply to 0.9375.
  EXPECT_EQ(stats.castSpeedMulti, 0.75f * 1.25f);
  EXPECT_EQ(stats.walkSpeedMulti, 0.6f);
}

}  // namespace
}  // namespace vorn
