/*
 * Checks effects that take control of their bearer: stuns, sleep, a change of owner, rewinding,
 * falling and jumping, and also the sleep of arriving minions. A test usually writes its effects
 * as text records for an EffectField, applies one by id with Put() and then ticks. What counts
 * afterwards is whether the bearer is busy, targetable and collidable, and where it stands. Ticks
 * are tenths of a second, so an effect of 0.45 still holds after four ticks and is gone after the
 * fifth; many counts below sit right at such an edge.
 */
#include <fmt/core.h>

#include "sim/combat/effects/control/motion_effects.h"
#include "sim/combat/effects/effect_field.h"
#include "sim/combat/entity_minion.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/units/robot_nav.h"

namespace vorn {
namespace {

// "leap" has two distances so that a test can tell which was used: 9 for the stun, 2 for the
// dodge.
constexpr const char* kStuns = R"(
  effects { id: "shove"   effectTime { min: 1 } stunEffect { knockback { min: 2 } } }
  effects { id: "endless" stunEffect { knockback { min: 2 } } }
  effects {
    id: "leap" effectTime { min: 1 }
    stunEffect { knockback { min: 9 } } dodgeProjectileEffect { knockback { min: 2 } }
  })";

TEST(StunEffect, PushesAwayFromTheProducerOverItsTime) {
  // The first case moves along x, away from the producer itself. In the second the producer is
  // only 0.4 away, and the push goes away from its parent at (10, 14) instead. "leap" goes by its
  // dodge distance, 2 doubled to 4, and ignores the 9. Without an effect time there is no push,
  // and the stun stays.
  const struct {
    const char* effect;
    Vector2 producer;  // its parent is at (10, 14)
    Vector3 end;
    const char* animation;
  } kCases[] = {
      {"shove", {7, 10}, {12, 10, 0}, "Flinch"},
      {"shove", {10.4f, 10}, {10, 8, 0}, "Flinch"},
      {"leap", {7, 10}, {14, 10, 0}, "DodgeBackflip"},  // scouts leap twice as far
      {"endless", {7, 10}, {10, 10, 0}, "Flinch"},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.effect);
    EffectField field(kStuns);
    TileEntity& bearer = field.Dummy({10, 10});
    TileEntity& producer = field.Dummy(test.producer);
    producer.parentEntity = &field.Dummy({10, 14});
    producer.Remove();  // like a projectile that has hit
    producer.Position().ReleaseCollider();
    std::string animations;
    const Subscription watching =
        bearer.onAnimationEvent.Subscribe([&](std::string_view name) { animations += name; });

    ASSERT_EQ(field.Put(test.effect, bearer, producer).size(), 1);
    EXPECT_EQ(bearer.Status().GetBusyReason(nullptr), EntityStatusBusyReason::Stunned);
    field.Tick(12);
    EXPECT_EQ(bearer.CenterPosition(), test.end);
    EXPECT_EQ(animations, test.animation);
    // Comparing through a string_view compares the text; two plain char pointers would compare
    // addresses.
    EXPECT_EQ(bearer.Status().Busy(), test.effect == std::string_view("endless"));
  }
}

TEST(StunEffect, BouncesOffAWall) {
  EffectField field(kStuns);
  // The push of 2 would carry the bearer to x = 11.1, but the vault begins at x = 10. Ending below
  // 9, behind its start at 9.1, proves a rebound and not a mere stop.
  TileEntity& bearer = field.Dummy({9.1f, 11}, Side::Defender);
  field.AddBuilding("vault-1", {10, 9.5f});
  field.Put("shove", bearer, field.Dummy({6, 11}, Side::Defender));
  field.Tick(10);
  EXPECT_LT(bearer.CenterPosition().x, 9);
}

TEST(StunEffect, HoldsATowerInPlaceAndLetsTechniquesThroughNearItsEnd) {
  EffectField field(kStuns);
  TileEntity& producer = field.Dummy({30, 30});
  TileEntity& tower = field.AddBuilding("bolt-tower-1", {10, 10});
  field.Put("shove", tower, producer);
  // With 0.6 of the stun left a technique is still blocked; two ticks later, with 0.4 left, it is
  // not, although the tower remains busy.
  field.Tick(4);
  EXPECT_TRUE(tower.Status().BusyBlocksTechniqueDeploy(nullptr));
  field.Tick(2);
  EXPECT_FALSE(tower.Status().BusyBlocksTechniqueDeploy(nullptr));
  EXPECT_TRUE(tower.Status().Busy());
  EXPECT_EQ(tower.CenterPosition(), (Vector3{11, 11, 0}));
  // Put() returns nothing for the vault: the stun does not take hold of it at all.
  EXPECT_TRUE(field.Put("shove", field.AddBuilding("vault-1", {20, 20}), producer).empty());
}

