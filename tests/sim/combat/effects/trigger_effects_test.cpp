/*
 * Checks effects that act on their own while a unit bears them: at intervals, around the bearer,
 * at set times, when it is hurt and when it dies. A test usually writes the effect as config text,
 * puts it on a dummy in a new field, lets ticks pass and compares the health lost or the effects
 * still borne. A tick is a tenth of a second, so the expected numbers depend on how seconds fall
 * into whole ticks.
 */
#include <fmt/core.h>

#include "sim/combat/effects/effect_field.h"
#include "sim/home/test_home.h"

namespace vorn {
namespace {

// fmt turns doubled braces into single ones but copies the inserted text as it is, so callers
// double braces only for their own format call.
std::string EffectWith(std::string_view fields) {
  return fmt::format(R"(effects {{ id: "it" {} }})", fields);
}

// ---- Ticker ----

TEST(TickerEffect, WhatTwoSecondsOfItTake) {
  // The first factor is the number of hits in 20 ticks. An interval of 0.25 s gives 8, because the
  // half ticks carry over; waiting 3 full ticks each time would give 6. An interval shorter than a
  // tick still hits once a tick. A share of 0.125 takes 125 of 1000 health and is doubled only
  // once. An ability gets both doublings by default, neither without the original caster, and one
  // if the modifier is kept.
  const struct {
    const char* ticker;
    float lost;  // the producer deals double damage, and so does the cast's modifier
  } kCases[] = {
      {"intervalSeconds: 1 damage { min: 10 }", 2 * 40},
      {"intervalSeconds: 0.25 damage { min: 10 }", 8 * 40},
      {"intervalSeconds: 0.05 damage { min: 10 }", 20 * 40},
      {"intervalSeconds: 1 damage { min: 0.125 percentage: true }", 2 * 250},
      {R"(intervalSeconds: 1 abilities_id: "hurt-1")", 2 * 4},
      {R"(intervalSeconds: 1 abilities_id: "hurt-1" useOriginalCaster: false)", 2 * 1},
      {R"(intervalSeconds: 1 abilities_id: "hurt-1" useOriginalCaster: false
        useOriginalModifier: true)",
       2 * 2},
  };
  config::CastModifier modifier;
  modifier.damageMultiplier = 2;
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.ticker);
    EffectField field(EffectWith(fmt::format("tickingEffect {{ {} }}", test.ticker)));
    TileEntity& bearer = field.Dummy({5, 5});
    field.Put("it", bearer, field.Dummy({9, 5}, Side::Defender, "strong-dummy"), &modifier);
    field.Tick(20);
    EXPECT_EQ(HealthLost(bearer), test.lost);
  }
}

TEST(TickerEffect, TakesTheModifiersOfWhoShotAsTheyWereAtItsFirstHit) {
  EffectField field(R"(
    effects { id: "it" tickingEffect { intervalSeconds: 1 damage { min: 10 type: "fire" } } }
    effects { id: "plus-5" dmgProductionModifier { additive: true value: 5 } }
    effects { id: "triple" dmgProductionModifier { value: 3 damageTypes: "fire" } }
    effects { id: "other"  dmgProductionModifier { value: 7 damageTypes: "cold" } })");
  TileEntity& bearer = field.Dummy({5, 5});
  TileEntity& shot = field.Dummy({9, 5}, Side::Defender);
  TileEntity& shooter = field.Dummy({13, 5}, Side::Defender, "strong-dummy");
  shot.parentEntity = &shooter;
  for (const char* id : {"plus-5", "triple", "other"}) field.Put(id, shooter);
  field.Put("it", bearer, shot);

  field.Tick(10);
  // The strong dummy's doubling comes first, then the added 5, then the factor for fire: 20, 25,
  // 75. They are found through parentEntity, since the shot itself bears none.
  EXPECT_EQ(HealthLost(bearer), (10 * 2 + 5) * 3);
  field.Put("triple", shooter);
  field.Tick(10);
  EXPECT_EQ(HealthLost(bearer), 2 * 75);
}

