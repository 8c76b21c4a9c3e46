// Plain battles and those against players, from the server's record to the way home.
#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "model/army/squads/player_squads.h"
#include "model/rewards/user_records.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/setups/small_client.h"
#include "sim/battle/world_display_bridge.h"

namespace vorn {
namespace {

using config::ResourceType;
using Parameters = std::map<std::string, std::string>;

TEST(WorldSetup, TakesItsGroundFromTheConfigOrDoesWithout) {
  // Empty game data has no canvas layout to read, which leaves the ground at its default of 48 by
  // 48.
  TestHost bare(std::make_unique<GameData>());
  const BattleWorldSetup plain(bare.host);
  EXPECT_EQ(std::pair(plain.width, plain.height), std::pair(48, 48));
  EXPECT_EQ(plain.GetPathfinderRadiuses(), (std::vector<float>{0, 1}));
  // An attacker exists from the start, but nobody is the user until a profile has been set, and an
  // index past the two sides gives null rather than failing.
  EXPECT_TRUE(plain.Attacker() && !plain.GetPlayer(2) && !plain.UserPlayer());

  config::GameConfig config = SmallConfig();
  // The castle is placed twice and the later entry wins, so y is 4 and not 2. The upgrade path
  // that the config doesn't know is dropped, which leaves a single position.
  config.canvasLayouts[0] = FromText<config::CanvasLayoutConfig>(R"(
      id: "map" width: 30 height: 20 cutBottomLeft: 3 walkableTop: true
      setBuildingPositions { upgradePath_id: "u.castle" x: 1 y: 2 }
      setBuildingPositions { upgradePath_id: "u.castle" x: 3 y: 4 }
      setBuildingPositions { upgradePath_id: "unknown" })");
  TestHost game(std::make_unique<GameData>(config));
  const BattleWorldSetup setup(game.host);
  EXPECT_EQ(
      std::tuple(setup.width, setup.height, setup.cutBottomLeft, setup.walkTop, setup.walkLeft),
      std::tuple(30, 20, 3, true, false));
  ASSERT_EQ(setup.setBuildingPositions.size(), 1u);
  EXPECT_EQ(setup.setBuildingPositions.at("u.castle").y, 4);
}

// The squad comes from the first source that has one: the initial battle setup, then the troops in
// the progress, then the user's active squad.
TEST(BattleWorldSetup, TakesTheSquadOfAnInterruptedBattleElseTheUsers) {
  SmallClient client(R"(
      combinerIdentities { id: "giant" } combinerLevelTemplates { id: "giant-1" combiner_id: "giant" })");
  const config::TroopTemplate* brawler = client.data->GetTroopById("t.mel");
  client.user.Squads().SaveSquadToIndex(0, std::vector{brawler});
  const auto squad = [&](const std::string& battle) {
    BattleWorldSetup setup(client.host);
    setup.SetUpTroops(FromText<commands::PlayerToAttackTO>(battle));
    // The first call settles the squad. Calling again with another opponent must not replace it,
    // or the count and the troop below would change.
    setup.SetUpTroops(SmallClient::Opponent());  // too late
    const model::BattleSetupTO to = setup.PopulateToTO();
    return fmt::format("{} {} {}", to.troops.size(), to.troops.at(0).troopConfigId,
                       to.selectedCombinerLevelTemplateId);
  };
  const std::string progress =
      "progress { troops { troopConfigId: 't.gun' } combinerUsed: 'giant-1' }";
  EXPECT_EQ(squad(""), "1 t.mel ");
  EXPECT_EQ(squad(progress), "1 t.gun giant-1");
  // Once the initial setup decides the squad, the combiner of the progress is left out too, hence
  // the empty end of the string.
  EXPECT_EQ(squad(progress + "initialBattleSetup { troops { troopConfigId: 't.mel' } }"),
            "1 t.mel ");
}

TEST(PvpBattle, RunsFromTheOpponentsRecordToASavedResult) {
  // The boost sits on level 1 of the core while the troop carries level 2, so the experience below
  // also proves that a level keeps the passive effects of those beneath it.
  SmallClient client(R"(
      battleZoneConfig { id: "zone" xpMultiplier: 1.5 rewards {} }
      effects { id: "wise" xpBoost { multiplier: 1.25 } }
      powerCores { id: "core" upgradeLevels { level: 1 additionalPassiveEffects_id: "wise" }
                   upgradeLevels { level: 2 } })");
  // Shows up again as pv_node in the tracked event.
  client.user.Records().battleStreak = 4;
  auto opponent = SmallClient::Opponent(R"(battleType: BattleType_BTPointEvent eventPointsOnWin: 7
      winResources { type: ResourceType_Honour amount: 12 }
      lossResources { type: ResourceType_Honour amount: -5 })");
  // Index 1 is the gunner, whose share of the experience is the only one to be raised by the core.
  opponent.initialBattleSetup->troops[1].powerCoreTemplateId = "core";
  opponent.initialBattleSetup->troops[1].powerCoreLevel = 2;
  PVPWorldSetup& setup = client.Build(PVPWorldSetup::Create(client.host, opponent));
  // Sets the zone as well as the rewards; the tracked events, the result and the factor of 1.5 on
  // experience depend on it. It has to come before the first landing, which is already tracked
  // with the zone.
  setup.PopulatePvPBattleRewards(client.data->GetBattleZoneConfigById("zone"));
  EXPECT_EQ(setup.rewards.winningRewards.size(), 1u);
  // False asks for the resources of a defeat. They keep their sign, so a loss is shown as -5.
  EXPECT_EQ(setup.GetAttackerRewardResourcesForDisplay(false).at(0).amount, -5);

  std::vector<Parameters> events;
  // The subscription is held in a named variable so that it lasts until the end of the test. It
  // has to be made before the first landing, whose event is compared below.
  const Subscription tracking = client.context.events.analytics.Subscribe(
      [&](const std::string&, const Parameters& parameters) { events.push_back(parameters); });
  client.Deploy("t.mel", 6);
  client.Deploy("t.gun", 10);
  client.Deploy("t.mel", 6);  // refused, but it takes its share
  ASSERT_TRUE(client.Finish());
  // The start is reported once, under the battle's id, and the save follows it only at the end.
  EXPECT_EQ(client.calls, (Calls{"start b7", "save battle 1"}));
  ASSERT_EQ(events.size(), 3u);
  EXPECT_EQ(events[0], (Parameters{{"transaction_id", "b7"},
                                   {"ig_item", "t.mel"},
                                   {"ig_item_group", "troop"},
                                   {"pv_node", "4"},
                                   {"pv_battlezone", "zone"},
                                   {"pv_hq_destroy", "False"},
                                   {"ig_currency_type_spend", "Mana"},
                                   {"ig_currency_quantity_spend", "0"}}));

  const model::BattleResultTO result = client.Result();
  EXPECT_EQ(
      std::tie(result.battleId, result.attackerName, result.defenderName, result.battleZoneId),
      std::tuple("b7", "", "Nameless07", "zone"));
  // 40 / 3 = 13, with the core 16; and half as much again, rounded down.
  EXPECT_EQ(Experience(result), (std::vector{19, 24, 19}));
  EXPECT_TRUE(BattleGaveXP(*client.world));
  // A win pays the 12 of winResources, and the -5 of lossResources plays no part.
  EXPECT_EQ(result.attackerHonourChange, 12);
  // The 7 points for the win come on top of a balance of 100.
  EXPECT_EQ(std::pair(result.deltaEventPoints, result.afterEventPointsBalance), std::pair(7, 107));
  ASSERT_EQ(result.powerCores->levels.size(), 1u);
  EXPECT_EQ(result.powerCores->levels[0].assignedTroopUpgradePathId, "l.gun");
}

TEST(PvpBattle, ARetreatEarnsNothingAndIsTracked) {
  SmallClient client;
  client.Build(PVPWorldSetup::Create(client.host, SmallClient::Opponent()));
  client.Deploy("t.mel");
  std::string tracked;
  // Subscribing only after the landing keeps its event out of the string, which must hold the
  // retreat alone.
  const Subscription tracking = client.context.events.analytics.Subscribe(
      [&](const std::string& name, const Parameters& with) {
        // The lookup with at throws if an event lacks the zone, so a missing key fails the test
        // instead of adding an empty string.
        tracked += name + with.at("pv_battlezone");
      });
  // The castle has 600 health, so 450 left means a quarter destroyed, the 0.25 checked below.
  client.Building(1).SetHealth(450);
  client.Retreat();
  // No zone was set through PopulatePvPBattleRewards, so the event carries NA in its place.
  EXPECT_EQ(tracked, "pvp.retreatNA");
  EXPECT_EQ(client.Result().castleDestruction, 0.25f);
  EXPECT_FALSE(BattleGaveXP(*client.world));
}

TEST(PvpBattle, LeadsOnToTheScreenOfItsKind) {
  // A ladder battle needs only its feature flag to return to the battle menu. A war battle needs
  // its flag and an alliance as well; with either of them missing the user goes home.
  const struct {
    bool ladder, war, menus, inAlliance;
    Calls expected;
  } cases[] = {
      {true, false, true, false, {"result", "battle menu"}},
      {true, false, false, false, {"result", "home"}},
      {false, true, true, true, {"result", "raid menu"}},
      {false, true, true, false, {"result", "home"}},
      {false, true, false, true, {"result", "home"}},
  };
  for (const auto& test : cases) {
    SmallClient client;
    // Both flags are switched together, so the kind of battle alone decides which menu opens.
    client.SetFeature(ClientFeatureType::BattleMenuAfterBattle, test.menus);
    client.SetFeature(ClientFeatureType::RaidMenuAfterBattle, test.menus);
    if (test.inAlliance) {
      client.user.JoinAlliance(client.context.Alliances().GetOrCreate("a", "A"), nullptr);
    }
    PVPWorldSetup& setup =
        client.Build(PVPWorldSetup::Create(client.host, SmallClient::Opponent()));
    setup.advancePvpBattleStage = test.ladder;
    setup.contestNodeId = test.war ? "node" : "";
    // The result screen comes first and OnEndOfSession then picks the next one; the order of the
    // recorded calls checks both.
    client.Session().ShowPostBattleScreen();
    client.Session().OnEndOfSession();
    EXPECT_EQ(client.calls, test.expected);
  }
}

TEST(BattleIntro, TheVersusScreenStaysItsTimeUnlessItIsSkipped) {
  for (const bool skip : {false, true}) {
    SmallClient client;
    client.Build(PVPWorldSetup::Create(client.host, SmallClient::Opponent()));
    // The routine runs in steps: Run returns false while it still waits and true once it has
    // finished. Here it waits for the versus screen, which the test ends by hand.
    TickRoutine before = client.Session().OnBeforeWorldViewLoaded();
    EXPECT_FALSE(client.Run(before));
    // TakeCalls also empties the record, so the later comparison sees only the fade and the camera
    // move.
    EXPECT_EQ(client.TakeCalls(), (Calls{"no chat", "no music", "versus"}));
    VersusScreen& versus = *client.Screens().versus;
    versus.finished = true;
    EXPECT_TRUE(client.Run(before));

    TickRoutine after = client.Session().OnAfterWorldViewLoaded();
    EXPECT_FALSE(client.Run(after));
    EXPECT_TRUE(client.world->DisplayBridge().hud.Get()->hidden);
    // Either condition is enough to end the wait: a skip with 0 seconds shown, or 3 seconds
    // without a skip. The HUD stays hidden until then.
    versus.skipped = skip;
    versus.secondsShown = skip ? 0 : 3;
    EXPECT_TRUE(client.Run(after));
    EXPECT_EQ(client.calls, (Calls{"fade", "camera 27.5,9.5 0.8"}));
    EXPECT_FALSE(client.world->DisplayBridge().hud.Get()->hidden);
  }
}

TEST(BattleIntro, ARestoredBattleWaitsBehindItsDialog) {
  SmallClient client;
  PVPWorldSetup& setup = client.Build(PVPWorldSetup::Create(client.host, SmallClient::Opponent()));
  // An ordinary battle has nothing to wait for, so its routine ends in the first run.
  EXPECT_TRUE(client.Run(client.Session().OnWorldViewArrival()));
  // The flag may still be set after the world is built, because it is read when the arrival
  // routine runs.
  setup.isRestoredBattle = true;
  TickRoutine arrival = client.Session().OnWorldViewArrival();
  EXPECT_FALSE(client.Run(arrival));
  EXPECT_TRUE(client.world->Paused());
  // Closing the dialog is what lets the routine go on and unpause the world. Until then no tick
  // may pass in the resumed battle.
  client.Screens().resumeDialogOpen = false;
  EXPECT_TRUE(client.Run(arrival));
  EXPECT_FALSE(client.world->Paused());
}

TEST(BattleIntro, APlainBattleOpensInTheVoiceOfItsSquad) {
  SmallClient client(R"(troopIdentities { id: "i.foe" faction_id: "vor" }
      troopUpgradePaths { id: "l.foe" troopIdentity_id: "i.foe" }
      troops { id: "t.foe" troopUpgradePath_id: "l.foe" })");
  std::string heard;
  const Subscription hearing = client.context.events.voice.Subscribe(
      [&](const std::string& sound) { heard += sound + ' '; });
  // The world's faction is vor for both squads, yet the sound differs, so the voice must follow
  // the faction of the troops and not that of the world.
  for (const char* troop : {"t.mel", "t.foe"}) {
    auto setup = std::make_unique<BattleWorldSetup>(client.host);
    // A plain setup made by hand has neither profile nor shuttle, so both are filled in before
    // Build takes it over.
    setup->players[WorldSetup::ATTACKER_IDX].SetProfile(client.user);
    setup->shuttle.emplace(client.data->GetShuttleTemplateById("s1"));
    setup->shuttle->AddTroop(*client.data->GetTroopById(troop), nullptr);
    EXPECT_EQ(client.Build(std::move(setup)).GetWorldFaction()->id, "vor");
    EXPECT_TRUE(client.Run(client.Session().OnAfterWorldViewLoaded()));
  }
  // While a battle is being restored its opening is silent, so this run adds nothing to the
  // string. The result sound is still heard.
  client.Director().isRestoring = true;
  EXPECT_TRUE(client.Run(client.Session().OnAfterWorldViewLoaded()));
  PlayBattleResultSoundEvent(*client.world);
  EXPECT_EQ(heard, "battle_start battle_start_alt battle_lost_alt ");
}

}  // namespace
}  // namespace vorn