TEST(StunEffect, InAFightBetweenTroopsTheRulesFavourDifferentSides) {
  // The old rule spares the attacker entirely and lets the defender be stunned and pushed. The new
  // one stuns both but pushes only the attacker.
  const struct {
    bool newRule;
    Side side;
    bool stunned;
    bool pushed;
  } kCases[] = {
      {false, Side::Attacker, false, false},
      {false, Side::Defender, true, true},
      {true, Side::Attacker, true, true},
      {true, Side::Defender, true, false},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(
        fmt::format("new rule {}, attacker {}", test.newRule, test.side == Side::Attacker));
    EffectField field(kStuns);
    field.SetFeature(ClientFeatureType::NewStunDuringTroopOnTroop, test.newRule);
    TileEntity& bearer = field.Dummy({10, 10}, test.side);
    TileEntity& other =
        field.Dummy({8.5f, 10}, test.side == Side::Attacker ? Side::Defender : Side::Attacker);
    // The special rules need a duel, which takes two troops that target each other.
    bearer.Navigation()->SetTargetEntity(&other);
    other.Navigation()->SetTargetEntity(&bearer);
    ASSERT_TRUE(bearer.Navigation()->IsEngagedInTroopOnTroop());

    EXPECT_EQ(!field.Put("shove", bearer, other).empty(), test.stunned);
    field.Tick();
    EXPECT_EQ(bearer.CenterPosition().x > 10, test.pushed);
  }
}

TEST(SleepEffects, TakeTheBearerOutOfTheFightForTheirTime) {
  // The unknown ability is skipped and the others are still cast: 1 + 10 = 11.
  const std::pair<const char*, float> kCases[] = {
      {"sleep {}", 0},
      {R"(disruptEffect { abilitiesOnFinish_id: ["hurt-1", "no-such-ability", "hurt-10"] })", 11},
  };
  for (const auto& [component, lostAtTheEnd] : kCases) {
    SCOPED_TRACE(component);
    EffectField field(
        fmt::format(R"(effects {{ id: "out" effectTime {{ min: 0.45 }} {} }})", component));
    TileEntity& bearer = field.AddBuilding("bolt-tower-1", {10, 10});
    field.Put("out", bearer);
    for (const bool out : {true, false}) {
      field.Tick(out ? 4 : 1);
      EXPECT_EQ(bearer.Status().Busy(), out);
      EXPECT_EQ(bearer.Targetable(), !out);
      EXPECT_EQ(bearer.Position().Collidable(), !out);
    }
    EXPECT_EQ(HealthLost(bearer), lostAtTheEnd);
  }
}

constexpr const char* kGuards = R"(
  effects { id: "watchful" sleepingGuardEffect { awakeRange: 3 awakingAbility_id: "hurt-10" } }
  effects { id: "nap"      effectTime { min: 0.45 } sleepingGuardEffect {} })";

TEST(SleepingGuardEffect, LooksForEnemiesOnceASecond) {
  EffectField field(kGuards);
  TileEntity& guard = field.Dummy({10, 10}, Side::Defender);
  field.Dummy({10, 12}, Side::Defender);
  TileEntity& enemy = field.Dummy({13.6f, 10});
  field.Put("watchful", guard);
  field.Tick(11);
  enemy.Position().SetCenterPosition({13.4f, 10, 0});
  field.Tick(8);
  EXPECT_TRUE(guard.Status().Busy());
  EXPECT_EQ(HealthLost(guard), 0);

  field.Tick();
  EXPECT_EQ(HealthLost(guard), 10);
  // The awakening ability is cast in the tick of the look; the effect itself is gone one tick
  // later.
  field.Tick();
  EXPECT_EQ(EffectsOn(guard), Ids{});
  EXPECT_FALSE(guard.Status().Busy());
}

