/*
 * Checks the techniques that a unit can be ordered to perform: what they cost, when they begin,
 * and how they take over the unit and give it back. Starting one replaces the unit's navigation,
 * stops its automatic casting and marks a technique as active in the world; its end must undo all
 * three, even if the unit dies. A field supplies the hero, the technique "move" and the ability
 * "blow" whose damage is measured. The last test covers boosts, which cast an ability without a
 * technique.
 */
#include "sim/combat/entity_technique.h"

#include <gtest/gtest.h>

#include <vector>

#include "records/config/combat.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/battle_boosts.h"
#include "sim/movement/techniques/technique_field.h"
#include "sim/movement/techniques/technique_navigation.h"
#include "sim/movement/units/entity_form_change.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

// One shot from where it stands, over after a second.
const std::string kOneShot = Kind("Gunner", "numHits: 1 delayAfterFiring: 1");
const std::string kHundred = "damage { min: 100 max: 100 }";

TEST(EntityTechnique, CostsMoreWithEveryUseUntilNoneIsLeft) {
  TechniqueField field("techniqueCost: 4 addedCost: 2 maxNumUses: 3" + kOneShot, kHundred);
  field.AddHero({10, 10});
  field.AddHut({20, 10});
  const EntityTechnique& technique = field.Technique();
  // The cost is 4 plus 2 for each earlier use. While a use is running, even 99 mana does not allow
  // another, so every round has to be played to its end before the next price holds.
  for (const int cost : {4, 6, 8}) {
    EXPECT_EQ(technique.GetManaCost("move"), cost);
    EXPECT_FALSE(technique.CanDoTechnique(cost - 1, "move"));
    EXPECT_TRUE(technique.CanDoTechnique(cost, "move"));
    field.Start({20, 10});
    EXPECT_FALSE(technique.CanDoTechnique(99, "move"));
    ASSERT_TRUE(field.TickToItsEnd());
  }
  EXPECT_FALSE(technique.HasUsesRemaining("move"));
  EXPECT_FALSE(technique.CanDoTechnique(99, "move"));
  EXPECT_EQ(technique.GetManaCost("unknown"), 0);
  EXPECT_FALSE(field.Technique().SetCurrentTechnique("unknown"));
}

TEST(EntityTechnique, TakesOverTheUnitAndHandsItBack) {
  TechniqueField field(
      R"(changeForm_id: "to-vehicle" transformedForm: TransformedFormType_Alt2
         techniqueLevels { level: 2 modifier { damageMultiplier: 1.5 } })" +
          kOneShot,
      kHundred);
  TileEntity& hero = field.AddHero({10, 10});
  const TileEntity& target = field.AddHut({20, 10});
  const EntityNavigation* own = hero.Navigation();
  using Form = config::TransformedFormType;
  std::vector<Form> forms;
  const Subscription onChanged = hero.FormChange()->changedForm.Subscribe(
      [&](const FormChange& change, float) { forms.push_back(change.toForm); });

  field.Technique().SetTechniqueLevel(2);
  field.Start({20, 10});
  EXPECT_EQ(hero.Navigation(), field.Technique().GetNavigation());
  EXPECT_FALSE(hero.Abilities().canAutoCast);
  EXPECT_TRUE(field.World().IsTechniqueActive());

  ASSERT_TRUE(field.TickToItsEnd());
  // 100 from the blow times the 1.5 of level 2, which is why the level is set before the start.
  EXPECT_EQ(HealthLost(target), 150);
  EXPECT_EQ(hero.Navigation(), own);
  EXPECT_TRUE(hero.Abilities().canAutoCast);
  EXPECT_FALSE(field.World().IsTechniqueActive());
  EXPECT_EQ(forms, (std::vector{Form::Alt2, Form::Main}));
}

TEST(EntityTechnique, HandsBackTheUnitsOwnNavigationAfterASecondStart) {
  TechniqueField field(kOneShot, kHundred);
  const TileEntity& hero = field.AddHero({10, 10});
  field.AddHut({20, 10});
  const EntityNavigation* own = hero.Navigation();
  field.Start({20, 10});
  // The technique's navigation is already in place here. If the second start saved that as the
  // unit's own, the hero would never get its real one back.
  field.Start({20, 10});
  ASSERT_TRUE(field.TickToItsEnd());
  EXPECT_EQ(hero.Navigation(), own);
  EXPECT_TRUE(hero.Abilities().canAutoCast);
}

