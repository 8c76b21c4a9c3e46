// What each troop of the demo game does by itself: its abilities' times have to leave it at its
// range.
#include <fmt/core.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "config/entities/troops.h"
#include "config/operations/entity_levels.h"
#include "model/context/demo_player.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/entity_technique.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

// Health is restored after the tick, so damage never adds up. A blow greater than the full health
// within one tick would still be fatal.
void TickWhole(TestWorld& field, TileEntity& unbreakable, int ticks) {
  for (; ticks > 0; --ticks) {
    field.Tick();
    unbreakable.Status().SetHealth(unbreakable.Status().MaxHealth());
  }
}

TEST(DemoTroops, KeepTheirDistanceAndUseWhateverReachesFromThere) {
  for (const config::TroopTemplate& troop : DemoGame().troops) {
    // One level stands for each troop. Hidden ones and those that fly are left out.
    if (troop.level != 1 || troop.troopUpgradePath()->hidden || GetFlightHeight(&troop) > 0)
      continue;
    SCOPED_TRACE(troop.id);
    TestWorld field;
    TileEntity& castle = field.AddBuilding("castle-1", {20, 20});
    TileEntity& unit = field.AddTroop(troop.id, {8, 22});
    std::set<const config::AbilityTemplate*> used;
    const auto watch = unit.Abilities().casted.Subscribe(
        [&](const config::AbilityTemplate& ability, CastData&) { used.insert(&ability); });
    // A minute of fighting: time to walk up to the castle, settle and let cooldowns pass.
    TickWhole(field, castle, 600);

    const float distance = unit.Position().GetDistanceFromOuterToOuter(castle);
    // The longest range among the abilities actually used. If none was used it stays 0, and the
    // unit would have to stand right beside the castle to pass.
    float reach = 0;
    for (const config::AbilityTemplate* ability : used) {
      reach = std::max(reach, unit.Abilities().GetMaxRange(ability->range.get()));
    }
    EXPECT_NEAR(distance, reach, 1.2f);
    for (const AbilityState* state : unit.Abilities().AbilityStates()) {
      const config::AbilityTemplate& ability = state->Ability();
      // Works both ways: an ability that accepts the castle and reaches it from the final place
      // must have been used, and one that does not must not have been.
      const bool reaches = unit.Abilities().CanCastToTarget(&castle, &ability) &&
                           unit.Abilities().GetMaxRange(ability.range.get()) >= distance;
      EXPECT_EQ(used.contains(&ability), reaches) << ability.id;
    }
  }
}

// By a blow as by a technique: a guard that flies over somebody must not lead him about.
TEST(DemoTroops, WhoeverAimsAtAFlyingGuardHitsIt) {
  std::vector<const config::EntityTemplate*> attackers;
  for (const config::TroopTemplate& troop : DemoGame().troops) {
    // Troops without offensive power have no blow to land.
    if (troop.level == 1 && troop.offensivePower > 0) attackers.push_back(&troop);
  }
  for (const config::CombinerLevelTemplate& giant : DemoGame().combinerLevelTemplates) {
    if (giant.level == 1) attackers.push_back(&giant);
  }
  for (const config::EntityTemplate* attacker : attackers) {
    for (const char* guardId : {"lum-kestrel-1", "vor-corvid-1"}) {
      for (const bool byTechnique : {false, true}) {
        SCOPED_TRACE(fmt::format("{} at {}{}", GetId(attacker), guardId,
                                 byTechnique ? " by technique" : ""));
        TestWorld field;
        TileEntity& guard = field.AddTroop(guardId, {24, 20}, Side::Defender);
        TileEntity& unit = field.Add(attacker, {18, 20}, Side::Attacker);
        bool aimsAtIt = false, hitsIt = false;
        const auto watch = guard.Status().receivedAttack.Subscribe(
            [&](EntityStatus&, AttackData&) { hitsIt = true; });
        // Null for a plain attack, and also for an attacker that has no technique; such a one
        // simply fights with blows a second time.
        EntityTechnique* technique = byTechnique ? unit.Technique() : nullptr;
        if (technique) {
          // Takes the last of the subtechniques and aims at the place where the guard started, not
          // at the guard itself.
          technique->SetCurrentTechnique(technique->GetSubtechniqueIds().back());
          technique->StartTechnique(24, 20);
        }
        // A technique is done when its cast ends, whether or not it hit; a plain attack is done
        // with the first hit.
        const auto isDone = [&] { return technique ? !technique->CastInProgress() : hitsIt; };
        for (int tick = 0; tick < 200 && !isDone(); ++tick) {
          field.Tick();
          aimsAtIt |= unit.TargetEntity() == &guard;
          // Keeps the guard from winning before the 200 ticks are over.
          unit.Status().SetHealth(unit.Status().MaxHealth());
        }
        // An attacker that never took the guard as its target passes too. What fails is aiming at
        // it for 20 seconds without finishing.
        EXPECT_TRUE(isDone() || !aimsAtIt);
      }
    }
  }
}

TEST(DemoTroops, AHealerNeverLeavesAWoundedFriend) {
  for (const char* id : {"lum-mender-1", "vor-stitcher-1"}) {
    SCOPED_TRACE(id);
    TestWorld field;
    TileEntity& castle = field.AddBuilding("castle-1", {20, 20});
    TileEntity& patient = field.AddTroop("vor-tremor-1", {16, 22});
    TileEntity& healer = field.AddTroop(id, {14, 22});
    int healings = 0;
    const auto watch =
        healer.Abilities().casted.Subscribe([&](const config::AbilityTemplate& ability, CastData&) {
          // Reads `damage` of whatever the healer casts, so its abilities all need a damage
          // record.
          healings += ability.damage->type == "heal";
        });
    for (int i = 0; i < 60; ++i) {
      // Wounds the patient anew every ten ticks, so there is something to heal throughout. Over 60
      // rounds, more than 30 healings means better than one in two seconds.
      patient.Status().SetHealth(patient.Status().MaxHealth() / 2);
      TickWhole(field, castle, 10);
    }
    EXPECT_GT(healings, 30);
  }
}

}  // namespace
}  // namespace vorn
