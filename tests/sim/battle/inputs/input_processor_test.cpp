/*
 * Feeds player inputs to a live battle and checks what the input processor makes of them: which
 * ones act, what they cost and what is logged when they are refused. An input is queued through
 * the player and is obeyed when the next tick runs, so a tick stands between each order and its
 * check. Troops come out of the shuttle, while boost, combiner and mana are kept by the attacker's
 * state. The cases read the effects from there, from the entities and from the recorded lines.
 */
#include "sim/battle/inputs/input_processor.h"

#include <gtest/gtest.h>

#include "sim/battle/live_battle.h"
#include "sim/combat/entity_technique.h"
#include "sim/world/entity/entity_owner.h"

namespace vorn {
namespace {

// Queues an input written as text and runs the tick that processes it. This allows inputs that the
// typed Add methods would not build, such as a type with the wrong payload.
void Play(LiveBattle<>& battle, std::string_view input) {
  battle.Player().TrackCamera(FromText<model::PlayerInputTO>(input));  // it takes any kind
  battle.Tick();
}

TEST(InputProcessor, ATroopComesFromTheNearestLandingZone) {
  LiveBattle battle;
  const TileEntity& troop = battle.Deploy(battle.kVanguard);
  // Deploy has run its tick, so the troop already exists, but it is still on its way in.
  EXPECT_NEAR(troop.CenterPosition().x, 46, 0.5);
  EXPECT_NEAR(troop.CenterPosition().y, 20, 0.5);
  EXPECT_TRUE(troop.IsEntering());
  EXPECT_EQ(troop.Technique()->TechniqueLevel(), 2);
  EXPECT_EQ(battle.Records("TROOP"), Lines{"TROOP lum-vanguard-1"});
}

TEST(InputProcessor, WhatCannotBeObeyedIsDroppedAndUsesNothingUp) {
  // Each input comes with the end of the one line it must log. An empty text means that it is
  // dropped without a word: an unknown combiner's technique, a type whose payload is missing, and
  // a type that is not in use.
  const std::pair<std::string, std::string> cases[] = {
      {"type: Type_DeployTroop deployTroop { troopId: 'lum-mender-1' }",
       "Error tileworld: Input for troop id: lum-mender-1 can not be found."},
      {"type: Type_DeployTroop deployTroop { troopId: 'lum-vanguard-1' }",
       "Error tileworld: Tried to deploy troop: lum-vanguard-1 more than once."},
      {"type: Type_DeployCombiner deployCombiner { combinerId: 'x' }",
       "Error tileworld: Input for combiner id: x can not be found."},
      {"type: Type_DeployBoost deployBoost { boostId: 'x' }",
       "Warn tileworld: Could not find boost template: x to be casted from input."},
      {"type: Type_DeployTroop deployTroop { troopId: 'lum-beacon-1' x: nan }", "far off the map."},
      {"type: Type_DeployCombiner deployCombiner { combinerId: 'lum-zenith-2-1' y: -inf }",
       "far off the map."},
      {"type: Type_DeployBoost deployBoost { boostId: 'sunfall' x: 2147483647 }",
       "far off the map."},
      {"type: Type_UnitTechnique"
       " unitTechnique { troopId: 'lum-vanguard-1' techniqueId: 'dawn-charge' x: 3e38 y: nan }",
       "far off the map."},
      {"type: Type_CombinerTechnique combinerTechnique { combinerLevelTemplateId: 'x' }", ""},
      {"type: Type_DeployTroop deployBoost { boostId: 'sunfall' }", ""},
      {"type: Type_Unused9 deployTroop { troopId: 'lum-beacon-1' }", ""},
  };
  for (const auto& [input, complaint] : cases) {
    SCOPED_TRACE(input);
    LiveBattle battle;
    // Makes the repeated vanguard a duplicate and gives the technique case a troop on the field.
    // It also uses up one troop, so the count below must stay at 1.
    battle.Deploy(battle.kVanguard);
    Play(battle, input);
    const Lines logged = battle.log.Lines();
    ASSERT_EQ(logged.size(), complaint.empty() ? 0u : 1u);
    // Compared by the ending, as the same complaint about the map follows a different beginning
    // for each kind of input.
    EXPECT_TRUE(logged.empty() || logged[0].ends_with(complaint)) << logged[0];

    const WorldAttackerState& attacker = battle.Attacker();
    EXPECT_EQ(battle.World().OffensiveOwner()->TroopCount(), 1);
    // A refused order must leave the beacon, boost, combiner and the full 10 mana available, or a
    // bad input would cost the player something.
    EXPECT_TRUE(attacker.CanSpendTroop(&battle.Troop(battle.kBeacon)));
    EXPECT_TRUE(attacker.CanSpendBoost() && attacker.CanSpendCombiner());
    EXPECT_EQ(attacker.Mana(), 10);
  }
}

TEST(InputProcessor, ABattleHasOneBoostAndOneCombinerWhichKeepsTroopsOut) {
  LiveBattle battle;
  battle.Place("shed", 20, 20);
  const config::BattleBoost& boost = *battle.data->GetBoostById("sunfall");
  const auto& combiner = *battle.data->GetCombinerLevelTemplateById("lum-zenith-2-1");
  // All four orders and the troop after them wait for the same tick, so the limit has to hold
  // within one tick and not just from one to the next.
  for (int i = 0; i < 2; ++i) {
    battle.Player().AddBoostDeploy(20, 20, boost);
    battle.Player().AddCombinerDeploy(40, 20, combiner);
  }
  // This troop was never deployed. It is refused because the combiner is out, though the message
  // is the one for a duplicate.
  battle.Player().AddTroopDeploy(43, 20, battle.Troop(battle.kVanguard), 1);
  battle.Tick();
  // One cast takes 400; two would have taken 800. The second boost leaves a FAILED record, while
  // the refused combiner and troop leave log lines.
  EXPECT_EQ(battle.Building(1).Status().Health(), 1'000'000 - 400);
  EXPECT_EQ(battle.Records("FAILED"), Lines{"FAILED boost: sunfall"});
  EXPECT_EQ(battle.log.Lines(),
            (Lines{"Error tileworld: Tried to deploy combiner: lum-zenith-2-1 more than once.",
                   "Error tileworld: Tried to deploy troop: lum-vanguard-1 more than once."}));
}

TEST(InputProcessor, ATechniqueIsPaidForIfThereIsManaAndStartsEitherWay) {
  // The technique costs 5. With 10 mana 5 are left; with 4 it cannot be paid, so nothing is taken
  // and the cast begins all the same.
  for (const auto& [mana, left] : {std::pair(10, 5), std::pair(4, 4)}) {
    LiveBattle battle;
    battle.Place("keep", 30, 20);
    const TileEntity& troop = battle.Deploy(battle.kVanguard);
    // The order is given only after the troop has finished entering.
    battle.TicksUntil([&] { return !troop.IsEntering(); });
    battle.Attacker().SpendMana(10 - mana);
    battle.Player().AddTechnique(battle.kVanguard, 31, 20.126f, "dawn-charge");
    battle.Tick();
    EXPECT_EQ(battle.Attacker().Mana(), left);
    EXPECT_TRUE(troop.Technique()->CastInProgress());
    // Coordinates are recorded with two decimals, so 20.126 becomes 20.13.
    EXPECT_EQ(battle.Records("TT"), Lines{"TT:lum-vanguard-1 dawn-charge 31.00,20.13"});
  }
}

TEST(InputProcessor, ATechniqueThatAimsAtAPlaceGetsADummyThere) {
  LiveBattle battle(R"(
      troopUpgradePaths { id: "slinger" troopIdentity_id: "lum-vanguard" speed: 1
                          techniques_id: "raining-slabs" }
      troops { id: "slinger" troopUpgradePath_id: "slinger" base_entity { hp: 1 } })");
  // The shuttle must hold the troop before Deploy can find it.
  battle.setup.shuttle->AddTroop(battle.Troop("slinger"), nullptr);
  battle.Deploy("slinger");
  // The troop does not have the technique named here. That is logged, but the order is still
  // carried out with raining-slabs, so a wrong id does not cancel the aim.
  battle.Player().AddTechnique("slinger", 36, 21, "unknown");
  battle.Tick();
  EXPECT_EQ(battle.log.Lines().at(0),
            "Error tileworld: Technique unknown for troop id: slinger is not valid.");
  // The dummy was created last and so is found at the end of the list. It belongs to the defender,
  // and its centre is exactly the place aimed at.
  const TileEntity& dummy = *battle.World().Entities().All().back();
  EXPECT_EQ(dummy.TemplateAsTroop(), &battle.Troop("target-dummy-1")) << "it uses the one it has";
  EXPECT_EQ(&dummy.Owner(), battle.World().DefensiveOwner());
  EXPECT_EQ(dummy.CenterPosition(), (Vector3{36, 21, 0}));
}

TEST(InputProcessor, TheCameraMovesOnlyForThoseWhoTrackIt) {
  LiveBattle battle;
  std::vector<float> durations;
  const auto watch = battle.World().InputProcessor().cameraMoved.Subscribe(
      [&](const CameraMove& move) { durations.push_back(move.seconds); });
  // Nobody tracks the camera yet, so this gives no move; otherwise 0.5 would head the list below.
  Play(battle, "type: Type_Camera camera { tickCount: 5 }");
  battle.World().InputProcessor().trackCamera = true;
  for (const std::string ticks : {"0", "1", "20"}) {
    Play(battle, "type: Type_Camera camera { tickCount: " + ticks + " }");
  }
  // 20 ticks last 2 seconds. The inputs with 0 and 1 ticks yield just one move between them, and
  // it takes no time.
  EXPECT_EQ(durations, (std::vector<float>{0, 2}));
}

}  // namespace
}  // namespace vorn
