/*
 * Casts effects that share a stack key onto one bearer and compares what is left under the current
 * and the older rule of stacking. Each case builds a new field, sets its features before the first
 * dummy is placed, and then reads the bearer's list, the time left and the count of random draws.
 * The later tests follow who owns a stack once someone else has refreshed it, and what that does
 * to an aura.
 */
#include "sim/combat/effects/effect_field.h"

namespace vorn {
namespace {

// A "pair" has two components, so one cast brings two entries. "lasting" has no time and reads as
// 0 left, and "never" has room for no stack at all.
constexpr const char* kEffects = R"(
  effects { id: "pair-2"  stackKey: "k" stacks: 2 effectTime { min: 2 } xpBoost {} sleep {} }
  effects { id: "pair-3"  stackKey: "k" stacks: 2 effectTime { min: 3 } xpBoost {} sleep {} }
  effects { id: "pair-8"  stackKey: "k" stacks: 2 effectTime { min: 8 } xpBoost {} sleep {} }
  effects { id: "one-1"   stackKey: "k" stacks: 1 effectTime { min: 1 } xpBoost {} }
  effects { id: "one-4"   stackKey: "k" stacks: 1 effectTime { min: 4 } xpBoost {} }
  effects { id: "lasting" stackKey: "k" stacks: 1 xpBoost {} }
  effects { id: "never"   stackKey: "k" stacks: 0 effectTime { min: 5 } xpBoost {} }
  effects { id: "keyless" effectTime { min: 6 } xpBoost {} }
  effects { id: "aura" areaEffect { effect_id: "one-4" range: 3 } })";

// The draws are part of the result because one draw more or less would shift each random number
// that comes after it.
struct Outcome {
  std::vector<float> timesLeft;
  uint32_t draws;
};

// A refresh can lengthen but not shorten: one-4 stays at 4 after one-1. A stack without time stays
// so, and "never" cannot start a stack but still lifts one-1 to 5.
TEST(EffectStacking, BothRules) {
  const struct {
    Ids casts;
    // A cast takes one stack with all its components. pair-3 and pair-2 fill both places with 2
    // draws each; pair-8 then draws once and lifts both entries of pair-2, the shorter stack, to
    // 8, which makes 5 draws.
    Outcome current;
    // Each component takes a stack of its own, so pair-3 alone fills both places. pair-2 draws
    // once and changes nothing, as 2 is less than 3; pair-8 draws once and lifts a single entry,
    // which gives {8, 3} after 4 draws.
    Outcome older;
  } kCases[] = {
      {{"keyless", "keyless"}, {{6, 6}, 2}, {{6, 6}, 2}},
      {{"pair-3", "pair-2"}, {{3, 3, 2, 2}, 4}, {{3, 3}, 3}},
      {{"pair-3", "pair-2", "pair-8"}, {{3, 3, 8, 8}, 5}, {{8, 3}, 4}},
      {{"one-1", "one-4"}, {{4}, 2}, {{4}, 2}},
      {{"one-4", "one-1"}, {{4}, 2}, {{4}, 2}},
      {{"one-4", "lasting"}, {{4}, 1}, {{4}, 1}},
      {{"lasting", "one-4"}, {{0}, 0}, {{0}, 1}},
      {{"never"}, {{}, 0}, {{}, 1}},
      {{"one-1", "never"}, {{5}, 2}, {{5}, 2}},
  };
  for (const auto& test : kCases) {
    for (const bool current : {true, false}) {
      SCOPED_TRACE(testing::PrintToString(test.casts) + (current ? " current" : " older"));
      EffectField field(kEffects);
      field.SetFeature(ClientFeatureType::UseNewEffectStackKeyHandling, current);
      TileEntity& bearer = field.Dummy({5, 5});
      // Read after the dummy is placed, so that only the draws of the casts are counted.
      const uint32_t drawsBefore = field.World().RandomDrawCount();
      for (const std::string_view id : test.casts) field.Put(id, bearer);

      std::vector<float> timesLeft;
      for (const EntityEffect* effect : bearer.Effects().List()) {
        timesLeft.push_back(effect->TimeLeft());
      }
      const Outcome& expected = current ? test.current : test.older;
      EXPECT_EQ(timesLeft, expected.timesLeft);
      EXPECT_EQ(field.World().RandomDrawCount() - drawsBefore, expected.draws);
    }
  }
}

TEST(EffectStacking, OnlyTheCurrentRuleHandsTheStackToWhoRefreshesIt) {
  for (const bool current : {true, false}) {
    EffectField field(kEffects);
    field.SetFeature(ClientFeatureType::UseNewEffectStackKeyHandling, current);
    TileEntity& bearer = field.Dummy({5, 5});
    TileEntity& second = field.Dummy({9, 5}, Side::Attacker, "strong-dummy");
    config::CastModifier modifier;
    modifier.effectTimeMultiplier = 2;
    // A refresh changes this very object, so the reference shows the new state although the second
    // Put gives back nothing.
    const EntityEffect& effect = *field.Put("one-1", bearer).front();

    EXPECT_TRUE(field.Put("one-4", bearer, second, &modifier).empty());
    // The modifier makes 4 * 2 = 8 under the current rule; the producer's 1.5 would have made it
    // 12.
    EXPECT_EQ(effect.TimeLeft(), current ? 8 : 4);  // never by the producer's own multiplier
    EXPECT_EQ(effect.Producer(), current ? &second : &bearer);
    EXPECT_EQ(effect.Modifier(), current ? &modifier : nullptr);
  }
}

TEST(EffectStacking, AnAuraWhoseStackIsTakenOverEndsAndLeavesItsEffects) {
  for (const bool informs : {true, false}) {
    EffectField field(kEffects);
    field.SetFeature(ClientFeatureType::UseNewEffectStackKeyHandling, true);
    field.SetFeature(ClientFeatureType::EffectRefreshInformsPreviousProducer, informs);
    TileEntity& source = field.Dummy({5, 5});
    TileEntity& victim = field.Dummy({7, 5}, Side::Defender);
    field.Put("aura", source);
    // The victim stands 2 away, within the range of 3, so this tick gives it the aura's one-4, the
    // stack that the next Put takes over.
    field.Tick();

    field.Put("one-4", victim);
    field.Tick(2);
    // Only an informed aura learns that its stack is gone, and ends. The victim keeps its one-4
    // either way, since it now belongs to another producer.
    EXPECT_EQ(EffectsOn(source), informs ? Ids{} : Ids{"aura"});
    EXPECT_EQ(EffectsOn(victim), Ids{"one-4"});
  }
}

}  // namespace
}  // namespace vorn