// A replay leaves out most of the time before the first input.
TEST(SleepingGuardEffect, WakesAtTheSameTickWhenTheWorldStartsLater) {
  // Looks are tied to the number of the world's tick and not to the age of the effect. Counted
  // from the start, a guard placed at tick 3 would look at 23 and one placed at 17 would look at
  // 27; all have to wake at 30, the first multiple of ten after the enemy comes near at 22.
  for (const uint32_t firstTick : {0, 3, 17}) {
    EffectField field(kGuards);
    field.World().SetTickNumber(firstTick);
    TileEntity& guard = field.Dummy({10, 10}, Side::Defender);
    TileEntity& enemy = field.Dummy({18, 10});
    field.Put("watchful", guard);
    while (field.World().TickNumber() < 22) field.Tick();
    enemy.Position().SetCenterPosition({12, 10, 0});
    while (HealthLost(guard) == 0 && field.World().TickNumber() < 60) field.Tick();
    EXPECT_EQ(field.World().TickNumber(), 30u) << firstTick;
  }
}

TEST(SleepingGuardEffect, WithoutARangeOnlyAnAttackWakesIt) {
  EffectField field(
      R"(effects { id: "deaf" sleepingGuardEffect { awakingAbility_id: "hurt-10" } })");
  TileEntity& guard = field.Dummy({10, 10}, Side::Defender);
  TileEntity& enemy = field.Dummy({11.5f, 10});
  field.Put("deaf", guard);
  field.Tick(30);
  EXPECT_TRUE(guard.Status().Busy());

  // The attack takes 100 and the awakening ability, cast within the same call, another 10.
  EXPECT_EQ(field.Attack(enemy, guard, 100), 110);
  field.Tick();
  EXPECT_EQ(EffectsOn(guard), Ids{});
}

// The sleeping ability puts an effect on the guard itself. With such an ability the guard is not
// made busy, so whatever holds it has to come from that effect.
TEST(SleepingGuardEffect, CastsItsSleepingAbilityInPlaceOfALock) {
  EffectField field(R"(
    abilities { id: "doze" targets: AbilityTargets_Self effects_id: "mentored" }
    effects { id: "dozing" sleepingGuardEffect { sleepingAbility_id: "doze" } })");
  TileEntity& guard = field.Dummy({10, 10});
  field.Put("dozing", guard);
  field.Tick(3);
  EXPECT_EQ(EffectsOn(guard), (Ids{"dozing", "mentored"}));
  EXPECT_FALSE(guard.Status().Busy());
}

TEST(SleepingGuardEffect, LetsGoWhenItsTimeRunsOut) {
  EffectField field(kGuards);
  TileEntity& guard = field.Dummy({10, 10});
  field.Put("nap", guard);
  field.Tick(4);
  EXPECT_TRUE(guard.Status().Busy());
  field.Tick();
  EXPECT_FALSE(guard.Status().Busy());
}

TEST(SwitchOwnerEffect, ATowerShootsAtItsOwnSideForAWhile) {
  EffectField field("");
  TileEntity& tower = field.AddBuilding("bolt-tower-1", {10, 10});
  TileEntity& vault = field.AddBuilding("vault-1", {14, 10});
  TileEntity& hacker = field.Dummy({7, 11});
  // Keeps what Put() returned, since Lift() needs it to end the effect early.
  const auto hack = field.Put("borrowed", tower, hacker);
  EXPECT_EQ(tower.Status().GetUserAbilityBusyReason(nullptr), EntityStatusBusyReason::Hacked);
  field.Tick(30);
  EXPECT_GT(HealthLost(vault), 0);
  EXPECT_EQ(HealthLost(hacker), 0);

  field.Lift(hack);
  EXPECT_FALSE(tower.Status().UserAbilityBusy());
  EXPECT_TRUE(field.TickUntil([&] { return HealthLost(hacker) > 0; }, 40));
}

TEST(SwitchOwnerEffect, ADefendingTroopMovesAsAnAttackerMeanwhile) {
  EffectField field("");
  TileEntity& troop = field.Dummy({10, 10}, Side::Defender);
  // The same reference is asked before and after, so the navigation has to follow a change of
  // owner while it exists. A troop with another kind of navigation would make the cast throw.
  const auto& robot = dynamic_cast<RobotNav&>(*troop.Navigation());
  const auto hack = field.Put("borrowed", troop, field.Dummy({20, 10}));
  EXPECT_FALSE(robot.IsDefender());
  field.Lift(hack);
  EXPECT_TRUE(robot.IsDefender());
}

