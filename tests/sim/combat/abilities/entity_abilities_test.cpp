/*
 * Checks how a caster picks an ability, which targets it accepts and how far it reaches, and how a
 * use runs, is kept or is broken off. Most tests describe abilities as text records for a
 * FiringRange, point the caster at the post with Aim(), then tick and look at health or the active
 * state. A tick is a tenth of a second, so a cast time of 0.15 runs out in the second tick. Caster
 * and post are created when first asked for: without Aim() or another call that needs it, no post
 * stands in the world.
 */
#include "sim/combat/abilities/entity_abilities.h"

#include <gtest/gtest.h>

#include "sim/combat/abilities/firing_range.h"

namespace vorn {
namespace {

TEST(EntityAbilities, TheBestIsThePrimaryOneUnlessAnotherIsReadySooner) {
  FiringRange range(R"(
      abilities { id: "a" range { max: 8 } cooldown: 20 tags: AbilityTag_Primary }
      abilities { id: "b" range { max: 6 } cooldown: 30 tags: AbilityTag_Primary }
      abilities { id: "c" range { max: 1 } })",
                    "'a', 'unknown', 'b', 'c'");
  EntityAbilities& abilities = range.Abilities();
  // Doubles the ranges to 16, 12 and 2. PrimaryRange() is that of "b" alone, while the pathfinding
  // range comes from "a", the longest. The unknown id in the list is passed over.
  abilities.rangeMultiplier = 2;
  EXPECT_EQ(abilities.PrimaryAbility()->id, "b");
  EXPECT_EQ(abilities.PrimaryRange(), 12);
  EXPECT_EQ(abilities.GetBestAbilityToUseRightNow()->id, "b");
  EXPECT_EQ(abilities.GetPathfindingRange(), 16);

  // The outlines are 3 tiles apart, so "c" with its 2 is not used. It is then the one ability
  // without a running cooldown, and the pathfinding range shrinks to its 2.
  range.Aim();
  range.Tick();  // uses both that reach
  EXPECT_EQ(abilities.GetBestAbilityToUseRightNow()->id, "c");
  EXPECT_EQ(abilities.GetPathfindingRange(), 2);
}

TEST(EntityAbilities, RangesGoFromOutlineToOutline) {
  using enum RangeDetails;
  // Both limits are inclusive, as the gap is exactly 3. `atLeast` lifts a shorter maximum, 2.9 to
  // 3, and -1 leaves it alone. The two rules part over a maximum of 0, which only the unified one
  // lifts to 4; an ability without any range stays too far away under both.
  const struct {
    const char* range;
    float atLeast;
    RangeDetails byOldRule, unified;
  } cases[] = {
      {"range { max: 3 }", -1, InRange, InRange},
      {"range { max: 2.9 }", -1, TooFarAway, TooFarAway},
      {"range { max: 2.9 }", 3, InRange, InRange},
      {"range { min: 3 max: 9 }", -1, InRange, InRange},
      {"range { min: 3.1 max: 9 }", -1, TooClose, TooClose},
      {"range { max: 0 }", 4, TooFarAway, InRange},
      {"", 4, TooFarAway, TooFarAway},
  };
  for (const auto& one : cases) {
    for (const bool unified : {false, true}) {
      FiringRange range(fmt::format("abilities {{ id: 'a' {} }}", one.range));
      range.SetFeature(ClientFeatureType::UnifiedRangeCheck, unified);
      EXPECT_EQ(range.Abilities().IsTargetInRangeForAbility(&range.Post(), &range.Ability("a"),
                                                            TooFarAway, one.atLeast),
                unified ? one.unified : one.byOldRule)
          << one.range;
    }
  }
}

TEST(EntityAbilities, ABuildingIsInSightWhenOneOfItsCornersIs) {
  FiringRange range(R"(
      abilities { id: "a" range { max: 9 } requiresLineOfSight: true cooldown: 9 }
      buildings { id: "stub" buildingUpgradePath_id: "wall" width: 1 height: 1 base_entity { hp: 10 } })",
                    "'a'");
  range.Aim();
  range.AddBuilding("stub", {14, 11});
  Vector3 offset;
  const Subscription watching = range.Abilities().casted.Subscribe(
      [&](auto&, const CastData& cast) { offset = cast.targetOffset; });
  range.Tick();
  // The post's centre is (16, 11), so the cast goes to its corner at (15, 10). A line there from
  // the caster's centre (11, 11) is at y = 10.25 when it meets x = 14, beside the wall that begins
  // at y = 11. The second wall closes that gap.
  EXPECT_EQ(offset, (Vector3{-1, -1, 0}));