// A unit without navigation must end with a null pointer again, not with one to the technique's.
// The 10 ticks outlast the mode of 0.25 s, and 300 is three blows of 100.
TEST(EntityTechnique, LeavesNoNavigationOnAUnitThatHadNone) {
  TechniqueField field(Kind("Mode", "modeTime: 0.25"), kHundred, R"(
      troopUpgradePaths { id: "turret" troopIdentity_id: "figure" techniques_id: "move" }
      troops { id: "turret" troopUpgradePath_id: "turret" base_entity { hp: 1 } })");
  const TileEntity& turret = field.AddTroop("turret", {10, 10});
  const TileEntity& target = field.AddHut({20, 10});
  turret.Technique()->StartTechnique(20, 10);
  field.Tick(10);
  EXPECT_EQ(turret.Navigation(), nullptr);
  EXPECT_EQ(HealthLost(target), 300);
}

TEST(EntityTechnique, OneOfNoKindDoesNothingAndBlocksNothing) {
  TechniqueField field("", kHundred);
  field.AddHero({10, 10});
  field.Start({20, 10});
  EXPECT_FALSE(field.Technique().TechniqueIsInProgress());
  EXPECT_TRUE(field.Technique().CanDoTechnique(0, "move"));
}

TEST(EntityTechnique, EndsWithItsUnit) {
  TechniqueField field(kOneShot, kHundred);
  TileEntity& hero = field.AddHero({10, 10});
  field.Start({20, 10});
  hero.Status().SetHealth(0);
  // The shot alone would keep the technique going for more than a second, so after one tick only
  // the death can have ended it.
  field.Tick();
  EXPECT_FALSE(field.World().IsTechniqueActive());
}

// The cast of 0.45 s fills 5 ticks and the technique begins in the sixth, when the shout has taken
// 7. If the cast is cancelled, or the hut is on the hero's own side and gives no target, it begins
// in the next tick without that damage. Until then a cast counts as in progress and the technique
// does not.
TEST(EntityTechnique, BeginsWhenItsPreCastIsOverOneWayOrAnother) {
  enum class PreCast { Completes, IsCancelled, FindsNoTarget };
  const struct {
    PreCast preCast;
    int ticksUntilItBegins;
    float healthLost;
  } cases[] = {
      {PreCast::Completes, 6, 7}, {PreCast::IsCancelled, 1, 0}, {PreCast::FindsNoTarget, 1, 0}};
  for (const auto& c : cases) {
    SCOPED_TRACE(static_cast<int>(c.preCast));
    TechniqueField field(R"(abilityToPreCast_id: "shout")" + kOneShot, kHundred,
                         R"(abilities { id: "shout" castTime: 0.45 damage { min: 7 max: 7 } })");
    const TileEntity& hero = field.AddHero({10, 10});
    const TileEntity& hut = field.AddHut(
        {20, 10}, c.preCast == PreCast::FindsNoTarget ? Side::Attacker : Side::Defender);
    field.Technique().StartTechnique(20, 10);
    if (c.preCast == PreCast::IsCancelled) hero.Abilities().CancelCurrent();
    field.Tick(c.ticksUntilItBegins - 1);
    EXPECT_TRUE(field.Technique().CastInProgress());
    EXPECT_FALSE(field.Technique().TechniqueIsInProgress());
    field.Tick();
    EXPECT_TRUE(field.Technique().TechniqueIsInProgress());
    EXPECT_EQ(HealthLost(hut), c.healthLost);
  }
}

// The hut at x = 30 is nearer to the chosen point than the one at 14, so it is the target. With a
// dummy on the point, the dummy is the target at first, and the hut takes its place at the end.
// The fence and the hero's own post are closer but must be passed over.
TEST(EntityTechnique, KeepsItsTargetOrARealEnemyBesideADummy) {
  for (const bool atDummy : {false, true}) {
    TechniqueField field("keepTargetAfterTechnique: true" + kOneShot, "");
    const TileEntity& hero = field.AddHero({10, 10});
    field.AddHut({14, 10});
    const TileEntity& far = field.AddHut({30, 10});
    if (atDummy) {
      field.AddTroop("target-dummy-1", {26.5f, 10.5f}, Side::Defender);
      field.AddFence({27, 10});
      field.AddPost({25.5f, 10.5f}, Side::Attacker);
    }
    field.Start({26.5f, 10.5f});
    EXPECT_EQ(hero.TargetEntity() == &far, !atDummy);
    ASSERT_TRUE(field.TickToItsEnd());
    EXPECT_EQ(hero.TargetEntity(), &far);
    EXPECT_TRUE(hero.Navigation()->IsCurrentTargetHighPriority());
  }
}

