/*
 * Follows a single ability through the phases of its use: a move, the cast, the recovery, a move
 * back, the cooldown and the wait for a turn. Shooter serves the tests that count ticks and aims
 * as soon as it is built, while Lunge adds the moves. A tick lasts 0.1 seconds and timers run out
 * in whole ticks, so the configs use odd halves such as 0.25, which lie clear of rounding at a
 * tick's edge. The later tests look at uses that are cancelled, hindered or take no time.
 */
#include "sim/combat/abilities/ability_state.h"

#include <gtest/gtest.h>

#include "sim/combat/abilities/firing_range.h"
#include "sim/movement/plain_units.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

// The caster's one ability, "shot".
struct Shooter : FiringRange {
  explicit Shooter(std::string_view fields)
      : FiringRange(
            fmt::format("abilities {{ id: 'shot' range {{ max: 5 }} damage {{ min: 1 }} {} }}",
                        fields),
            "'shot'") {
    Aim();
  }
  AbilityState& State() { return *Abilities().AbilityStates()[0]; }
};

// In the first case 0.25 seconds make three ticks, so the hit lands in tick 3. The cooldown runs
// from the hit, six ticks for 0.55, so the next cast takes ticks 9 to 11; the recovery is over by
// then and costs nothing extra. Double speed shortens the cooldown too. In a sequence the cooldown
// counts from the last blow: 6 + 10 = 16, and the hit follows in 17. Recovery times fewer than the
// blows are used in turn again, which gives gaps of 2, 4 and 2 ticks.
TEST(AbilityState, CastsLandInTheTicksThatTheTimersGive) {
  const struct {
    const char* fields;
    float castSpeed;
    std::vector<int> hits;
  } cases[] = {
      {"castTime: 0.25 postCastTime: 0.15 cooldown: 0.55", 1, {3, 11, 19}},
      {"castTime: 0.25 postCastTime: 0.15 cooldown: 0.55", 2, {2, 6, 10, 14, 18}},
      {"cooldown: 0.55", 1, {1, 7, 13, 19}},
      // The next use begins in the tick in which the recovery ends.
      {"castTime: 0.25 postCastTime: 0.35", 1, {3, 10, 17}},
      {"castTime: 0.05 takeTurnsTimer: 0.75", 1, {1, 10, 19}},
      {"castTimes: [0.15, 0.15, 0.15] cooldown: 0.95", 1, {2, 4, 6, 17, 19}},
      {"castTimes: [0.05, 0.05, 0.05, 0.05] postCastTimes: [0.05, 0.25] cooldown: 9",
       1,
       {1, 3, 7, 9}},
      // The cooldown starts anew when the use ends.
      {"castTime: 0.05 postCastTime: 0.45 cooldown: 0.75 StartAbilityCooldown: true", 1, {1, 14}},
      {"castTime: 0.05 tags: AbilityTag_ManualCast", 1, {}},
  };
  for (const auto& one : cases) {
    Shooter shooter(one.fields);
    shooter.Abilities().castSpeedMultiplier = one.castSpeed;
    EXPECT_EQ(shooter.HitsIn(20), one.hits) << one.fields;
  }
}

TEST(AbilityState, AUseKeepsTheEntityBusyAndACancelLeavesItReady) {
  Shooter shooter("castTime: 0.15 postCastTime: 5 cooldown: 9 StartAbilityCooldown: true");
  // The hit came in tick 2, so this is the middle of the long recovery.
  shooter.Tick(3);
  EXPECT_TRUE(shooter.Caster().Status().Busy());
  EXPECT_FALSE(shooter.Caster().navCollide);

  shooter.Abilities().CancelCurrent();
  EXPECT_FALSE(shooter.Caster().Status().Busy());
  EXPECT_TRUE(shooter.Caster().navCollide);
  // Counted from the cancel, the next hit needs just the cast time of two ticks: nothing is left
  // of the recovery or the cooldown.
  EXPECT_EQ(shooter.HitsIn(3), std::vector{2});
}

TEST(AbilityState, TheWaitForATurnEndsWithTheOpponentsRecoveryOrHisDeath) {
  for (const bool opponentDies : {false, true}) {
    // The brace in the text closes "shot" and opens a second ability, whose own closing brace is
    // the one in Shooter's template.
    Shooter shooter("takeTurnsTimer: 60 cooldown: 60 } abilities { id: 'jab' postCastTime: 0.15");
    shooter.Tick(5);
    ASSERT_TRUE(shooter.State().IsTakingTurnsCasting());

    TileEntity& opponent = shooter.Post();
    if (opponentDies) {
      opponent.Status().SetHealth(0);
    } else {
      opponent.Abilities().CastCustomAbility(shooter.Ability("jab"),
                                             CastData::Create(opponent, &shooter.Caster(), {}));
    }
    // The timer alone would take 600 ticks, so being free after three shows that the opponent
    // ended the wait.
    shooter.Tick(3);
    EXPECT_FALSE(shooter.Caster().Status().Busy());
  }
}