  range.AddBuilding("stub", {14, 10});
  EXPECT_FALSE(
      range.Abilities().IsTargetInRangeForAbility(&range.Post(), &range.Ability("a"), true));
}

TEST(EntityAbilities, TargetsGoBySideTagsAndTargetability) {
  // `accepted` lists names in the order of `candidates`. Range plays no part here. In the last
  // case the caster counts as one of the defenders, so its former friend becomes the enemy, and it
  // no longer accepts itself.
  const struct {
    const char* fields;
    bool hacked;
    const char* accepted;
  } cases[] = {
      {"", false, "post wall "},
      {"targets: AbilityTargets_Friendly", false, "friend "},
      {"targets: [AbilityTargets_Self, AbilityTargets_Enemy]", false, "self post wall "},
      {"targetableFlags: ['air', 'wall']", false, "wall "},
      {"nonTargetableFlags: 'wall'", false, "post "},
      {"tags: AbilityTag_IgnoresTargetable", false, "post wall hidden "},
      {"targets: [AbilityTargets_Self, AbilityTargets_Enemy]", true, "friend "},
  };
  for (const auto& one : cases) {
    FiringRange range(fmt::format("abilities {{ id: 'a' {} }}", one.fields));
    TileEntity& hidden = range.AddBuilding("post", {20, 20});
    hidden.Status().ReleaseTargetable();
    const std::pair<std::string, TileEntity*> candidates[] = {
        {"self", &range.Caster()}, {"friend", &range.AddBuilding("post", {10, 20}, Side::Attacker)},
        {"post", &range.Post()},   {"wall", &range.AddBuilding("wall-1", {15, 20})},
        {"hidden", &hidden},       {"nobody", nullptr}};
    if (one.hacked) range.Caster().SetAssumedOwner(hidden.Owner());

    std::string accepted;
    for (const auto& [name, entity] : candidates) {
      if (range.Abilities().CanCastToTarget(entity, &range.Ability("a"))) accepted += name + " ";
    }
    EXPECT_EQ(accepted, one.accepted) << one.fields;
  }
}

TEST(EntityAbilities, TheLastCandidateIsUsedWhateverItDrawsButItDraws) {
  FiringRange range(R"(
      abilities { id: "never" range { max: 5 } castTime: 1 chanceToChoose: 0 }
      abilities { id: "rare" range { max: 5 } castTime: 1 chanceToChoose: 0.00001 })",
                    "'never', 'rare'");
  range.Aim();
  // Two candidates cost one draw: the ability with a chance of 0 takes none, and the last takes
  // one although its result changes nothing. Choosing rightly with another number of draws still
  // fails.
  const uint32_t draws = range.World().RandomDrawCount();
  range.Tick();
  EXPECT_EQ(range.Abilities().GetActiveState()->Ability().id, "rare");
  EXPECT_EQ(range.World().RandomDrawCount(), draws + 1);
}

TEST(EntityAbilities, AnAbilityInUseKeepsItsTargetOutToTheOuterRange) {
  FiringRange range(R"(abilities {
      id: "a" range { max: 3 } outerMaxRange: 5 castTime: 0.15 damage { min: 1 } })",
                    "'a'");
  range.Aim();
  range.Tick();
  // The gap is now 5, beyond the range of 3 but just within the outer one. New uses keep starting
  // there, one hit in two ticks, until the cancel; from then on the target has to come within 3
  // again.
  range.Post().Position().SetTopLeftPosition({17, 10, 0});
  EXPECT_EQ(range.HitsIn(5), (std::vector{1, 3, 5}));
  range.Abilities().CancelCurrent();
  EXPECT_TRUE(range.HitsIn(5).empty());
}

