/*
 * Plays back stored battles and visits bases without fighting. ReplayOf joins the small base with
 * a result written as text, from which the setup takes players, inputs and kind of battle.
 * Building the world brings it to its first tick, and from there the inputs are handed over by
 * tick until the recorded end, where the outcome is compared with the stored one. Visits use the
 * same client, but start no battle.
 */
#include <gtest/gtest.h>

#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/small_client.h"
#include "sim/battle/setups/visits/visit_world_setup.h"

namespace vorn {
namespace {

config::VillageLayout SmallBase() {
  return FromText<config::VillageLayout>(kSmallBase);
}

std::unique_ptr<ReplayWorldSetup> ReplayOf(SmallClient& client, const std::string& result) {
  return std::make_unique<ReplayWorldSetup>(client.host, SmallBase(),
                                            FromText<model::BattleResultTO>(result));
}

TEST(Replay, BeginsThreeSecondsEarlyAndHandsEachInputOverOnItsTick) {
  SmallClient client;
  // Thirty ticks before 12 would be below zero, so the replay starts at 0.
  client.Build(ReplayOf(client, "replay { inputs { tickNumber: 12 } }"));
  EXPECT_EQ(client.world->TickNumber(), 0u);

  // The ticks are out of order on purpose, and seedAtTick only marks each input. Inputs are sorted
  // by tick, and the two at 100 keep their stored order, which gives 1 to 5. The start is 100 - 30
  // = 70, and the end at 110 leaves the world at 111.
  client.Build(ReplayOf(client, R"(replay {
      inputs { tickNumber: 100 seedAtTick: 1 } inputs { tickNumber: 105 seedAtTick: 4 }
      inputs { tickNumber: 101 seedAtTick: 3 } inputs { tickNumber: 100 seedAtTick: 2 }
      inputs { tickNumber: 110 seedAtTick: 5 type: Type_Ended } })"));
  EXPECT_EQ(client.world->TickNumber(), 70u);
  client.Deploy("t.mel");  // a replay takes no live input,
  client.Retreat();        // and no other end than its own
  ASSERT_TRUE(client.Finish());
  EXPECT_EQ(client.world->TickNumber(), 111u);
  std::vector<int32_t> order;
  // Kept in a variable because the loop below walks through inputs that the result owns.
  const model::BattleResultTO result = client.Result();
  for (const auto& input : result.replay->inputs) order.push_back(input.seedAtTick);
  EXPECT_EQ(order, (std::vector{1, 2, 3, 4, 5}));
}

TEST(Replay, AnOldResultGetsTheUsersFactionOnHisSide) {
  SmallClient client("canvases { id: 'home' } canvases { id: 'pvp' }");
  const QueryEnv env{*client.data};
  // Neither side has a faction in this result, so the user's own is filled in on the side that
  // bears his id. The same side decides the canvas: pvp when he attacked, home when he defended.
  const auto attack = ReplayOf(client, "attackerClide: 'me' defenderClide: 'you'");
  EXPECT_EQ(attack->Attacker()->faction->id, "lum");
  EXPECT_EQ(attack->GetCanvasConfig(env)->id, "pvp");
  const auto defence = ReplayOf(client, "attackerClide: 'you' defenderClide: 'me'");
  EXPECT_EQ(defence->Defender()->faction->id, "lum");
  EXPECT_EQ(defence->GetCanvasConfig(env)->id, "home");
  // Once one faction is recorded the result no longer counts as old, and the attacker's missing
  // one stays null.
  EXPECT_EQ(ReplayOf(client, "attackerClide: 'me' defenderFaction: 'vor'")->Attacker()->faction,
            nullptr);
}

TEST(Replay, OfAReplayIsOfTheSameBattleAndOutlastsTheFirst) {
  SmallClient client;
  auto first =
      ReplayOf(client, "type: BattleType_BTPointEvent contestNodeId: 'n' defenderName: 'Ada'");
  first->rewards.winningResources.Set(config::ResourceType::Honour, -3);
  first->endedReplayOverride = [] {};
  const PlayerProfile* defender = first->Defender()->profile;

  // Built with an empty layout, so whatever the second replay knows beyond the result has to come
  // through CopyTo.
  ReplayWorldSetup second(client.host, {}, first->Result());
  first->CopyTo(second);
  // Destroying the first replay shows that the copy owns or shares what it uses. The defender's
  // profile must still be the same object, not merely an equal one.
  first.reset();
  EXPECT_EQ(second.GetBattleType(), config::BattleType::BTPointEvent);
  EXPECT_EQ(second.layout.entities.size(), SmallBase().entities.size());
  EXPECT_EQ(second.rewards.winningResources.Get(config::ResourceType::Honour), -3);
  EXPECT_TRUE(second.endedReplayOverride);
  EXPECT_EQ(second.Defender()->name, "Ada");
  EXPECT_EQ(second.Defender()->profile, defender);
  EXPECT_TRUE(second.GetTroopLevelsTO().levels.empty());
}

TEST(Replay, OfARaidHasItsDamageBeforeTheFirstTick) {
  SmallClient client;
  client.host.headless = false;
  auto setup = ReplayOf(client, "");
  // Has to be set before Build, as the checks follow with no tick in between: the castle stands at
  // 30 of 600 and the tower is already dead.
  setup->buildingHealth = {{1, 30, 600}, {2, 0, 300}};
  client.Build(std::move(setup));
  EXPECT_EQ(client.Building(1).Health(), 30);
  EXPECT_TRUE(client.Building(2).Dead());
}

TEST(Replay, TellsAtItsEndWhetherItWentAsTheBattleDid) {
  // The second and third cases store the same text and both have a destruction of 0. With a view
  // that counts as a match, but headless the differing debug info is enough to report the replay
  // as out of sync. In the last case the destruction itself differs, 0 against 7, and the battle's
  // id is logged too.
  const struct {
    const char* stored;
    bool headless;
    const char* logged;
  } cases[] = {
      {"", false, "There was no debug info in source"},
      {"debugInfo: 'other'", false, "Replay matched up to source!"},
      {"debugInfo: 'other'", true, "out of sync: destruction in replay 0 vs  0 from original."},
      {"destruction: 7 battleId: 'b7'", false, "0 vs  7 from original.\nbattleId b7\n"},
  };
  for (const auto& test : cases) {
    SmallClient client;
    client.host.headless = test.headless;
    ReplayWorldSetup& setup = client.Build(ReplayOf(client, std::string(test.stored) + R"( replay {
        inputs { type: Type_Camera tickNumber: 1 camera { x: 3 y: 4 fov: 25 } }
        inputs { type: Type_Ended tickNumber: 2 } })"));
    // Takes the place of the usual way home, so the calls end with back.
    setup.endedReplayOverride = [&] { client.calls.push_back("back"); };
    EXPECT_TRUE(client.Run(client.Session().OnAfterWorldViewLoaded()));
    ASSERT_TRUE(client.Finish());
    client.Session().OnEndOfSession();
    EXPECT_TRUE(HasLine(client.log.Lines(), test.logged)) << test.logged;
    EXPECT_EQ(client.calls, (Calls{"replay hud", "camera 3,4 at 25", "back"}));
    EXPECT_FALSE(client.host.Battle().CollectReturnFromBattleMap()) << "nobody was away";
  }
}

TEST(Replay, WithoutAViewOfItsOwnBeginsAtTheLanding) {
  // Both views lie on the line from 27.5,9.5, where the intro's camera looks, towards the landing.
  // For 1,30 it is a fifth of the way: 27.5 - 5.3 = 22.2 and 9.5 + 4.1 = 13.6. For 47.5,9.5 it is
  // 6 along x, which gives 33.5.
  const struct {
    const char* landing;
    const char* view;
  } cases[] = {{"x: 1 y: 30", "camera 22.2,13.6 at 70"},
               {"x: 47.5 y: 9.5", "camera 33.5,9.5 at 70"}};
  for (const auto& test : cases) {
    SmallClient client;
    client.Build(ReplayOf(client, fmt::format(R"( replay {{
        inputs {{ type: Type_DeployTroop tickNumber: 1 deployTroop {{ {} }} }} }})",
                                              test.landing)));
    EXPECT_TRUE(client.Run(client.Session().OnAfterWorldViewLoaded()));
    EXPECT_EQ(client.calls, (Calls{"replay hud", test.view}));
  }
}

