/*
 * Runs small battles tick by tick and checks how the director starts, times and ends them and whom
 * it names as the winner. Each case builds its own LiveBattle, changes health, inputs, flags or
 * the clock, and then asks the director or reads back the recorded lines. Deaths and inputs take
 * effect when a tick runs, so the order of changes and ticks matters throughout. Ten ticks make a
 * second. The end after a defeat or a razed base comes after a wait of 15 ticks, so expected tick
 * numbers lie past the event that caused them.
 */
#include "sim/battle/battle_director.h"

#include <gtest/gtest.h>

#include "model/context/live_fixture.h"
#include "sim/battle/live_battle.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/world/entity/entity_owner.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using Stage = BattleDirectorStage;

TEST(BattleDirector, AnyInputButALookAroundStartsTheBattleAndTheClockEndsIt) {
  LiveBattle battle("battleConfig { battleSecondsGiven: 22 }");
  battle.Place("keep", 20, 20);
  battle.Tick(500);
  EXPECT_EQ(battle.Director().Stage(), Stage::NotStarted);

  battle.Player().TrackCamera(FromText<model::PlayerInputTO>("type: Type_Camera"));
  battle.Tick();
  EXPECT_EQ(battle.Director().Stage(), Stage::NotStarted);

  battle.Player().TrackCamera(FromText<model::PlayerInputTO>("type: Type_DeployTroop"));
  battle.Tick();
  EXPECT_EQ(battle.Director().Stage(), Stage::Started);
  EXPECT_EQ(battle.Director().TimeRemaining(), 22) << "the clock moves from the next tick on";
  EXPECT_FALSE(battle.Director().GetWinnerEntityOwner());

  // 22 seconds at ten ticks each make 220. The tick that started the battle is not among them, as
  // the clock still showed the full 22 after it.
  EXPECT_EQ(battle.TicksUntilFinished(), 220);
  EXPECT_TRUE(battle.World().Paused());
  EXPECT_EQ(battle.Director().GetWinnerEntityOwner(), battle.World().DefensiveOwner());
  EXPECT_EQ(battle.Records("BDS"), (Lines{"BDS:NotStarted->Started", "BDS:Started->Finished"}));
  // Records picks lines by how they begin, so "T1" finds both T10 and T15. No line is written for
  // 5.
  EXPECT_EQ(battle.Records("T1"), (Lines{"T10", "T15"}));
  EXPECT_EQ(battle.Records("T2"), Lines{"T20"});
  EXPECT_EQ(battle.Records("T5"), Lines{});
  EXPECT_EQ(battle.Records("END"), Lines{"END d:0"});
}

TEST(BattleDirector, WithoutAResultScreenOrACastleNothingEndsIt) {
  LiveBattle battle;
  battle.setup.showResultScreen = false;
  battle.Director().DebugStart();
  // -1 means that the battle did not finish while the helper was waiting. With no building placed,
  // the destruction must still come out as a plain 0.
  EXPECT_EQ(battle.TicksUntilFinished(), -1);
  EXPECT_EQ(battle.Director().GetDestructionDonePercent(), 0);
}

TEST(BattleDirector, TheHardLimitGoesByTheServersClock) {
  // The limit has to hold for a battle that nobody has started as well as for a running one.
  for (const bool started : {false, true}) {
    LiveBattle battle;
    battle.Place("keep", 20, 20);
    std::vector<Stage> stages;
    // Subscribed before DebugStart, or the change to Started would be missed in the second round.
    const auto watch =
        battle.Director().stageChanged.Subscribe([&](Stage to) { stages.push_back(to); });
    battle.Director().SetRealtimeMaximumTimeLimit(battle.now + 60s);
    if (started) battle.Director().DebugStart();
    // The server's clock moves 59 of the 60 seconds while 30 ticks simulate just 3. The remaining
    // 1 shows that this limit does not count ticks.
    battle.now += 59s;
    battle.Tick(30);
    EXPECT_EQ(battle.Director().TimeRemaining(), 1);

    battle.now += 1s;
    EXPECT_EQ(battle.TicksUntilFinished(), 1);
    // Even the battle that was never started passes through Started on its way to Finished, so
    // listeners see the same two stages in both rounds.
    EXPECT_EQ(stages, (std::vector{Stage::Started, Stage::Finished}));
    EXPECT_EQ(battle.Director().ServerTimeFinished(), battle.now);
  }
}

