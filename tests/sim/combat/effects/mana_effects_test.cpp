/*
 * Tests effects that live on the attacker's mana and boosts. WorldAttackerState links the two
 * sides: tests give off mana or raise boostCasted on it, and the effects answer with strength, a
 * lent ability or mana earned. Tests that use this state add it to the world before they put the
 * effect on. One test needs none of it and counts hits on a FiringRange instead.
 */
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/firing_range.h"
#include "sim/combat/effects/effect_field.h"
#include "sim/combat/effects/mana/mana_aware_effects.h"

namespace vorn {
namespace {

// Fullness is mana divided by 8. At fullness f the damage is multiplied by 1 + f and the walking
// speed by 1 + f / 2, and a full sponge also brings "mentored".
constexpr const char* kElemental = R"(
  effects {
    id: "sponge"
    elementalEffect {
      manaRange: 4 maxMana: 8 dmgIncreaseMultiplier: 1 speedIncreaseMultiplier: 0.5
      fullManaEffect_id: "mentored" fullManaDeathAbility_id: "hurt-100"
        normalManaDeathAbility_id: "hurt-10"
    }
  })";

TEST(ElementalEffect, GrowsWithTheManaGivenOffNearByAndPaysOutAtItsEnd) {
  // Mana of 0 counts as 1, so {0, 1} makes 2 / 8 = 0.25. Three times 6 stops at 8. At the end 2
  // mana cast nothing, 3 cast "hurt-10" and a full sponge casts "hurt-100".
  const struct {
    std::vector<int32_t> givenOff;
    float fullness;
    float lostAtTheEnd;
  } kCases[] = {{{0, 1}, 0.25f, 0}, {{3}, 0.375f, 10}, {{6, 6, 6}, 1, 100}};
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.fullness);
    EffectField field(kElemental);
    auto& attacker = field.World().Add<WorldAttackerState>();
    TileEntity& bearer = field.Dummy({10, 10});
    // Exactly 4 away, which still counts as within the manaRange of 4.
    TileEntity& near = field.Dummy({14, 10}, Side::Defender);
    const auto sponge = field.Put("sponge", bearer);
    // 4.1 away, so these 5 mana must not count; they would change the fullness in the first two
    // cases.
    attacker.GiveOffMana(field.Dummy({10, 14.1f}, Side::Defender), 5);
    for (const int32_t mana : test.givenOff) attacker.GiveOffMana(near, mana);

    EXPECT_EQ(field.Attack(bearer, near, 80), 80 * (1 + test.fullness));
    EXPECT_EQ(bearer.Navigation()->WalkSpeedMultiplier(), 1 + test.fullness / 2);
    EXPECT_EQ(EffectsOn(bearer), (test.fullness == 1 ? Ids{"sponge", "mentored"} : Ids{"sponge"}));

    // The end casts the death ability on the bearer itself, which is why the loss is read from the
    // bearer below.
    field.Lift(sponge);
    // Mana given off after the end must not bring any of the speed back.
    attacker.GiveOffMana(near, 1);
    EXPECT_EQ(bearer.Navigation()->WalkSpeedMultiplier(), 1);
    EXPECT_EQ(HealthLost(bearer), test.lostAtTheEnd);
  }
}

TEST(AbilityPointsEffect, FeedsTheAttackerWhileTheUserOwnsItsBearer) {
  for (const Side side : {Side::Attacker, Side::Defender}) {
    EffectField field(
        R"(effects { id: "drip" abilityPoints { intervalSeconds: 0.45 points: 3 } })");
    // Has to come before the state and the dummy, which need the world.
    field.SignIn(Side::Attacker);
    const auto& attacker = field.World().Add<WorldAttackerState>();
    const int64_t before = attacker.ManaEarned();
    TileEntity& bearer = field.Dummy({10, 10}, side);
    int shown = 0;
    const Subscription watching =
        bearer.Effects().effectDisplayReactiveVfx.Subscribe([&](EntityEffect&) { ++shown; });
    field.Put("drip", bearer);
    // Payments fall due after 0.45, 0.9 and 1.35 seconds, so 1.4 seconds hold three, worth 9. The
    // time left over is carried on: counting from zero after each payment would put the third at
    // tick 15.
    field.Tick(14);
    // The display is raised on either side, while mana is earned only for a bearer on the user's
    // side.
    EXPECT_EQ(shown, 3);
    EXPECT_EQ(attacker.ManaEarned() - before, side == Side::Attacker ? 9 : 0);
  }
}

