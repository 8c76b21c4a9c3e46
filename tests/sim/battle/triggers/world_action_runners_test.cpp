/*
 * Runs scripted world actions one at a time against a live battle and checks what each changes:
 * variables, mana, troops, the course of the battle or the wishes left for a view. The fixture
 * places one keep, parses a single action from text and hands it to RunWorldAction together with
 * the host and the world. Effects that come later are reached by ticking the world, or by
 * advancing the client's own delay queue. Since the parsed script dies when Do returns, delayed
 * actions are also tested for not leaning on it.
 */
#include "sim/battle/triggers/world_action_runners.h"

#include <gtest/gtest.h>

#include "sim/battle/live_battle.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

struct WorldActions : testing::Test, LiveBattle<> {
  // The first building placed, which the ability test later reaches as Building(1).
  WorldActions() { Place("keep", 20, 20); }

  // The record is gone before anything that it started is due.
  bool Do(const std::string& action) {
    const auto script = Script<config::WorldTrigger>("actions { " + action + " }");
    return RunWorldAction(*script.actions.at(0), host, &World());
  }
  float Variable() { return World().Triggers().GetVariable("v"); }
};

TEST_F(WorldActions, ChangeVariablesAndMana) {
  Do("@worldVariableAction { key: 'v' mode: WorldVariableMode_Max value: -2 }");
  // A variable that was never set counts as 0, and the greater of 0 and -2 is 0.
  EXPECT_EQ(Variable(), 0);
  Do("@worldVariableAction { key: 'v' mode: WorldVariableMode_Set value: 3 }");
  // Without a mode the value is added: 3 + 1.5 gives 4.5.
  Do("@worldVariableAction { key: 'v' value: 1.5 }");
  EXPECT_EQ(Variable(), 4.5f);

  Do("@manaAction { value: 3 }");
  // The attacker starts with 10, so adding 3 gives 13. With add set to false the value replaces
  // the mana instead, which leaves 3.
  EXPECT_EQ(Attacker().Mana(), 13);
  Do("@manaAction { value: 3 add: false }");
  EXPECT_EQ(Attacker().Mana(), 3);
  EXPECT_FALSE(Do("@gotoHomeworldAction {}"));
}

TEST_F(WorldActions, WaitByTheWorldsClockOrByTheClients) {
  host.primary = &World();
  // Two waits of one second on different clocks. The first counts world ticks, the second the
  // client's delay queue, and the second carries the action that ends the pause.
  Do("@worldWaitAction { seconds: 1 actions { @worldVariableAction { key: 'v' value: 1 } } }");
  Do("@worldWaitAction { seconds: 1 worldBound: false actions { @worldPauseAction {} } }");
  Do("@worldPauseAction { pause: true }");
  // These ticks pass while the world is paused, so they must not count towards its own wait; the
  // full 12 are still needed below.
  Tick(50);
  // At 0.9 of the second the pause still holds; the next 0.1 completes it and lets the world go
  // on.
  context.delayed.Advance(0.9);
  EXPECT_TRUE(World().Paused());
  context.delayed.Advance(0.1);
  // A tick to begin, ten to wait, and it goes on in the next.
  EXPECT_EQ(TicksUntil([&] { return Variable() == 1; }), 12);
}

TEST_F(WorldActions, DeployTheTroopOfTheSidesFaction) {
  Lines models;
  const auto watch = World().DisplayBridge().modelWanted.Subscribe(
      [&](const auto& troop) { models.push_back(veskel::As<config::TroopTemplate>(&troop)->id); });
  Do("@worldDeployTroopAction { troop_id: 'lum-vanguard-1' x: 5 y: 20 delay: 1 }");
  Do("@worldDeployTroopAction { troop_id: 'lum-vanguard-1' x: 40 y: 20 attacking: true }");
  Do("@worldDeployTroopAction { troop_id: 'unknown' }");
  // The defender is of the other faction, so the first vanguard turns into that faction's
  // marauder, while the attacker's stays as written. The unknown id adds nothing to the list.
  EXPECT_EQ(models, (Lines{"vor-marauder-1", "lum-vanguard-1"}));
  EXPECT_TRUE(World().GetOffensiveUnitById(kVanguard)->IsEntering());
  EXPECT_EQ(TicksUntil([&] { return World().DefensiveOwner()->TroopCount() == 1; }), 12);
}

