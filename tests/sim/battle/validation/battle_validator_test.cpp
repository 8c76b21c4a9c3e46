/*
 * Replays recorded battles through BattleValidator and checks that it reproduces the result,
 * refuses bad requests with the right status and stays within its limits. A request carries the
 * result with its replay, the layout and optionally a config; Validate plays it and either returns
 * a fresh result or throws a ValidatorException. StatusOf turns both outcomes into a number for
 * the tables, and Comparable reduces a result to text without the parts of its log that differ
 * between runs. The last tests cover the cache of configs fetched by URL.
 */
#include "sim/battle/validation/battle_validator.h"

#include <gtest/gtest.h>

#include <functional>
#include <future>
#include <limits>
#include <random>

#include "foundation/codec/wire_error.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/small_client.h"
#include "sim/battle/validation/recorded_battle.h"
#include "sim/world/determinism_log.h"
#include "system/network/http_server.h"

namespace vorn {
namespace {

using Request = validator::ReqValidateBattle;

// 0 when it is validated.
int StatusOf(BattleValidator& validator, const Request& request) {
  try {
    // A response without a result gives -1, so it can be mistaken neither for success nor for a
    // status. Exceptions of other types pass through and fail the test.
    return validator.Validate(request).battleResult ? 0 : -1;
  } catch (const ValidatorException& refusal) {
    return static_cast<int>(refusal.StatusCode());
  }
}

// Takes a copy, so the caller's result keeps its full log.
std::string Comparable(model::BattleResultTO result) {
  result.debugInfo = StripNonDeterministicLog(result.debugInfo);
  return veskel::ToJson(result);
}

// The order of members matters: the validator is built from data and has to be destroyed before
// it.
class Validator : public testing::Test {
 protected:
  CapturedLog log;
  const GameData data{SmallConfig()};
  BattleValidator validator{data};
};

TEST_F(Validator, TheSmallBattleIsWonByTheOldRulesAndByTheNew) {
  std::string newRules;
  for (const char* feature :
       {"UseNewEffectStackKeyHandling", "UnifiedRangeCheck", "NewStunDuringTroopOnTroop",
        "EffectRefreshInformsPreviousProducer", "EnableHalfwayLerp"}) {
    newRules += fmt::format("clientFeatures {{ id: '{}' enabledNonDebug: true }}", feature);
  }
  // The empty text leaves the features out and so plays by the old rules. Both rounds must give
  // the same outcome, although their logs may differ.
  for (const std::string& rules : {std::string(), newRules}) {
    Request request = SmallRequest();
    request.config = SmallConfig(rules);
    const validator::RespValidateBattle response = validator.Validate(request);
    const model::BattleResultTO& result = *response.battleResult;
    EXPECT_TRUE(result.attackerWon) << result.debugInfo;
    EXPECT_EQ(result.destruction, 100);
    EXPECT_EQ(result.castleDestruction, 1);
    EXPECT_EQ(Experience(result), (std::vector{20, 20}));
    EXPECT_EQ(result.replay->inputs.back().type, model::PlayerInputTO::Type::Ended);
    EXPECT_NE(result.debugInfo.find("\n#RC:1 PRC:-1 w"), std::string::npos);
    EXPECT_FALSE(response.hostname.empty());
  }
}

TEST_F(Validator, ALiveBattleComesOutTheSameFromItsRecording) {
  // The additions bring a vault that stores gold and a boost with a level that starts at castle
  // level 3, so loot and boosts are part of the comparison too.
  SmallClient client(R"(buildings { id: "b.vault" base_entity { hp: 100 } width: 2 height: 2
      defensiveValue: 1 mana: 1 buildingUpgradePath_id: "u.tower"
      resourceStorageType: ResourceType_Gold resourceStorageAmount: 500 }
      resourceTemplates { type: ResourceType_Gold }
      clientFeatures { id: "BoostHQScaling" enabledNonDebug: true }
      boosts { id: "rain" ability_id: "a.strike"
               boostLevels { fromCastleLevel: 3 modifier { damageMultiplier: 2 } } })");
  client.SetFeature(ClientFeatureType::RecordBattleSessionStackTraces, true);
  client.host.headless = false;
  // The vault's id 3 appears twice, in the raidable list and in the layout. The two must agree for
  // the 300 gold to belong to the building that gets destroyed.
  const auto opponent = SmallClient::Opponent(
      R"(battleType: BattleType_BTPvP raidable { buildings { buildingId: 3
         type: RaidableBuildingType_Storage resource { type: ResourceType_Gold amount: 300 } } })",
      kSmallBase + R"(entities { type: LayoutEntityType_Building id: 3 entityId: "b.vault"
                                 x: 33 y: 5 building {} })");
  const PVPWorldSetup& setup = client.Build(PVPWorldSetup::Create(client.host, opponent));
  // The troops, the technique and the boost come at different ticks, so a replay that shifts an
  // input by even one tick can come out differently.
  client.Tick(123);
  client.Deploy("t.mel", 6);
  client.Deploy("t.gun", 10);
  client.Tick(50);
  // Noted during the live battle alone; stripping has to remove it, or the logs compared below
  // would differ.
  client.Session().RecordInteractionLog("APP PAUSE");
  client.world->InputProvider()->AddTechnique("t.gun", 31, 12, "q.strike");
  client.world->InputProvider()->AddBoostDeploy(27, 9, *client.data->GetBoostById("rain"));
  ASSERT_TRUE(client.Finish());
  model::BattleResultTO live = client.Result();
  ASSERT_TRUE(live.attackerWon);
  ASSERT_EQ(live.raided->resources.at(0).storageAmount, 300);
  ASSERT_NE(live.debugInfo.find("\nS "), std::string::npos);

  Request request;
  request.battleResult = live;
  request.battleResult->replay->roostLevel = 3;
  request.villageLayout = setup.layout;
  // Takes just the config part of the client's GameData, so the validator plays with the vault and
  // the boost, which its own config lacks.
  request.config = static_cast<const config::GameConfig&>(*client.data);
  model::BattleResultTO again = *validator.Validate(request).battleResult;
  EXPECT_EQ(StripNonDeterministicLog(again.debugInfo), StripNonDeterministicLog(live.debugInfo));
  // What only the player's own device knows.
  again.timestamp = live.timestamp;
  again.powerCores = live.powerCores;
  // The validator has no user whose points it could read. 100 is what SmallClient gives its user,
  // and this battle leaves it unchanged.
  again.beforeEventPointsBalance = again.afterEventPointsBalance = 100;
  EXPECT_EQ(Comparable(again), Comparable(live));

  // Three answers are possible: true when the replayed battle agrees, nullopt when the result
  // brings no log to compare, and false when they differ.
  EXPECT_EQ(validator.ReportResult(live, setup), true);
  live.debugInfo.clear();
  EXPECT_EQ(validator.ReportResult(live, setup), std::nullopt);
  // The log is still empty here, yet the wrong loot gives false and not nullopt. The logged line
  // names the field, then the claimed 999, then the replayed 300.
  live.raided->resources[0].storageAmount = 999;
  EXPECT_EQ(validator.ReportResult(live, setup), false);
  EXPECT_TRUE(HasLine(client.log.Lines(), "\nraidedGoldStor\t999\t300\n"));
}