TEST(AbsorbSpellCastEffect, TheFirstBoostLendsAnAbilityForOneAttack) {
  EffectField field(R"(
    effects { id: "fed" absorbSpellCast { maximumStacks: 2 newAbilities_id: "hurt-100"
      showStacksInMana: true } })");
  auto& attacker = field.World().Add<WorldAttackerState>();
  const auto castBoost = [&] { attacker.boostCasted.Raise(field.data->boosts.front()); };
  TileEntity& bearer = field.Dummy({10, 10});
  // The cast to a reference throws if the record made another kind of effect.
  const auto& fed = dynamic_cast<EntityAbsorbSpellCastEffect&>(*field.Put("fed", bearer).front());

  castBoost();
  EXPECT_EQ(bearer.Abilities().PrimaryAbility()->id, "hurt-100");
  // One attack uses up the loan, and the primary ability goes back to "unused".
  field.Attack(bearer, field.Dummy({12, 10}, Side::Defender), 1);
  EXPECT_EQ(bearer.Abilities().PrimaryAbility()->id, "unused");
  castBoost();
  castBoost();
  // Later boosts lend nothing more, though Mana() stands at the maximum of 2.
  EXPECT_EQ(bearer.Abilities().PrimaryAbility()->id, "unused");
  EXPECT_EQ(fed.Mana(), 2);
}

TEST(AbsorbSpellCastEffect, EveryAttackEndsTheBearersRecoveryButNotItsCooldown) {
  // A cast of 0.25 seconds hits on its 3rd tick. With the recovery cut short the next cast starts
  // at once, so hits come every 3 ticks; a cooldown of 0.45 takes 5 ticks, and 3 + 5 + 3 = 11.
  const struct {
    const char* ability;
    std::vector<int> hits;
  } kCases[] = {{"'recovers'", {3, 6, 9, 12}}, {"'cools-down'", {3, 11}}};
  for (const auto& test : kCases) {
    FiringRange range(R"(
      abilities { id: "recovers" range { max: 5 } damage { min: 1 } castTime: 0.25 postCastTime: 0.45 }
      abilities { id: "cools-down" range { max: 5 } damage { min: 1 } castTime: 0.25 cooldown: 0.45 }
      effects { id: "fed" absorbSpellCast { newAbilities_id: "recovers" } })",
                      test.ability);
    // No boost is cast here: bearing the effect is enough to end the recovery.
    range.World().EffectsCaster().SelfCast(range.Caster(), range.data->GetEffectById("fed"));
    range.Aim();
    EXPECT_EQ(range.HitsIn(12), test.hits) << test.ability;
  }
}

TEST(AbsorbSpellCastEffect, TakesItsAbilityBackAndHearsNoMoreOnceItEnds) {
  EffectField field(R"(
    effects { id: "fed" absorbSpellCast { maximumStacks: 1 newAbilities_id: "hurt-100"
      showStacksInMana: true } })");
  auto& attacker = field.World().Add<WorldAttackerState>();
  TileEntity& bearer = field.Dummy({10, 10});
  const auto fed = field.Put("fed", bearer);
  attacker.boostCasted.Raise(field.data->boosts.front());
  // Ends the effect while the ability is still lent, so the end itself has to give it back.
  field.Lift(fed);
  // The effect is gone by now, so a handler still subscribed would run for an effect that has
  // ended.
  attacker.boostCasted.Raise(field.data->boosts.front());
  EXPECT_EQ(bearer.Abilities().PrimaryAbility()->id, "unused");
}

}  // namespace
}  // namespace vorn