TEST(TickerEffect, OnlyRunsOutAtHome) {
  TestHome home;
  TileEntity& bearer = home.AddTroop("walker-1", {10, 10});
  home.World().EffectsCaster().SelfCast(bearer, home.data->GetEffectById("burning"));
  EXPECT_EQ(EffectsOn(bearer), Ids{"burning"});
  home.Tick(31);
  EXPECT_EQ(EffectsOn(bearer), Ids{});
  EXPECT_EQ(HealthLost(bearer), 0);
}

// ---- Area ----

constexpr const char* kAura = R"(
  effects {
    id: "aura"
    areaEffect { effect_id: ["hardened", "mentored"] range: 3
      targets: AbilityTargets_Friendly targetableFlags: "troop" }
  })";

// The aura looks for targets in ticks 1, 4 and 7 here, so a move takes effect with a delay. A
// centre 3.4 tiles off still counts as near and one 3.6 off does not. Source, enemy and building
// must stay without its effects: the bearer itself, the wrong side, the wrong kind.
TEST(AreaEffect, KeepsItsEffectsOnThoseItIsForWhileTheyAreNear) {
  EffectField field(kAura);
  TileEntity& source = field.Dummy({10, 10});
  TileEntity& walker = field.Dummy({13.4f, 10});
  TileEntity& stayer = field.Dummy({10, 12});
  TileEntity& enemy = field.Dummy({8, 10}, Side::Defender);
  TileEntity& building = field.AddBuilding("vault-1", {9, 5}, Side::Attacker);
  const auto aura = field.Put("aura", source);
  const Ids both{"hardened", "mentored"};
  field.Tick();
  EXPECT_EQ(EffectsOn(walker), both);
  EXPECT_EQ(EffectsOn(source), Ids{"aura"});
  EXPECT_EQ(EffectsOn(enemy), Ids{});
  EXPECT_EQ(EffectsOn(building), Ids{});

  walker.Position().SetCenterPosition({13.6f, 10, 0});
  field.Tick(3);  // it looks again in the third, after the walker has ticked
  EXPECT_EQ(EffectsOn(walker), both);
  field.Tick();
  EXPECT_EQ(EffectsOn(walker), Ids{});
  EXPECT_EQ(EffectsOn(stayer), both);

  walker.Position().SetCenterPosition({12, 10, 0});
  field.Tick(2);
  EXPECT_EQ(EffectsOn(walker), both);
  // Lifting the aura takes its effects away in the next tick, without waiting for another look.
  field.Lift(aura);
  field.Tick();
  EXPECT_EQ(EffectsOn(walker), Ids{});
  EXPECT_EQ(EffectsOn(stayer), Ids{});
}

// The enemy bore "exposed" before the aura came and renewed it. When the enemy is 10 tiles away,
// the aura must let go without removing a stack that it did not add.
TEST(AreaEffect, LeavesAStackThatItOnlyRefreshed) {
  EffectField field(R"(effects { id: "aura" areaEffect { effect_id: "exposed" range: 3 } })");
  TileEntity& source = field.Dummy({10, 10});
  TileEntity& enemy = field.Dummy({12, 10}, Side::Defender);
  field.Put("exposed", enemy);
  field.Put("aura", source);
  field.Tick();
  enemy.Position().SetCenterPosition({20, 10, 0});
  field.Tick(10);
  EXPECT_EQ(EffectsOn(enemy), Ids{"exposed"});
}

// ---- Timed ability ----