// The base itself rests until then.
TEST_F(WorldActions, ActBeforeThePlayerDoes) {
  Tick(5);
  Do("@worldDeployTroopAction { troop_id: 'lum-vanguard-1' x: 5 y: 20 }");
  const auto hasArrived = [&] {
    // Before the troop exists the newest entity may be a building, hence the check for a unit as
    // well as for having finished its entry.
    const TileEntity* last = World().Entities().All().back();
    return last->IsUnit() && !last->IsEntering();
  };
  EXPECT_GT(TicksUntil(hasArrived), 0);
  // A troop sent by a script does not count as the player's first move, so the battle has still
  // not begun.
  EXPECT_EQ(Director().Stage(), BattleDirectorStage::NotStarted);
}

TEST_F(WorldActions, CastForThePlayerOrHisEnemy) {
  // The shared tail of both actions, closing brace included. The unknown id comes first to show
  // that it is passed over and the next one is still cast.
  const std::string spell = " x: 21 y: 21 abilities_id: ['unknown', 'boost-sunfall'] }";
  Do("@worldAbilityAction { caster: AbilityTargets_Enemy" + spell);
  // Cast by the enemy, the spell spares the keep, which is on his own side. Cast for the player at
  // the same spot it takes 400.
  EXPECT_EQ(Building(1).Status().Health(), 1'000'000);
  Do("@worldAbilityAction { caster: AbilityTargets_Friendly" + spell);
  EXPECT_EQ(Building(1).Status().Health(), 1'000'000 - 400);
}

TEST_F(WorldActions, SteerTheBattle) {
  Do("@worldBattleParamsAction { loseIfNoTroopsLeft: BooleanOrDontCare_True"
     " showResultScreen: BooleanOrDontCare_False }");
  // The action names just one of the two rules; the one it leaves out keeps its value of true.
  EXPECT_TRUE(Director().loseIfNoTroops && Director().winFromCastleDestroy);
  EXPECT_FALSE(setup.showResultScreen);

  Do("@setTroopSelectionAction { validClassList_id: ['unknown', 'warrior'] }");
  // An action that says nothing leaves the selection as it is, so 'warrior' survives. Emptying the
  // list takes the explicit reset below.
  Do("@setTroopSelectionAction {}");
  EXPECT_EQ(Director().DeployableClassIds(), Lines{"warrior"});
  Do("@setTroopSelectionAction { resetClassList: BooleanOrDontCare_True }");
  EXPECT_EQ(Director().DeployableClassIds(), Lines{});

  Do("@startBattleAction {}");
  EXPECT_EQ(Director().Stage(), BattleDirectorStage::Started);
  Do("@endBattleAction {}");
  // The battle is already over, so this contrary verdict comes too late and attackerWon stays
  // true.
  Do("@endBattleAction { attackerWon: BooleanOrDontCare_False }");
  EXPECT_TRUE(Finished() && Director().attackerWon);
}

TEST_F(WorldActions, LeaveTheirWishesForAViewThatComesLater) {
  WorldDisplayBridge& bridge = World().DisplayBridge();
  std::vector<float> pans;
  const auto watch = bridge.panning.changed.Subscribe([&](auto* pan) { pans.push_back(pan->x); });
  EXPECT_FALSE(bridge.hud.Get());
  Do("@panCameraAction { x: 3 }");
  Do("@panCameraAction { x: 4 }");
  Do("@setHudAction { type: HudType_Battle }");
  // Subscribers hear of both pans in order, while Get keeps the latest. A view that attaches
  // afterwards therefore starts from x 4 and not from the first wish.
  EXPECT_EQ(pans, (std::vector<float>{3, 4}));
  EXPECT_EQ(bridge.panning.Get()->x, 4);
  EXPECT_EQ(bridge.hud.Get()->type, config::HudType::Battle);
}

}  // namespace
}  // namespace vorn