TEST_F(Validator, WhatHappensAroundABattleLeavesItsStrippedLogAlone) {
  const Request request = SmallRequest();
  const std::string alone = Comparable(PlayRecordedBattle(data, request)->Result());

  RecordedBattle disturbed(data, request);
  for (; !disturbed.IsFinished(); disturbed.Tick()) {
    // Adds an entry at ticks 0, 3, 6 and so on; neither the outcome nor the stripped log may
    // change.
    if (disturbed.TicksPlayed() % 3 == 0)
      disturbed.World().WorldSession().RecordInteractionLog("X");
  }
  EXPECT_EQ(Comparable(disturbed.Result()), alone);

  // Eight threads share one validator and one request, so state kept between battles would show as
  // a differing result. The async policy forces real threads where the default could run them one
  // after another.
  std::vector<std::future<std::string>> crowd(8);
  for (auto& battle : crowd) {
    battle = std::async(std::launch::async,
                        [&] { return Comparable(*validator.Validate(request).battleResult); });
  }
  for (auto& battle : crowd) EXPECT_EQ(battle.get(), alone);
}

TEST_F(Validator, RefusesWhatIsIncompleteOrWouldCostTooMuch) {
  using Inputs = std::vector<model::PlayerInputTO>;
  const auto inputs = [](Request& r) -> Inputs& { return r.battleResult->replay->inputs; };
  // Gives the request a config of its own before it is spoilt, so the validator's shared data
  // stays as it was for the next case.
  const auto own = [](Request& r) -> config::GameConfig& { return *(r.config = SmallConfig()); };
  // 400 stands for a request that is incomplete or contradicts its config, 413 for one that would
  // cost too much, 502 for a config that could not be fetched, and 0 for a battle that is played.
  // A new limit needs a case just beyond it here.
  const std::tuple<const char*, std::function<void(Request&)>, int> cases[] = {
      {"no result", [](Request& r) { r.battleResult = nullptr; }, 400},
      {"no replay", [](Request& r) { r.battleResult->replay = nullptr; }, 400},
      {"no layout", [](Request& r) { r.villageLayout = nullptr; }, 400},
      {"no inputs", [&](Request& r) { inputs(r).clear(); }, 400},
      {"unknown faction", [](Request& r) { r.battleResult->defenderFaction = "?"; }, 400},
      {"no map", [&](Request& r) { own(r).canvasLayouts[0].width = -5; }, 400},
      {"vast map", [&](Request& r) { own(r).canvasLayouts[0].height = 1 << 30; }, 413},
      {"vast layout", [](Request& r) { r.villageLayout->entities.resize(2001); }, 413},
      {"a host in the layout",
       [](Request& r) {
         // 300 entities are far below the 2001 refused above, so it is the number of troops that
         // is too much here, not the size of the layout.
         r.villageLayout->entities.resize(300, {.type = config::LayoutEntityType::Troop});
       },
       413},
      {"an endless landing", [&](Request& r) { inputs(r).resize(202, inputs(r)[0]); }, 413},
      {"endless inputs", [&](Request& r) { inputs(r).resize(20'001); }, 413},
      {"an end that never comes", [&](Request& r) { inputs(r).push_back(EndAt(1u << 31)); }, 413},
      {"no file is read", [](Request& r) { r.configUrl = "file:///dev/null"; }, 502},
      // These are odd, but battles all the same.
      {"no factions",
       [](Request& r) { r.battleResult->attackerFaction = r.battleResult->defenderFaction = ""; },
       0},
      {"no squad", [](Request& r) { r.battleResult->replay->troops.clear(); }, 0},
      {"empty base", [](Request& r) { r.villageLayout->entities.clear(); }, 0},
      {"empty config",
       [](Request& r) {
         r.config.Ensure();
         // An empty config knows no factions, so names left in the request would be refused as
         // unknown, with 400.
         r.battleResult->attackerFaction = r.battleResult->defenderFaction = "";
       },
       0},
      {"loot of invented types",
       [](Request& r) {
         auto& held = r.battleResult->raidable.Ensure().buildings.emplace_back().resource;
         // Types 0 to 256 make 257 different ones, with an amount of 1 each: their number is
         // refused, not the size of the loot.
         for (uint32_t type = 0; type < 257; ++type)
           held.push_back({config::ResourceType{type}, 1});
       },
       413},
      {"a defender's host", [](Request& r) { r.troopLevels.Ensure().levels.resize(5'001); }, 413},
      {"a hoard of cores", [](Request& r) { r.powerCoreLevels.Ensure().levels.resize(5'001); },
       413},
      {"nowhere",
       [&](Request& r) {
         // Coordinates that are not finite must neither crash the battle nor keep it from ending.
         inputs(r)[0].deployTroop->x = std::numeric_limits<float>::quiet_NaN();
         r.villageLayout->entities[1].y = std::numeric_limits<float>::infinity();
       },
       0},
      {"the last ticks that there are",
       [&](Request& r) {
         for (auto& input : inputs(r)) input.tickNumber -= 101;
         r.battleResult->timestamp = UINT64_MAX / 2;
       },
       0},
  };
  for (const auto& [name, spoil, status] : cases) {
    Request request = SmallRequest();
    spoil(request);
    EXPECT_EQ(StatusOf(validator, request), status) << name;
    // Checked after refusals as well, since a world that stayed counted would look like one still
    // running.
    EXPECT_EQ(validator.GetRunningWorldsCount(), 0) << name;
  }
}

TEST_F(Validator, StopsABattleThatOutgrowsItsMemoryOrItsTime) {
  Request swarm = SmallRequest();
  for (config::AbilityTemplate& ability : (swarm.config = SmallConfig())->abilities) {
    if (ability.id == "a.shot") ability.spawnProjectiles_id.resize(50'000, "p.shell");
  }
  // 2 << 20 bytes are 2 MiB. The plain battle is tried first, to show that it fits and that the
  // refusal is due to the swarm.
  BattleValidator frugal(data, {.limits = {.maxWorldBytes = 2 << 20}});
  EXPECT_EQ(StatusOf(frugal, SmallRequest()), 0);
  EXPECT_EQ(StatusOf(frugal, swarm), 413);

  Request wordy = SmallRequest();  // its log names the castle when that falls
  std::string& castle = (wordy.config = SmallConfig())->buildings[0].id;
  // append changes the id in the config and returns that same string, so layout and config still
  // agree on the name. Otherwise the layout would point to a building that does not exist.
  wordy.villageLayout->entities[0].entityId = castle.append(DeterminismLog::kMaxSize, 'e');
  EXPECT_EQ(StatusOf(validator, wordy), 413);

  // An empty duration is zero, so the time is already up when the battle starts.
  BattleValidator hasty(data, {.limits = {.maxDuration = {}}});
  EXPECT_EQ(StatusOf(hasty, SmallRequest()), 413);
}

// Each of these configs would keep a core busy for minutes, without the end of a tick between.
TEST_F(Validator, ItsTimeLimitHoldsInsideATickAndWhileTheWorldIsBuilt) {
  using Config = config::GameConfig;
  // These indexes depend on the order of entries in SmallConfig; whoever reorders them must adjust
  // both helpers.
  const auto shot = [](Config& game) -> config::AbilityTemplate& { return game.abilities[1]; };
  const auto tower = [](Config & game) -> auto& {
    return game.entityCombatAbilitiesTemplates[2];
  };
  // The first case meets the costly effect when a shot is fired, the second when the tower gets
  // its passive effects as the base is built. The third is costly by the sheer number of troops
  // from one shot.
  const std::pair<const char*, std::function<void(Config&)>> cases[] = {
      {"tags in a tick", [&](Config& game) { shot(game).effects_id = {"e.tags"}; }},
      {"tags in the base", [&](Config& game) { tower(game).passiveEffects_id = {"e.tags"}; }},
      {"a crowd", [&](Config& game) { shot(game).spawnTroops_id.resize(20'000, "t.mel"); }},
  };
  BattleValidator hasty(data, {.limits = {.maxDuration = std::chrono::milliseconds(100)}});
  for (const auto& [name, spoil] : cases) {
    Request request = SmallRequest();
    request.config = SmallConfig("effects { id: 'e.tags' modifyTagEffect {} }");
    // SmallConfig puts the extra text last, so back() is the effect just added.
    request.config->effects.back().modifyTagEffect->addTags.resize(300'000, "tag");
    spoil(*request.config);
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(StatusOf(hasty, request), 413) << name;
    // A hundred times the limit, to allow for slow machines, yet far below the minutes that an
    // unchecked loop would take.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10)) << name;
  }
}

TEST_F(Validator, AnswersOrRefusesWhateverBytesAreSpoilt) {
  Request whole = SmallRequest();
  whole.config = SmallConfig();
  BattleValidator brief(data, {.limits = {.maxTicks = 300}});
  // The fixed seed gives the same sequence in every run, so a failure can be repeated.
  std::mt19937 random(1);
  std::map<int, int> statuses;
  for (int i = 0; i < 300; ++i) {
    // Encoded anew in each round, so damage does not pile up: at most two bytes differ from the
    // whole request.
    std::string bytes = veskel::ToBytes(whole);
    for (int k = 0; k < 2; ++k) {
      const size_t place = random() % bytes.size();
      bytes[place] = static_cast<char>(random());
    }
    try {
      // Bytes that cannot be decoded end in the WireError below and are not counted; an exception
      // of another type would fail the test.
      ++statuses[StatusOf(brief, veskel::FromBytes<Request>(bytes))];
    } catch (const veskel::WireError&) {
    }
  }
  // Guards the test itself: if nearly everything were refused, hardly a battle would be played
  // with damaged data.
  EXPECT_GT(statuses[0], 20);
  EXPECT_EQ(statuses[500], 0);
}

TEST_F(Validator, TakesTheConfigOfTheRequestElseOfItsUrlElseItsOwn) {
  const auto version = [](int32_t number) {
    config::GameConfig config = SmallConfig();
    config.battleConfig->battleConfigVersion = number;
    return config;
  };
  const HttpServer server({{"/2", HttpAnswer("200 OK", veskel::ToBytes(version(2)))},
                           {"/damaged", HttpAnswer("200 OK", "\x0a\x7f")}});
  std::vector<std::string> lines;
  BattleValidator talking(data, {.systemLog = {[&](const auto& line) { lines.push_back(line); }}});
  Request request = SmallRequest();
  // The replay of the result names the version of the config that was played, which shows which of
  // the three sources was used.
  const auto used = [&] { return talking.Validate(request).battleResult->replay->configVersion; };

  EXPECT_EQ(used(), 1);
  request.configUrl = server.Url("/2");
  request.config = version(3);
  // With both present the request's own config wins, and the server is not even asked.
  EXPECT_EQ(used(), 3);
  EXPECT_EQ(server.Requests(), 0);
  request.config = nullptr;
  EXPECT_EQ(used(), 2);
  // The second use comes from the cache, so the count of requests stays at 1.
  EXPECT_EQ(used(), 2);
  EXPECT_EQ(server.Requests(), 1);
  EXPECT_TRUE(HasLine(lines, ": Cached config version "));

  request.configUrl = server.Url("/damaged");
  EXPECT_EQ(StatusOf(talking, request), 502);
  EXPECT_EQ(StatusOf(talking, request), 502);
  // Failures are not cached: one request for the good config and two for the damaged one make 3.
  EXPECT_EQ(server.Requests(), 3);

  request.configUrl = "\x1b[2J\n";
  EXPECT_EQ(StatusOf(talking, request), 502);
  // The escape character and the newline both become spaces, so an odd URL cannot break the log
  // line or steer a terminal.
  EXPECT_TRUE(lines.back().ends_with(": Fetching config from  [2J ")) << lines.back();
}

TEST(ConfigCache, ForgetsTheConfigThatWasUsedLongestAgo) {
  const HttpServer server({{"/", HttpAnswer("200 OK", "")}});
  ConfigCache cache({}, {}, {});
  const auto get = [&](size_t i) {
    // The number after the question mark makes each URL a different key, while the server answers
    // the same path with the same empty body.
    return cache.GetConfigFromUrl(server.Url(fmt::format("/?{}", i)));
  };
  const auto favourite = get(0);
  const auto forgotten = get(1);
  // Together with 0 and 1 this asks for kCapacity + 1 configs, one more than fit. Config 0 is used
  // again before each new one, so 1 is the oldest when room is needed.
  for (size_t i = 2; i <= ConfigCache::kCapacity; ++i) {
    EXPECT_EQ(get(0), favourite);
    get(i);
  }
  EXPECT_EQ(get(0), favourite);
  // Compares what the cache handed out, not the contents, which are equal; a difference means that
  // it was loaded again.
  EXPECT_NE(get(1), forgotten);
}

TEST(ConfigCache, HoldsOnlySoManyBytes) {
  // Two bytes on the wire for each.
  const auto padded = [](size_t records) {
    config::GameConfig config;
    config.abilities.resize(records);
    return HttpAnswer("200 OK", veskel::ToBytes(config));
  };
  constexpr size_t kBytes = 1000 * sizeof(config::AbilityTemplate);
  const HttpServer server({{"/large", padded(1000)}, {"/vast", padded(3000)}});
  // One config may decode to the size of 2000 abilities and the cache may hold 3000. Three large
  // ones have 1000 each, but the configs themselves take room as well, so the third pushes out the
  // first.
  ConfigCache cache({.maxDecodedBytes = 2 * kBytes, .maxCachedConfigBytes = 3 * kBytes}, {}, {});
  const auto get = [&](const char* path) { return cache.GetConfigFromUrl(server.Url(path)); };

  const auto first = get("/large?1");
  const auto second = get("/large?2");
  get("/large?3");
  // Asked before the first one, because loading that again needs room and could push this one out.
  EXPECT_EQ(get("/large?2"), second);
  EXPECT_NE(get("/large?1"), first);
  try {
    get("/vast");
    // Reached only if nothing was thrown. The vast config is a few thousand bytes on the wire, so
    // it is the decoded size of 3000 abilities that has to be refused.
    ADD_FAILURE() << "it was decoded";
  } catch (const ValidatorException& refusal) {
    EXPECT_EQ(refusal.StatusCode(), ValidatorStatus::OverLimit);
  }
}

}  // namespace
}  // namespace vorn