TEST(BattleDirector, TheBaseFollowsItsCastleFromTheNearestBuildingOn) {
  // One second is 10 ticks, far less than the collapse needs, and the interval of 0.5 seconds is 5
  // ticks.
  LiveBattle battle("battleConfig { battleSecondsGiven: 1 stagedDestructionInterval: 0.5 }");
  battle.Place("keep", 20, 20);
  battle.Place("shed", 30, 20);
  battle.Place("shed", 24, 20);
  battle.Place("shed", 20, 24);  // as near as the one before
  battle.Place("wall-1", 18, 20);
  // Deploy runs a tick of its own, tick 0, so the keep below dies in tick 1.
  TileEntity& troop = battle.Deploy(battle.kVanguard);
  Lines animations;
  const auto onAnimation = troop.onAnimationEvent.Subscribe(
      [&](std::string_view name) { animations.emplace_back(name); });
  std::vector<std::pair<int32_t, uint32_t>> fallen;  // who and when
  const auto onKilled = battle.World().DefensiveOwner()->ownedEntityKilled.Subscribe(
      [&](TileEntity& entity) { fallen.emplace_back(entity.Id(), battle.World().TickNumber()); });

  battle.Building(1).Status().SetHealth(0);
  battle.Tick();
  EXPECT_TRUE(battle.Director().attackerWon);
  // The figures fit a keep that counts 2, sheds that count 1 each and a wall that counts nothing:
  // 2 of 5 is 40. The shed that falls in this same tick is not included yet, or it would be 60.
  EXPECT_EQ(battle.Director().GetDestructionDonePercent(), 40);
  EXPECT_TRUE(troop.Status().Busy());
  EXPECT_EQ(animations, (Lines{"Victory", "Celebrate"}));

  // The last shed leaves in tick 14, the first of the 15 that the end waits. The clock ran out.
  battle.TicksUntilFinished();
  // Ids follow the order of placing. Sheds 3 and 4 are both 4 away from the keep, and the one
  // placed first goes first; shed 2, 10 away, goes last. The falls come 6 ticks apart. The wall,
  // id 5, is not among the fallen though it stands nearest.
  EXPECT_EQ(fallen, (decltype(fallen){{1, 1}, {3, 1}, {4, 7}, {2, 13}}));
  // The number is that of the next tick to run: the wait covers ticks 14 to 28, which leaves 29.
  EXPECT_EQ(battle.World().TickNumber(), 29u);
  EXPECT_EQ(battle.Records("END"), Lines{"END d:100"});
  // The space after BD keeps out the "BDS:" lines of the stage changes.
  EXPECT_EQ(battle.Records("BD "), (Lines{"BD keep", "BD shed", "BD shed", "BD shed"}));
}

TEST(BattleDirector, ABaseOfCastlesFallsInBoundedTime) {
  LiveBattle battle;
  // A grid of 10 by 10 with a step of 2, from 8 to 26 on both axes; number 37, for example, stands
  // at 22, 14. Killing one keep must bring down the other 99, each of which is a castle whose own
  // fall could set off the same collapse again.
  for (int i = 0; i < 100; ++i) battle.Place("keep", 8 + 2 * (i % 10), 8 + 2 * (i / 10));
  battle.Director().DebugStart();
  battle.Building(1).Status().SetHealth(0);
  EXPECT_GT(battle.TicksUntilFinished(), 0);
  EXPECT_EQ(battle.Director().GetDestructionDonePercent(), 100);
}

TEST(BattleDirector, AScriptCanTakeTheVictoryFromTheCastle) {
  LiveBattle battle;
  battle.Place("keep", 20, 20);
  battle.Place("shed", 30, 20);
  // Without this flag the fall of the keep is still announced, but it neither wins the battle nor
  // pulls down the shed.
  battle.Director().winFromCastleDestroy = false;
  int told = 0;
  const auto watch = battle.Director().onCastleDestroyed.Subscribe([&] { ++told; });
  battle.Director().DebugStart();
  battle.Building(1).Status().SetHealth(0);
  battle.Tick(50);
  EXPECT_EQ(told, 1);
  EXPECT_FALSE(battle.Director().attackerWon);
  // The keep's 2 of 3 in whole percent. The shed still stands after 50 ticks, or it would be 100.
  EXPECT_EQ(battle.Director().GetDestructionDonePercent(), 66);
}

TEST(BattleDirector, AWonBattleEndsThoughABuildingHasSecondChances) {
  // The crypt carries an effect that can turn its health back, with ammo for 3 times. The collapse
  // after the win has to get past that, otherwise the base would never reach 100 percent and the
  // wait would return -1.
  LiveBattle battle(R"(
      effects { id: "again" timeReverser { recLength: 1 recFreq: 2 reverseHealth: true ammo: 3 } }
      entityCombatAbilitiesTemplates { id: "undying" passiveEffects_id: "again" }
      buildings { id: "crypt" buildingUpgradePath_id: "shed" combatAbilities_id: "undying" width: 2
                  height: 2 defensiveValue: 1 mana: 1 base_entity { hp: 100 } })");
  battle.Place("keep", 20, 20);
  battle.Place("crypt", 30, 20);
  battle.Deploy(battle.kVanguard);
  battle.Building(1).Status().SetHealth(0);
  EXPECT_GT(battle.TicksUntilFinished(), 0);
  EXPECT_EQ(battle.Director().GetDestructionDonePercent(), 100);
}

