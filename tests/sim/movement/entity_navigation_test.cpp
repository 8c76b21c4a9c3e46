/*
 * Checks how a troop's movement component walks, picks targets and reports its place to views. A
 * fixture supplies a small world whose building, troop and ability templates are told apart by one
 * trait at a time, so a changed choice points to a single rule. Tests place buildings around a
 * troop at (10.5, 10.5), then call the component directly; the last one also needs a world tick,
 * because views blend two ticked states.
 */
#include "sim/movement/entity_navigation.h"

#include "records/config/combat.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/plain_units.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

class EntityNavigationTest : public testing::Test {
 protected:
  // The middle of tile (10, 10), so a one-tile building at (15, 10) is exactly 5 away and scores
  // can be worked out by hand.
  EntityNavigation& Seeker(std::string_view id = "walker") {
    return field.AddTroop(id, {10.5f, 10.5f}).Add<EntityNavigation>();
  }
  const config::AbilityTemplate* Ability(std::string_view id) {
    return field.data->GetAbilityById(id);
  }

  TestWorld field{PlainUnits() + PlainBuilding{.threat = 8}.Named("lure") +
                  PlainBuilding{.common = R"(tags: "sweet")"}.Named("sweet") +
                  PlainTroop{.line = "speed: 1.2345"}.Named("ambler") + R"(
      abilities { id: "fond" preferences: "sweet" }
      abilities { id: "cruel" damagedTargetBias: 4 }
      abilities { id: "fond-and-cruel" preferences: "sweet" damagedTargetBias: 4 }
      abilities { id: "blind-nearby" range { min: 5 max: 9 } }
      abilities { id: "picky" targetableFlags: "nothing" })"};
};

TEST_F(EntityNavigationTest, WalksInRoundedStepsAndStopsWithinItsRadius) {
  EntityNavigation& nav = Seeker("ambler");
  nav.SetTravelTarget({11, 10.5f, 0});
  EXPECT_EQ(nav.Position().Facing(), (Vector3{1, 0, 0}));
  nav.ApplyNavigation(0.1f);
  // The step 1.2345 * 0.1 = 0.12345 is cut to three decimals, and the reported speed follows from
  // the rounded step: 0.123 / 0.1 = 1.23.
  EXPECT_EQ(nav.velocity, (Vector3{0.123f, 0, 0}));
  EXPECT_FLOAT_EQ(nav.CalculateSpeedInUnitsPerSecond(), 1.23f);

  for (int i = 0; i < 5; ++i) nav.ApplyNavigation(0.1f);
  EXPECT_FALSE(nav.Travelling());
  EXPECT_EQ(nav.CenterPosition().x, 10.86f);  // three steps, each to two decimals
  EXPECT_EQ(nav.velocity, Vector3{});
}

TEST_F(EntityNavigationTest, EachSpeedEffectCountsOnce) {
  EntityNavigation& nav = Seeker();
  // Two effects share the multiplier 1.5, so removing the one that was not applied shows that
  // effects are matched by identity and not by value.
  config::SpeedEffect haste, neverApplied, standstill;
  haste.walkSpeedMulti = neverApplied.walkSpeedMulti = 1.5f;
  standstill.walkSpeedMulti = 0;
  for (const auto* effect : {&haste, &haste, &standstill}) nav.ApplySpeedEffect(effect);
  nav.RemoveSpeedEffect(&neverApplied);
  // 2 * 1.5 = 3: the second haste adds nothing, and a multiplier of 0 does not bring the troop to
  // a halt.
  EXPECT_EQ(nav.WalkSpeed(), 3);
  for (const auto* effect : {&haste, &haste, &standstill}) nav.RemoveSpeedEffect(effect);
  EXPECT_EQ(nav.WalkSpeed(), 2);
}