TEST(TimedAbilityEffect, WhatIsCastAndWhen) {
  // Two enemies stand within 3 tiles; the effect runs out in tick 31.
  const std::string kNow = R"(abilities_id: "hurt-1")";
  const std::string kTwo =
      R"(abilities_id: "hurt-10" targetableFlags: "ground" targetableRange: 3 targetableCount: 2)";
  const std::string kThree =
      R"(abilities_id: "hurt-10" targetableFlags: "ground" targetableRange: 3 targetableCount: 3)";
  const auto at = [](float seconds, const std::string& rest) {
    return fmt::format("timings {{ minTime: {} {} }}", seconds, rest);
  };
  // Times end in half a tick, so a small float error cannot shift them: 0.45 s falls in tick 5,
  // 0.95 in 10, 1.95 in 20. The sum tells what was cast: 110 is hurt-10 and the fallback, 10 is
  // hurt-10 alone. Timings 1.55 s apart go by time, but those 0.5 s apart go as listed, so the one
  // for tick 10 wins.
  const struct {
    const char* name;
    std::string timings;
    uint32_t endTick;
    float lost;  // the fallback takes 100
  } kCases[] = {
      {"none comes due", at(5, kNow), 31, 100},
      {"the fallback follows a timing", at(0.45f, kNow), 5, 101},
      {"the earlier first", at(2, kNow) + at(0.45f, kTwo), 5, 110},
      {"less than a second apart: as listed", at(0.95f, kNow) + at(0.45f, kTwo), 10, 101},
      {"the next replaces one that waits", at(0.45f, kThree) + at(1.95f, kNow), 20, 101},
      {"one that waits fires at the end", at(0.45f, kThree) + at(5, kNow), 31, 10},
      {"unless it is the last", at(0.45f, kThree), 31, 0},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.name);
    EffectField field(EffectWith(fmt::format(
        R"(effectTime {{ min: 3.05 }} timedAbilityEffect {{ {} fallbackAbility_id: "hurt-100" }})",
        test.timings)));
    TileEntity& bearer = field.Dummy({10, 10});
    // This friend is also within 3 tiles. If it counted, there would be three targets and the
    // timing that should wait would fire at once.
    field.Dummy({10, 12});
    for (const float x : {8.0f, 12.0f, 14.0f}) field.Dummy({x, 10}, Side::Defender);
    field.Put("it", bearer);

    ASSERT_TRUE(field.TickUntil([&] { return EffectsOn(bearer).empty(); }, 50));
    EXPECT_EQ(field.World().TickNumber(), test.endTick);
    EXPECT_EQ(HealthLost(bearer), test.lost);
  }
}

// ---- On health ----

TEST(AbilityOnHealthEffect, CastsOnceATickWithinItsRangeUntilTheAmmoIsGone) {
  for (const char* range :
       {"healthRange { max: 0.5 }", "healthRange { max: 500 } percentage: false"}) {
    SCOPED_TRACE(range);
    EffectField field(EffectWith(
        fmt::format(R"(abilityOnHealthEffect {{ {} ammo: 2 abilities_id: "blast-50" }})", range)));
    TileEntity& bearer = field.Dummy({10, 10});
    TileEntity& enemy = field.Dummy({12, 10}, Side::Defender);
    field.Put("it", bearer);
    const auto lostAfter = [&](std::initializer_list<float> attacks) {
      for (const float amount : attacks) field.Attack(enemy, bearer, amount);
      field.Tick(3);
      return HealthLost(enemy);
    };

    // 499 leaves 501 health, just above the limit. The next two hits fall in one tick and cost one
    // blast. Without a new hit nothing is cast, however low the health stays. The last hit spends
    // the second ammo, which ends the effect.
    EXPECT_EQ(lostAfter({499}), 0);
    EXPECT_EQ(lostAfter({1, 1}), 50);
    EXPECT_EQ(lostAfter({}), 50);
    EXPECT_EQ(lostAfter({1}), 100);
    EXPECT_EQ(EffectsOn(bearer), Ids{});
  }
}

TEST(AbilityOnHealthEffect, TheBlowThatKillsCountsToo) {
  EffectField field(EffectWith(R"(abilityOnHealthEffect { abilities_id: "blast-50" })"));
  TileEntity& bearer = field.Dummy({10, 10});
  TileEntity& enemy = field.Dummy({12, 10}, Side::Defender);
  field.Put("it", bearer);
  field.Attack(enemy, bearer, 5000);
  field.Tick(2);
  EXPECT_EQ(HealthLost(enemy), 50);
}