TEST(BattleDirector, TheAttackerLosesOnceHisWholeSquadIsDead) {
  LiveBattle battle;
  battle.Place("keep", 20, 20);
  TileEntity& first = battle.Deploy(battle.kVanguard);
  EXPECT_EQ(battle.Director().GetDeployedTroop(&battle.Troop(battle.kVanguard)), &first);
  first.Status().SetHealth(0);
  // 100 ticks are far more than the wait of 15, so a defeat counted from the first death would
  // show by now.
  battle.Tick(100);
  EXPECT_FALSE(battle.Director().FinishImminent()) << "one is still in the shuttle";

  battle.Deploy(battle.kBeacon).Status().SetHealth(0);
  EXPECT_TRUE(battle.Director().AreAllTroopsDeployed());
  // One tick short of the 15, so the end is announced but has not come.
  battle.Tick(14);
  EXPECT_TRUE(battle.Director().FinishImminent());
  // A single tick in which the defeat does not apply is enough to drop the 14 ticks already
  // waited. Without the reset the battle would finish after 1 tick instead of 15.
  battle.Director().loseIfNoTroops = false;
  battle.Tick();
  battle.Director().loseIfNoTroops = true;
  EXPECT_EQ(battle.TicksUntilFinished(), 15) << "the wait begins anew";
  EXPECT_FALSE(battle.Director().attackerWon);
}

TEST(BattleDirector, TheAttackerHasNotLostWhileHisCombinerWaits) {
  LiveBattle battle;
  battle.Place("keep", 20, 20);
  // Both troops die below, so this combiner is the one thing left that can keep the attacker in
  // the battle.
  battle.setup.combiner = battle.data->GetCombinerLevelTemplateById("lum-zenith-2-1");
  battle.Deploy(battle.kVanguard).Status().SetHealth(0);
  battle.Deploy(battle.kBeacon).Status().SetHealth(0);
  battle.Tick(100);
  EXPECT_FALSE(battle.Director().FinishImminent());

  battle.Player().AddCombinerDeploy(40, 20, *battle.setup.combiner);
  // The combiner's troop has to be on the field before it can be killed, and the pointer used next
  // is not checked.
  ASSERT_GT(battle.TicksUntil([&] { return battle.World().OffensiveOwner()->TroopCount() > 0; }),
            0);
  battle.Attacker().ActiveCombinerTroop()->Status().SetHealth(0);
  EXPECT_GT(battle.TicksUntilFinished(), 0);
  EXPECT_FALSE(battle.Director().attackerWon);
}

TEST(BattleDirector, ADefendingUserWinsWhenNobodyAttacks) {
  LiveBattle battle;
  battle.Place("keep", 20, 20);
  battle.SignIn(WorldSetup::DEFENDER_IDX);
  battle.Director().DebugStart();
  // No troop is ever deployed, and the battle ends after the usual wait instead of running out its
  // clock. The user wins here because the attacker has not.
  EXPECT_EQ(battle.TicksUntilFinished(), 15);
  EXPECT_FALSE(battle.Director().UserOnAttack());
  EXPECT_TRUE(battle.Director().UserWon());
  EXPECT_TRUE(battle.Director().DidUserOrAllyWin());
}

// Its log has been saved by then, and would differ from that of a validator.
TEST(BattleDirector, WhatIsOrderedInTheTickOfARetreatIsTooLate) {
  LiveBattle battle;
  battle.Place("keep", 20, 20);
  battle.Deploy(battle.kVanguard);
  battle.Director().Retreat();
  // Ordered after the retreat but before the next tick, so both are pending together. The beacon
  // must appear neither in the world nor in the result.
  battle.Player().AddTroopDeploy(43, 20, battle.Troop(battle.kBeacon), 2);
  battle.Tick(2);
  EXPECT_TRUE(battle.Finished());
  EXPECT_EQ(battle.Records("TROOP"), Lines{"TROOP lum-vanguard-1"});
  const model::BattleResultTO result = MakeBattleResult(battle.World());
  EXPECT_EQ(GetDeployedTroopIds(result), std::vector{battle.kVanguard}) << "the other rests, too";
}