TEST(Visit, ShowsAnotherPlayersBaseInPeace) {
  SmallClient client;
  auto visited = std::make_unique<PlayerProfile>(client.context);
  visited->SetName("Ada");
  VisitWorldSetup& setup =
      client.Build(std::make_unique<VisitWorldSetup>(client.host, SmallBase(), std::move(visited)));
  EXPECT_EQ(setup.Defender()->name, "Ada");
  EXPECT_EQ(setup.GetWorldFaction()->id, "lum");
  // A plain visit has no director at all, so code shared with battles must allow for null. The
  // hundred ticks below run without one.
  EXPECT_EQ(client.world->BattleDirector(), nullptr);
  EXPECT_TRUE(client.Run(client.Session().OnAfterWorldViewLoaded()));
  EXPECT_TRUE(client.Run(client.Session().OnWorldViewArrival()));
  client.Tick(100);
  client.Session().OnEndOfSession();
  // Destroys the world from inside OnEndOfSession, so nothing after the override may touch the
  // world or its setup. It also replaces the default exit, which is why home is recorded only
  // once.
  setup.exitOverride = [&] { client.world.reset(); };
  client.Session().OnEndOfSession();
  EXPECT_EQ(client.calls, (Calls{"visit hud", "base intro 0", "home"}));
  EXPECT_EQ(client.world, nullptr);
}

TEST(Visit, ScoutingARaidBaseStartsNoBattleThoughItsLockHasRunOut) {
  SmallClient client;
  // Unlike a plain visit this world does have a director. An attack whose lock ends now would
  // finish at its first tick, but scouting has to stay at NotStarted, and no start of a battle is
  // reported.
  client.Build(std::make_unique<VisitRaidWorldSetup>(
      client.host, SmallBase(), std::vector<WorldPlayerInfo>(),
      RaidTarget{.buildingHealth = {{1, 30, 600}, {2, 0, 300}}, .lockExpiry = client.now}));
  EXPECT_EQ(client.Building(1).Health(), 30);
  EXPECT_TRUE(client.Run(client.Session().OnWorldViewArrival()));
  EXPECT_FALSE(client.Finish());
  EXPECT_EQ(client.Director().Stage(), BattleDirectorStage::NotStarted);
  EXPECT_EQ(client.calls, Calls{"base intro 30"});
}

}  // namespace
}  // namespace vorn