constexpr const char* kReversers = R"(
  effects { id: "twice" timeReverser { recLength: 0.4 recFreq: 10 reverseHealth: true
    reversePos: true ammo: 2 } }
  effects { id: "newest"     timeReverser { recLength: 0.1 recFreq: 10 reverseHealth: true
    ammo: 1 } }
  effects { id: "from-start" timeReverser { recLength: 1e30 recFreq: 10 reverseHealth: true
    ammo: 1 } }
  effects { id: "no-history" timeReverser { recFreq: 10 reverseHealth: true ammo: 1 } }
  effects { id: "no-ammo"    timeReverser { recLength: 1 recFreq: 10 reverseHealth: true } }
  effects { id: "run-out" effectTime { min: 0.5 } timeReverser { recLength: 1
    reverseHealth: true ammo: 1 } })";

// In tick n the bearer has lost 10 n of its health and stands at x = 10 + n.
TileEntity& WearDown(EffectField& field, std::string_view effect) {
  TileEntity& bearer = field.Dummy({10, 10});
  field.Put(effect, bearer);
  for (int tick = 1; tick <= 8; ++tick) {
    field.Attack(bearer, bearer, 10);
    bearer.Position().Translate({1, 0, 0});
    field.Tick();
  }
  return bearer;
}

TEST(TimeReverserEffect, GoesBackAsFarAsItsHistory) {
  // A health of 1000 - 10 n names the tick that was restored: 940 is tick 6, 920 the latest, tick
  // 8, and 990 the first. The last three have no history, no ammunition or no time left, as
  // "run-out" ends after five ticks; their bearer dies.
  const std::pair<const char*, float> kCases[] = {
      {"twice", 940},    {"newest", 920}, {"from-start", 990},
      {"no-history", 0}, {"no-ammo", 0},  {"run-out", 0},
  };
  for (const auto& [effect, health] : kCases) {
    SCOPED_TRACE(effect);
    EffectField field(kReversers);
    TileEntity& bearer = WearDown(field, effect);
    field.Attack(bearer, bearer, 5000);
    EXPECT_EQ(bearer.Status().Health(), health);
    EXPECT_EQ(bearer.IsRemoved(), health == 0);
  }
}

TEST(TimeReverserEffect, PutsOutFiresAndWorksAsOftenAsItHasAmmo) {
  EffectField field(kReversers);
  TileEntity& bearer = WearDown(field, "twice");
  field.Put("burning", bearer);
  field.Attack(bearer, bearer, 910);  // 10 of 990 is still more than 1 %
  EXPECT_EQ(bearer.Status().Health(), 10);
  // Leaves 9 health. The rewind thus comes at a low remainder and does not wait for a deadly blow;
  // x = 16 is where the bearer stood in tick 6, the one with 940 health.
  field.Attack(bearer, bearer, 1);
  EXPECT_EQ(bearer.CenterPosition().x, 16);

  // The fire is gone after this tick, while the reverser stays for its second and last use.
  field.Tick();
  EXPECT_EQ(EffectsOn(bearer), Ids{"twice"});
  field.Attack(bearer, bearer, 5000);
  EXPECT_EQ(bearer.Status().Health(), 940);
  field.Attack(bearer, bearer, 5000);
  EXPECT_TRUE(bearer.IsRemoved());
}

TEST(TimeReverserEffect, RewindsOnceWhenTheHealthCannotComeBack) {
  EffectField field(kReversers);
  TileEntity& bearer = WearDown(field, "twice");
  // The maximum falls to 5, so the recorded 940 cannot be restored. The place still goes back to
  // that of tick 6, and the call must come to an end with the health at 5.
  bearer.Status().AddMaxhealth(-995);
  EXPECT_EQ(bearer.Status().Health(), 5);
  EXPECT_EQ(bearer.CenterPosition().x, 16);
}

TEST(TimeReverserEffect, TheUsersTroopRecordsDuringItsEntranceAsInTheReplay) {
  for (const bool isUsers : {true, false}) {
    EffectField field(kReversers);
    if (isUsers) field.SignIn(Side::Attacker);
    TileEntity& bearer = field.Dummy({10, 10});
    field.Put("from-start", bearer);
    field.Tick(2);
    bearer.AddEffectAddedTag("entering");
    field.Tick(2);
    // Health drops to 700 during the entrance. A history that began afresh afterwards would bring
    // back 700; 1000 shows that the records from before are kept, whether or not the troop is the
    // user's.
    field.Attack(bearer, bearer, 300);
    bearer.RemoveEffectAddedTag("entering");
    field.Tick();

    field.Attack(bearer, bearer, 5000);
    EXPECT_EQ(bearer.Status().Health(), 1000) << isUsers;
  }
}