TEST(BattleDirector, TellsOfARetreatOnceHoweverOftenItEnds) {
  LiveBattle battle;
  battle.SignIn();
  Lines told;
  const auto onRetreat = battle.Director().onRetreat.Subscribe([&] { told.push_back("retreat"); });
  const auto onStage =
      battle.Director().stageChanged.Subscribe([&](Stage to) { told.emplace_back(Name(to)); });
  // The battle has not begun, so the first retreat also has to start it. That is why "Started" is
  // heard before "retreat".
  battle.Director().Retreat();
  battle.Director().Retreat();
  battle.Tick();
  EXPECT_EQ(battle.Records("END").size(), 1u) << "or the saved log would lack a line of its replay";
  // Finishing paused the world. Letting it run again makes the director finish a second time,
  // which pauses it again and records Finished->Finished, but tells the listeners nothing new.
  battle.World().SetPaused(false);
  battle.Tick();
  EXPECT_TRUE(battle.World().Paused());
  EXPECT_EQ(told, (Lines{"Started", "retreat", "Finished"}));
  EXPECT_EQ(battle.Records("BDS:Finished"), Lines{"BDS:Finished->Finished"});
  EXPECT_FALSE(battle.Director().UserWon());
  EXPECT_FALSE(battle.Director().DidUserOrAllyWin());
}

// Stands in for the client and remembers the context it was last handed. It does not own the
// context, so the pointer is good only until RemoveContext.
struct Client : BattleHost {
  void PushContext(const config::ClientContext& pushed) override {
    context = veskel::As<config::InBattleContext>(&pushed);
  }
  void RemoveContext(const config::ClientContext&) override { context = nullptr; }

  const config::InBattleContext* context = nullptr;
};

TEST(BattleDirector, TellsTheClientWhereThePlayerIsWhileItIsShown) {
  LiveBattle battle;
  const Client& client = battle.Use<Client>();
  battle.World().OnPromotedToPrimaryWorld();
  battle.Director().DebugStart();
  // Stage and drag both change after the promotion, and the client's context must show them
  // anyway.
  battle.Director().DraggingSpellChange(true);
  ASSERT_TRUE(client.context);
  EXPECT_EQ(client.context->inBattleStage, Stage::Started);
  EXPECT_EQ(client.context->draggingDeploy, config::BattleDraggingState::DraggingSpell);
  battle.World().OnDemotedFromPrimaryWorld();
  EXPECT_FALSE(client.context);

  battle.World().OnPromotedToPrimaryWorld();
  // Destroying a world that is still shown has to take the context back too, or the client would
  // keep a pointer to something that is gone.
  battle.DestroyWorld();
  EXPECT_FALSE(client.context) << "it ended on the screen";
}

TEST(BattleDirector, EventPointsNeedAWinOrARaidAndARunningEvent) {
  LiveBattle<PVPWorldSetup> battle;
  battle.setup.battleType = config::BattleType::BTPointEvent;
  battle.setup.playerToAttack.Ensure().eventPointsOnWin = 7;
  EXPECT_EQ(battle.Director().GetEventPointsOrPotentialEventPoints(true), 7) << "still to be won";

  // From here on the outcome counts. Before this call the points were offered although nothing had
  // been won.
  battle.Director().OnEndedInput();
  // The second and third rows differ just in mustRun: once the event is over, a win is worth 0 if
  // it must still run and 7 if not. The last row pays for a lost battle because a raid event is
  // live.
  const struct {
    bool won, raidEvent, eventRuns, mustRun;
    int32_t points;
  } cases[] = {{true, false, true, true, 7},
               {true, false, false, true, 0},
               {true, false, false, false, 7},
               {false, false, true, true, 0},
               {false, true, true, true, 7}};
  for (const auto& c : cases) {
    battle.Director().attackerWon = c.won;
    // The raid is looked at first, so eventRuns has no effect in a row with raidEvent. An empty
    // text stands for no event.
    SetLive(battle.context, c.raidEvent ? EndlessRaid() : c.eventRuns ? EndlessEvent() : "");
    EXPECT_EQ(battle.Director().GetEventPointsOrPotentialEventPoints(c.mustRun), c.points)
        << &c - cases;
  }

  battle.Director().attackerWon = true;
  // The battle began at 1 and the event at 2, so even a win during a running event earns nothing.
  battle.setup.playerToAttack->battleStartTimestamp = 1;
  SetLive(battle.context, EndlessEvent("eventStartTime: 2"));
  EXPECT_EQ(battle.Director().GetEventPointsOrPotentialEventPoints(true), 0)
      << "it was resumed in the next event";
}

}  // namespace
}  // namespace vorn