TEST_F(EntityNavigationTest, RanksTargetsBySquaredDistanceThreatAndPreference) {
  EntityNavigation& nav = Seeker();
  TileEntity& brick = field.AddBuilding("brick", {11, 10});
  TileEntity& west = field.AddBuilding("post", {5, 10});  // 25 - 0.25
  TileEntity& east = field.AddBuilding("post", {15, 10});
  TileEntity& sweet = field.AddBuilding("sweet", {30, 30});
  const auto* plain = Ability("walker");

  EXPECT_EQ(nav.FindTargetForAbility(plain), &east);  // the newer of two equals
  // The brick is one tile away but counts as a target only when walls are asked for.
  EXPECT_EQ(nav.FindTargetForAbility(plain, {.wallsAreAThreat = true}), &brick);
  TileEntity* const excluded[] = {&east};
  EXPECT_EQ(nav.FindTargetForAbility(plain, {.toExclude = excluded}), &west);
  nav.velocity = {-3, 0, 0};
  // One second ahead at -3 puts the troop at x = 7.5, which is 2 from the west post and 8 from the
  // east one.
  EXPECT_EQ(nav.FindTargetForAbility(plain, {.lookAhead = 1}), &west);
  EXPECT_EQ(nav.FindTargetForAbility(plain, {.focusPosition = Vector3{28, 28, 0}}), &sweet);
  EXPECT_EQ(nav.FindTargetForAbility(Ability("fond")), &sweet);

  // The limit is on the score, which threat lowers.
  EXPECT_EQ(nav.FindTargetForAbility(plain, {.overrideRangeSq = 24.5f}), nullptr);
  TileEntity& lure = field.AddBuilding("lure", {11, 15});  // 26 - 2
  // A threat of 8 takes 2 off, so 24 passes the limit of 24.5, while the posts at 24.75 do not.
  EXPECT_EQ(nav.FindTargetForAbility(plain, {.overrideRangeSq = 24.5f}), &lure);

  const std::vector<std::string> none, sweets{"sweet"};
  nav.SetOverridePreferences(&sweets);
  EXPECT_EQ(nav.FindTargetForAbility(plain), &sweet);
  nav.SetOverridePreferences(&none);
  // An empty override list leaves the ability's own preferences in force.
  EXPECT_EQ(nav.FindTargetForAbility(Ability("fond")), &sweet);
}

TEST_F(EntityNavigationTest, ABiasForTheDamagedNeverTakesAPreferredTarget) {
  EntityNavigation& nav = Seeker();
  field.AddBuilding("sweet", {13, 10});
  TileEntity& hurt = field.AddBuilding("post", {5, 10});
  // The sweet is nearer, at 3 tiles against 5, yet the bias rules it out as a preferred target,
  // even while the post is undamaged.
  EXPECT_EQ(nav.FindTargetForAbility(Ability("fond-and-cruel")), &hurt);
  EXPECT_NE(nav.FindTargetForAbility(Ability("cruel")), &hurt);
  hurt.Status().SetHealth(50);  // three tiles nearer
  EXPECT_EQ(nav.FindTargetForAbility(Ability("cruel")), &hurt);
}

TEST_F(EntityNavigationTest, FallsBackOnItsOtherAbilities) {
  EntityNavigation& nav = Seeker();
  // With nothing to aim at, the result still carries the ability that was asked for.
  EXPECT_EQ(nav.FindTarget(Ability("picky")).ability, Ability("picky"));
  TileEntity& post = field.AddBuilding("post", {12, 10});
  // One may target nothing, and the other has a minimum range of 5 while the post is 2 away.
  for (const auto* useless : {Ability("picky"), Ability("blind-nearby")}) {
    nav.FindAndSetTargetNav(useless, false);
    EXPECT_EQ(nav.TargetEntity(), &post);
    EXPECT_EQ(nav.TargetingAbility(), Ability("walker"));
  }
}

TEST_F(EntityNavigationTest, ASoftChangeYieldsToAHighPriorityTargetWhileItStands) {
  EntityNavigation& nav = Seeker();
  TileEntity& first = field.AddBuilding("post", {12, 10});
  TileEntity& second = field.AddBuilding("post", {14, 10});
  nav.SetTargetEntity(&first, false, /*highPriority=*/true);
  nav.SetTargetEntity(&second, /*soft=*/true);
  EXPECT_EQ(nav.TargetEntity(), &first);
  // At zero health the first target no longer blocks a soft change, and its priority is not passed
  // on to the second.
  first.Status().SetHealth(0);
  nav.SetTargetEntity(&second, /*soft=*/true);
  EXPECT_EQ(nav.TargetEntity(), &second);
  EXPECT_FALSE(nav.IsCurrentTargetHighPriority());
}

TEST_F(EntityNavigationTest, ViewsSeeItBetweenTwoTicks) {
  EntityNavigation& nav = Seeker();
  field.Tick();                         // facing -y
  nav.SetTravelTarget({20, 10.5f, 0});  // facing +x
  field.host.appTime = [] { return 0.05f; };
  // Half a tick at speed 2 adds 0.1 to x. View coordinates have the height in the middle, and the
  // facing is halfway between the two.
  EXPECT_TRUE(IsNear(nav.GetProjectedViewPosition(), {10.6f, 0, 10.5f}));
  EXPECT_TRUE(
      IsNear(nav.GetProjectedViewOrientation() * kViewForward, Normalized(Vector3{1, 0, -1})));
}

}  // namespace
}  // namespace vorn
