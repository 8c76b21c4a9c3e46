/*
 * Follows effects on one entity from their coming to their end: the order in which they act, when
 * a removal takes hold, how their time is drawn, and what becomes of them when the bearer is
 * removed or changes its power core. The world moves in ticks of 0.1 seconds, so the tests count
 * ticks to find the moment of an end. Others watch the cost, in memory and in needless ticks. The
 * last one follows the gold that attackers take from a store.
 */
#include "sim/combat/effects/entity_effects.h"

#include "sim/combat/effects/effect_field.h"
#include "sim/combat/effects/resource_stealable_effect.h"
#include "sim/support/allocation_count.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_determinism.h"

namespace vorn {
namespace {

// The higher priority acts first, and equals act in the order in which they came.
TEST(EntityEffects, ActInTheOrderOfPriorityThenOfComing) {
  EffectField field(R"(
    effects { id: "plus-10" priority: 5  dmgReceivingModifier { additive: true value: 10 } }
    effects { id: "triple"  priority: 5  dmgReceivingModifier { value: 3 } }
    effects { id: "half"    priority: 10 dmgReceivingModifier { value: 0.5 } })");
  TileEntity& bearer = field.Dummy({5, 5});
  for (const char* id : {"plus-10", "triple", "half"}) field.Put(id, bearer);

  EXPECT_EQ(EffectsOn(bearer), (Ids{"half", "plus-10", "triple"}));
  // "half" came last but acts first: 40 becomes 20, then 30, then 90. In the order of coming it
  // would be (40 + 10) * 3 * 0.5 = 75.
  EXPECT_EQ(field.Attack(field.Dummy({9, 5}, Side::Defender), bearer, 40), (20 + 10) * 3);
}

TEST(EntityEffects, RemovalWaitsForTheNextTickAndHappensOnce) {
  EffectField field(R"(effects { id: "more" bonusHealth { additive: true value: 100 } })");
  TileEntity& bearer = field.Dummy({5, 5});
  int removals = 0;
  const Subscription counting =
      bearer.Effects().effectRemoved.Subscribe([&](EntityEffect&) { ++removals; });
  EntityEffect& effect = *field.Put("more", bearer).front();
  field.Tick(50);

  effect.Remove();
  // A second mark before the tick must neither raise effectRemoved again nor take the bonus back
  // twice, which would leave 900.
  effect.Remove();
  EXPECT_EQ(bearer.Status().MaxHealth(), 1100);
  field.Tick();
  EXPECT_EQ(bearer.Status().MaxHealth(), 1000);
  EXPECT_EQ(removals, 1);
}

TEST(EntityEffects, TimeIsDrawnForEachComponentAndScaledByModifierProducerAndItsParent) {
  EffectField field(R"(effects { id: "two" effectTime { min: 2 max: 2 } xpBoost {} sleep {} })");
  TileEntity& bearer = field.Dummy({5, 5});
  TileEntity& producer = field.Dummy({9, 5}, Side::Attacker, "strong-dummy");
  // The parent is a "strong-dummy" as well, so the factor of 1.5 counts twice.
  producer.parentEntity = &field.Dummy({12, 5}, Side::Attacker, "strong-dummy");
  config::CastModifier modifier;
  modifier.effectTimeMultiplier = 0.5f;

  const uint32_t drawsBefore = field.World().RandomDrawCount();
  const EntityEffectList added = field.Put("two", bearer, producer, &modifier);
  // One draw for xpBoost and one for sleep, even though min and max are equal and the result is
  // known beforehand.
  EXPECT_EQ(field.World().RandomDrawCount() - drawsBefore, 2);
  ASSERT_EQ(added.size(), 2);
  EXPECT_EQ(added[1]->TimeLeft(), 2 * 0.5f * 1.5f * 1.5f);
  // The time is 2 * 0.5 * 1.5 * 1.5 = 2.25 seconds. After 22 ticks 2.2 have passed and both are
  // still there; the 23rd ends them.
  field.Tick(22);
  EXPECT_EQ(EffectsOn(bearer).size(), 2);
  field.Tick();
  EXPECT_EQ(EffectsOn(bearer), Ids{});
}

TEST(EntityEffects, ARemovedEntityTakesNoMoreButItsEffectsStillChangeItsAttacks) {
  EffectField field(R"(effects { id: "double" dmgProductionModifier { value: 2 } })");
  TileEntity& bearer = field.Dummy({5, 5});
  field.Put("double", bearer);
  bearer.Remove();
  field.Tick();

  EXPECT_TRUE(field.Put("double", bearer).empty());
  // Removing a bearer must not empty its list, or this attack would deal 10 instead of 20.
  EXPECT_EQ(field.Attack(bearer, field.Dummy({9, 5}, Side::Defender), 10), 20);
}

TEST(EntityEffects, AnotherPowerCoreEndsAllAndBringsThePassiveOnesAgain) {
  EffectField field("");
  TileEntity& bearer = field.AddTroop("vor-tremor-1", {5, 5});
  // Kept only to compare addresses: the same ids alone could not tell new passive effects from old
  // ones left in place.
  const EntityEffect* passive = bearer.Effects().List().front();
  field.Put("asleep", bearer);

  // The change works at once, without a tick: "asleep" is gone and the passive effects are new
  // objects.
  bearer.onPowerCoreChanged.Raise();
  EXPECT_EQ(EffectsOn(bearer), (Ids{"hardened", "trickle"}));
  EXPECT_NE(bearer.Effects().List().front(), passive);
  EXPECT_TRUE(bearer.Targetable());
}

TEST(EntityEffects, ATrialTroopGetsNoPassiveOnes) {
  EffectField field("");
  // Being added while determinism is paused is what makes the troop a trial one. The test above
  // shows the same troop with "hardened" and "trickle".
  field.World().Determinism().PauseAndSaveDeterminism();
  EXPECT_EQ(EffectsOn(field.AddTroop("vor-tremor-1", {5, 5})), Ids{});
}

TEST(EntityEffects, EffectsThatEndAndBringEachOtherForEverDoNotHangTheTick) {
  // When "loop" ends it casts "again", which brings a new "loop" and an "end-loop" that cleanses
  // it. Being multiplicative, "end-loop" leaves the bearer's resistance at 0 * 1 = 0, so the next
  // "loop" is not refused and the circle goes on.
  EffectField field(R"(
    abilities { id: "again" targets: AbilityTargets_Self effects_id: ["loop", "end-loop"] }
    effects { id: "loop" stackKey: "loop" stacks: 1 timedAbilityEffect {
      fallbackAbility_id: "again" } }
    effects { id: "end-loop" resistEffect { effectStackKeys: "loop" modifier: 1
      multiplicative: true } })");
  TileEntity& bearer = field.Dummy({5, 5});
  field.Lift(field.Put("loop", bearer));
  // Each round leaves one more "end-loop" behind, so the size tells that many rounds ran before
  // the tick came to its end.
  EXPECT_GT(bearer.Effects().List().size(), 100);
}

TEST(EntityEffects, AddingAndEndingOneAllocatesNothing) {
  EffectField field("");
  TileEntity& bearer = field.Dummy({5, 5});
  const auto useAll = [&] {
    const size_t before = AllocationCount();
    for (const char* id : {"burning", "stunned", "chilled", "exposed"}) field.Put(id, bearer);
    // Six seconds, enough for all four to end. Only the bearer's effects are ticked, which keeps
    // the rest of the world out of the count.
    for (int i = 0; i < 60; ++i) bearer.Effects().Tick(0.1f);
    return AllocationCount() - before;
  };
  // The first round may allocate, since lists still grow to the size they need; it is not counted.
  useAll();
  // One of the two may find the world's block of memory used up.
  const size_t first = useAll();
  EXPECT_EQ(std::min(first, useAll()), 0);
  EXPECT_EQ(EffectsOn(bearer), Ids{});
}

TEST(EntityEffects, TickOnlyWhileOneHasSomethingToDo) {
  // Counts its ticks but asks for none, so it shows when the list as a whole is ticked.
  struct Probe : EntityEffect {
    void Tick(float) override { ++ticks; }
    int ticks = 0;
  };
  EffectField field(R"(effects { id: "brief" effectTime { min: 0.25 } xpBoost {} })");
  TileEntity& bearer = field.Dummy({5, 5});
  auto& probe = field.World().New<Probe>();
  bearer.Effects().AddEffect(probe);
  bearer.Effects().AddEffect(field.World().New<ResourceStealableEffect>());
  for (const char* id : {"hardened", "last-stand", "volatile"}) field.Put(id, bearer);
  field.Tick(10);
  EXPECT_EQ(probe.ticks, 0);

  field.Put("brief", bearer);
  field.Tick(10);
  // "brief" lasts 0.25 seconds, which takes 3 ticks. While it runs the probe is ticked along with
  // it, and the remaining 7 ticks pass it by.
  EXPECT_EQ(probe.ticks, 3);
}

TEST(ResourceStealableEffect, TakesTheShareOfEachHitAfterAllModifiersAndTheRestAtTheEnd) {
  EffectField field(R"(effects { id: "half" priority: -5 dmgReceivingModifier { value: 0.5 } })");
  TileEntity& store = field.Dummy({5, 5}, Side::Defender);
  store.Add<EntityResourceStorage>().resources.Set(config::ResourceType::Gold, 100);
  store.Effects().AddEffect(field.World().New<ResourceStealableEffect>());
  field.Put("half", store);
  int32_t loot = 0;
  const Subscription looting = field.World().OffensiveOwner()->resourceGained.Subscribe(
      [&](config::ResourceType, int32_t amount) { loot += amount; });

  TileEntity& thief = field.Dummy({9, 5});
  // The 500 are halved to 250, a quarter of the store's 1000 health, so a quarter of the 100 gold
  // is taken.
  field.Attack(thief, store, 500);
  EXPECT_EQ(loot, 25);
  // A heal neither gives loot nor takes any back.
  field.Attack(thief, store, -100);
  EXPECT_EQ(loot, 25);
  // The end of the store pays out the 75 that no hit has taken.
  store.Remove();
  field.Tick();
  EXPECT_EQ(loot, 100);
}

}  // namespace
}  // namespace vorn