TEST(EntityTechnique, TurnsAfterItsTargetWhenTheTechniqueSaysSo) {
  for (const bool turns : {true, false}) {
    TechniqueField field((turns ? "turnToFaceTarget: true" : "") + kOneShot, "");
    const TileEntity& hero = field.AddHero({10, 10});
    TileEntity& target = field.AddPost({15, 10});
    const Vector3 before = hero.Position().Facing();
    field.Start({15, 10});
    EXPECT_EQ(hero.Position().Facing(), (turns ? Vector3{1, 0, 0} : before));
    // The target moves from the hero's right to straight above it, so a technique that turns must
    // follow within a tick.
    target.Position().SetCenterPosition({10, 15, 0});
    field.Tick();
    EXPECT_EQ(hero.Position().Facing(), (turns ? Vector3{0, 1, 0} : before));
  }
}

TEST(EntityTechnique, SendsAllTechniquesOfACombinerToRest) {
  const struct {
    const char* used;
    const char* other;
    int usedTicks, otherTicks;
  } cases[] = {
      {"undertow", "rampage", 80, 50},    // the game's five seconds
      {"rampage", "undertow", 150, 100},  // as long as the mode lasts
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.used);
    TestWorld field;
    const auto* level = field.data->GetCombinerLevelTemplateById("vor-nadir-3-1");
    EntityTechnique& technique = *field.Add(level, {10, 10}, Side::Attacker).Technique();
    field.AddBuilding("castle-1", {14, 10});
    field.AddBuilding("castle-1", {14, 20});
    field.Tick(50);  // it arrives
    ASSERT_TRUE(technique.SetCurrentTechnique(c.used));
    technique.StartTechnique(15, 11);
    field.Tick(25);
    // The value falls from 1 to 0 over the rest time. After 25 ticks, undertow stands at 1 - 25 /
    // 80 = 0.6875 and rampage at 1 - 25 / 50 = 0.5.
    EXPECT_NEAR(technique.GetCooldownPercent(c.used), 1 - 25.0 / c.usedTicks, 1e-4);
    EXPECT_NEAR(technique.GetCooldownPercent(c.other), 1 - 25.0 / c.otherTicks, 1e-4);
    // Stops 2 ticks before the rest of the used technique is over, at tick 78 for undertow; the 3
    // ticks below lead just past its end. The other one has long been ready.
    field.Tick(c.usedTicks - 25 - 2);
    EXPECT_FALSE(technique.CanDoTechnique(99, c.used));
    EXPECT_TRUE(technique.CanDoTechnique(99, c.other));
    field.Tick(3);
    EXPECT_TRUE(technique.CanDoTechnique(99, c.used));
  }
}

TEST(BattleBoost, HitsThoseWhomItNamedBeforehand) {
  TechniqueField field("", "areaRange { max: 2 }" + kHundred,
                       R"(boosts { id: "spell" ability_id: "blow" })");
  TileEntity& near = field.AddHut({12, 10});
  const TileEntity& far = field.AddHut({20, 10});
  const TileEntity& own = field.AddPost({9, 10}, Side::Attacker);
  const config::BattleBoost& boost = *field.data->GetBoostById("spell");
  TileEntity& player = field.World().OffensiveOwner()->Entity();
  CastData& cast = CastData::Create(player, &player, {10, 10, 0});

  // The area of 2 tiles lies around (10, 10), not around the player's entity. It takes in the hut
  // at 12; the post is closer but on the player's own side. The list is made before the cast, and
  // the blow then lands without a tick.
  EXPECT_EQ(FindEligibleBoostTargets(cast, boost), std::vector{&near});
  CastBattleBoost(cast, boost);
  EXPECT_EQ(HealthLost(near), 100);
  EXPECT_EQ(HealthLost(far), 0);
  EXPECT_EQ(HealthLost(own), 0);
}

}  // namespace
}  // namespace vorn