TEST(TimeReverserEffect, EndsTheFlightOfAJet) {
  EffectField field("");
  field.AddBuilding("castle-1", {20, 20});
  TileEntity& jet = field.AddTroop("lum-kestrel-1", {10, 20});
  field.Put("second-chance", jet);
  // A tick on the ground before take-off gives the history a moment at the starting place, to
  // which the jet returns.
  field.Tick();
  jet.Technique()->StartTechnique(22, 22);
  field.Tick(10);
  ASSERT_TRUE(jet.Technique()->TechniqueIsInProgress());

  field.Attack(jet, jet, 5000);
  EXPECT_FALSE(jet.Technique()->TechniqueIsInProgress());
  // Compares the place on the ground only and leaves the height out.
  EXPECT_EQ(ToVector2(jet.CenterPosition()), (Vector2{10, 20}));
}

TEST(FallOverEffect, SlidesLiesAndGetsUp) {
  EffectField field("");
  TileEntity& bearer = field.Dummy({10, 10});
  bearer.Effects().AddEffect(field.World().New<FallOverEffect>(Vector3{3.5f, 0, 0}));
  field.Tick(20);
  // A speed of 3.5 tiles a second gives 0.35 in the first tick, and the speed drops by 1 with each
  // tick: 0.8 tiles in all. By now the slide is long over and the bearer faces downwards.
  EXPECT_FLOAT_EQ(bearer.CenterPosition().x, 10 + 0.35f + 0.25f + 0.15f + 0.05f);
  EXPECT_LT(bearer.Position().Facing().z, -0.9f);

  field.Tick(6);  // four ticks of falling, twenty of lying, two of getting up
  EXPECT_NEAR(bearer.Position().Facing().x, 1, 0.001);
  EXPECT_TRUE(bearer.Status().Busy());
  // Upright after 26 ticks but still busy; the tick after that sets it free.
  field.Tick();
  EXPECT_FALSE(bearer.Status().Busy());
}

TEST(JumpingEffect, RisesAndLandsNearThePoint) {
  EffectField field("");
  TileEntity& bearer = field.AddTroop("lum-beacon-1", {10, 10});  // 3 tiles a second in the air
  bearer.Effects().AddEffect(field.World().New<JumpingEffect>(Vector3{13, 10, 0}));
  field.Tick(8);  // of the 2.5 tiles to the top
  EXPECT_NEAR(bearer.CenterPosition().z, 1.92, 0.01);
  EXPECT_FALSE(bearer.Position().Collidable());

  // The whole jump takes at most 17 ticks. The landing may miss the point by a quarter of a tile,
  // but the height has to be exactly 0 again and the collider restored.
  ASSERT_TRUE(field.TickUntil([&] { return !bearer.Status().Busy(); }, 9));
  EXPECT_NEAR(bearer.CenterPosition().x, 13, 0.25);
  EXPECT_EQ(bearer.CenterPosition().z, 0);
  EXPECT_TRUE(bearer.Position().Collidable());
}

TEST(EntityMinion, SleepsWhileItTravelsAndGetsReady) {
  const struct {
    float distance, speed, activation;
    int ticks;
  } kCases[] = {{3, 4, 0.5f, 13}, {0, 4, 0.25f, 3}, {3, 0, 0.25f, 3}, {0, 4, 0, 0}};
  // Travel and activation add up: 3 / 4 + 0.5 = 1.25 seconds, 13 ticks. No distance or no speed
  // means no travel, which leaves 0.25, three ticks. With neither, the minion is targetable before
  // the first tick.
  for (const auto& test : kCases) {
    EffectField field("");
    TileEntity& minion = field.Dummy({10, 10});
    minion.Add<EntityMinion>(Vector3{10 - test.distance, 10, 0}, test.speed, test.activation);
    ASSERT_TRUE(field.TickUntil([&] { return minion.Targetable(); }, 100));
    EXPECT_EQ(field.World().TickNumber(), test.ticks);
  }
}

}  // namespace
}  // namespace vorn