TEST(EntityAbilities, ATroopMeetsAnEnemyUnitWithItsDefensiveAbilities) {
  for (const bool defendersMelee : {true, false}) {
    TestWorld field(R"(
        abilities { id: "siege" range { max: 5 } castTime: 1 }
        abilities { id: "duel" range { max: 5 } castTime: 1 }
        entityCombatAbilitiesTemplates { id: "sapper" abilities_id: "siege" }
        troopUpgradePaths {
          id: "sapper" troopIdentity_id: "lum-vanguard" combatAbilities_id: "sapper"
          abilitiesVsEnemyTroops_id: "duel"
        }
        troops { id: "sapper" troopUpgradePath_id: "sapper" base_entity { hp: 100 } })");
    // Both abilities have the same range and cast time, so nothing but this switch decides between
    // them.
    field.features.Battle_DefendersMelee = defendersMelee;
    TileEntity& troop = field.AddTroop("sapper", {5, 5});
    troop.Add<EntityNavigation>().SetTargetEntity(
        &field.AddTroop("sapper", {7, 5}, Side::Defender));
    field.Tick();
    EXPECT_EQ(troop.Abilities().GetActiveState()->Ability().id, defendersMelee ? "duel" : "siege");
  }
}

TEST(EntityAbilities, AOneTimeCastReportsHowItEndedAndLeaves) {
  FiringRange range("abilities { id: 'a' castTime: 0.15 postCastTime: 0.15 damage { min: 1 } }");
  EntityAbilities& abilities = range.Abilities();
  std::string told;
  const auto cast = [&] {
    abilities.CastCustomAbility(
        range.Ability("a"), range.AtPost(), [&] { told += "done "; },
        [&] { told += "cancelled "; });
  };
  cast();
  // The hit falls due after 0.15 and the end after 0.3, which is reported a tick later than these
  // three. Hence nothing is told yet.
  EXPECT_EQ(range.HitsIn(3), std::vector{2});
  EXPECT_EQ(told, "");
  range.Tick();
  cast();
  abilities.ResetState();
  EXPECT_EQ(told, "done cancelled ");
  EXPECT_FALSE(abilities.HasAbilities());

  cast();
  cast();  // takes the place of the one before
  EXPECT_EQ(told, "done cancelled cancelled ");
  EXPECT_EQ(abilities.AbilityStates().size(), 1u);
}

TEST(EntityAbilities, AQueuedAbilityFindsItsOwnTarget) {
  FiringRange range("abilities { id: 'idle' } abilities { id: 'a' damage { min: 5 } }", "'idle'");
  // The caster has no target and "a" is not among its own abilities. No post has been created
  // either, which leaves the tower as the enemy to find. Exactly 5 damage after three ticks means
  // a single use.
  TileEntity& tower = range.AddBuilding("bolt-tower-1", {30, 30});
  range.Abilities().queuedInstantAbility = &range.Ability("a");
  range.Tick(3);
  EXPECT_EQ(DamageTo(tower), 5);
}

TEST(EntityAbilities, AUseUnderWayEndsAlthoughTheAbilitiesAreExchanged) {
  FiringRange range(R"(abilities {
      id: "a" range { max: 5 } castTime: 0.25 postCastTime: 0.25 damage { min: 1 } })",
                    "'a'");
  range.Aim();
  range.Tick();
  // The variant has no abilities, so the one hit in 20 ticks belongs to the use already begun.
  // That use must also run through its post-cast time, or the caster would stay busy.
  range.Caster().SetVariantName("unarmed");
  EXPECT_EQ(range.Abilities().PrimaryAbility(), nullptr);
  EXPECT_EQ(range.HitsIn(20), std::vector{2});
  EXPECT_FALSE(range.Caster().Status().Busy());
}

TEST(EntityAbilities, ANewPrimaryAbilityInheritsTheCooldown) {
  FiringRange range(R"(
      abilities { id: "a" range { max: 5 } cooldown: 0.55 }
      abilities { id: "b" range { max: 5 } cooldown: 9 damage { min: 1 } })",
                    "'a'");
  range.Aim();
  range.Tick();
  range.Abilities().OverridePrimaryAbility(range.Ability("b"));
  // "b" waits out the 0.55 left behind by "a", six ticks, and its own cooldown of 9 then rules out
  // a second hit.
  EXPECT_EQ(range.HitsIn(20), std::vector{6});
}

}  // namespace
}  // namespace vorn