// Who lunges at a post whose outline is 2 tiles from his, and leaps back.
struct Lunge : TestWorld {
  Lunge()
      : TestWorld(PlainUnits() +
                  PlainTroop{.ability =
                                 "range { max: 2.5 } castTime: 0.05 cooldown: 9"
                                 " damage { min: 1 } beforeMovement: true beforeMoveToDistance: 0.5"
                                 " beforeSpeedModifier: 2 afterMovement: true"
                                 " afterMoveToDistance: -2 afterSpeedModifier: 4"}
                      .Named("fencer")) {}
  // The initialisers run in this order once the world is built: the post has to stand before the
  // fencer looks for a target, and `state` is taken from the fencer.
  TileEntity& post = AddBuilding("post", {13, 10});
  TileEntity& fencer = AddTroop("fencer", {10.75f, 10.5f});
  AbilityState& state = *fencer.Abilities().AbilityStates()[0];
};

TEST(AbilityState, MovesComeBeforeAndAfterTheCastAndHoldItsTimers) {
  Lunge duel;
  ASSERT_TRUE(duel.TickUntil([&] { return duel.post.Status().HealthRatio() < 1; }, 20));
  EXPECT_NEAR(duel.fencer.CenterPosition().x, 12.55f, 0.1f);  // 0.5 / 2.75² * 10 of the way
  // One tick has gone from the 9 seconds. Two ticks later the value is the same, because the leap
  // back holds the cooldown.
  EXPECT_FLOAT_EQ(duel.state.CooldownLeft(), 8.9f);
  duel.Tick(2);
  EXPECT_FLOAT_EQ(duel.state.CooldownLeft(), 8.9f);
  ASSERT_TRUE(duel.TickUntil([&] { return !duel.fencer.Status().Busy(); }, 5));
  // Two tiles back from where he struck, 12.55 - 2.
  EXPECT_NEAR(duel.fencer.CenterPosition().x, 10.55f, 0.1f);
}

TEST(AbilityState, AMoveEndsWithItsUseAndHoweverItIsHindered) {
  Lunge duel;
  ASSERT_TRUE(duel.TickUntil([&] { return duel.state.Moving(); }, 5));
  duel.fencer.Abilities().ResetState();
  EXPECT_TRUE(duel.state.UsableNow());
  EXPECT_FALSE(duel.fencer.Status().Busy());

  const Vector3 start = duel.fencer.CenterPosition();
  EXPECT_TRUE(duel.TickUntil(
      [&] {
        // Runs at each check of the condition, so he can't get to where he is going. The move must
        // end by some other measure than arrival, or the cast would not come within the 20 ticks.
        duel.fencer.Position().SetCenterPosition(start);  // somebody always pushes him back
        return duel.post.Status().HealthRatio() < 1;
      },
      20));
}

// With no target, or with himself as the target, there is no direction to move in. The damage has
// to be done within the call itself, as no tick follows before it is checked.
TEST(AbilityState, AForwardMoveWithNowhereToGoIsOverAtOnce) {
  for (const bool aimsAtItself : {false, true}) {
    FiringRange range(
        "abilities { id: 'lunge' beforeMovement: true beforeMoveToDistance: 1 damage { min: 7 } }");
    if (aimsAtItself) range.Caster().Navigation()->SetTargetEntity(&range.Caster());
    range.Abilities().CastCustomAbility(range.Ability("lunge"), range.AtPost());
    EXPECT_EQ(DamageTo(range.Post()), 7);
    EXPECT_FALSE(range.Caster().Status().Busy());
  }
}

TEST(AbilityState, OneThatTakesNoTimeAtAllDoesNotHangTheTick) {
  FiringRange range("abilities { id: 'blink' range { max: 5 } }", "'blink', 'blink'");
  range.Aim();
  int casts = 0;
  const Subscription counting = range.Abilities().casted.Subscribe([&](auto&, auto&) { ++casts; });
  range.Tick(2);
  // Neither ability has a cast time or a cooldown, so one use could follow another without end
  // inside a tick. A limit of 100 casts a tick stops that.
  EXPECT_EQ(casts, 200);
}

// A sequence has three blows, so twelve blows are four sequences: four reactions if the ability
// animates once per sequence, otherwise twelve.
TEST(AbilityState, ATargetReactsToEachBlowOrOnceToASequence) {
  for (const bool once : {false, true}) {
    TestWorld field(
        PlainTroop{.ability = fmt::format("range {{ max: 1 }} castTimes: [0.2, 0.2, 0.2] "
                                          "troopAttackType: TroopOnTroopAttackType_AtkMedium "
                                          "animatesOncePerSequence: {}",
                                          once),
                   .identity = "troopOnTroopReactionAnimationGroup_id: 'robot'"}
            .Named("boxer"));
    TileEntity& boxer = field.AddTroop("boxer", {10, 10});
    TileEntity& other = field.AddTroop("boxer", {10.8f, 10}, Side::Defender);
    int blows = 0, reactions = 0;
    const auto onBlow = boxer.Abilities().onStartCast.Subscribe([&](auto&, auto&) { ++blows; });
    // Other animation events of the target arrive here too; the comparison adds 0 for them.
    const auto onReaction = other.onAnimationEvent.Subscribe(
        [&](std::string_view name) { reactions += name == "ReactionT"; });
    ASSERT_TRUE(field.TickUntil([&] { return blows == 12; }, 100));
    EXPECT_EQ(reactions, once ? 4 : 12);
  }
}

}  // namespace
}  // namespace vorn