TEST(AbilityOnHealthEffect, BearerAndProducerCastAtEachOther) {
  EffectField field(EffectWith(
      R"(abilityOnHealthEffect { ammo: 1 abilityToParent_id: "hurt-10"
        abilityFromParent_id: "hurt-100" })"));
  TileEntity& bearer = field.Dummy({10, 10});
  TileEntity& producer = field.Dummy({12, 10});
  field.Put("it", bearer, producer);
  field.Attack(producer, bearer, 1);
  field.Tick(3);
  // 1 from the attack and 100 from the producer's ability. That ability hits the bearer too, and
  // the single ammo keeps it from setting off another exchange.
  EXPECT_EQ(HealthLost(bearer), 101);
  EXPECT_EQ(HealthLost(producer), 10);
}

TEST(AbilityOnHealthEffect, AnAbilityThatCoolsDownStaysUncastAndHindersNobody) {
  EffectField field(EffectWith(R"(abilityOnHealthEffect { abilityToParent_id: "cramp" })") + R"(
      abilities { id: "cramp" cooldown: 3.95 damage { min: 10 max: 10 } }
      entityCombatAbilitiesTemplates { id: "cramped" abilities_id: "cramp" }
      troopUpgradePaths { id: "cramped" combatAbilities_id: "cramped" }
      troops { id: "cramped" troopUpgradePath_id: "cramped" base_entity { hp: 1000 } })");
  TileEntity& bearer = field.Dummy({10, 10}, Side::Attacker, "cramped");
  TileEntity& producer = field.Dummy({12, 10});
  field.Put("it", bearer, producer);
  // The cooldown of 3.95 s fills 40 ticks, so 80 ticks with a hit in each leave room for two casts
  // of 10.
  for (int tick = 0; tick < 80; ++tick) {
    field.Attack(producer, bearer, 1);
    field.Tick();
  }
  EXPECT_EQ(HealthLost(producer), 20);
  EXPECT_FALSE(bearer.Status().Busy());
}

// ---- On destroy ----

TEST(AbilityOnDestroyEffect, CastsOnlyAtDeathAndForTheSideOfItsCaster) {
  const struct {
    bool original;
    bool dies;
    float friendLoses, enemyLoses;
  } kCases[] = {{true, true, 50, 0}, {false, true, 0, 50}, {false, false, 0, 0}};
  for (const auto& test : kCases) {
    EffectField field(EffectWith(fmt::format(
        R"(abilityOnDestroyEffect {{ abilities_id: "blast-50" useOriginalCaster: {} }})",
        test.original)));
    TileEntity& bearer = field.Dummy({10, 10});
    TileEntity& itsFriend = field.Dummy({8, 10});
    TileEntity& enemy = field.Dummy({12, 10}, Side::Defender);
    const auto curse = field.Put("it", bearer, enemy);
    if (test.dies) field.Attack(enemy, bearer, 5000);
    // Lifting follows death in the first two cases; in the third it shows that removal alone casts
    // nothing. No tick passes, so the blast has to land at once.
    field.Lift(curse);

    EXPECT_EQ(HealthLost(itsFriend), test.friendLoses);
    EXPECT_EQ(HealthLost(enemy), test.enemyLoses);
  }
}

TEST(AbilityOnDestroyEffect, GivesOneMoreManaOnlyFromABuildingThatHasAny) {
  EffectField field("");
  EXPECT_EQ(field.AddBuilding("mana-well-1", {10, 10}).Effects().GetManaProduced(4), 5);
  TileEntity& wall = field.AddBuilding("wall-1", {20, 20});
  field.Put("volatile", wall);
  EXPECT_EQ(wall.Effects().GetManaProduced(4), 4);
}

}  // namespace
}  // namespace vorn
