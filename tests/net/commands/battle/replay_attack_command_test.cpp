/*
 * Asks for replays and checks what comes of the replies. Execute sends the request and returns a
 * result, the test answers it, and MakeWorldSetup then gives either a world setup or a
 * ReplayFailure in one variant. Taking the wrong one with std::get throws, so a test fails there
 * by itself. One test fights a real battle first and feeds its record back, the others use written
 * replies.
 */
#include "net/commands/battle/replay_attack_command.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "net/commands/battle/battle_client.h"

namespace vorn {
namespace {

using ReplaySetup = std::unique_ptr<ReplayWorldSetup>;

TEST(ReplayAttackCommand, ASavedBattleComesBackAndGoesTheSameWay) {
  BattleClient client;
  client.Attack();
  client.Deploy();
  client.FightToTheEnd();
  // A copy, because the record is still needed for the request and the reply after its save
  // command has been flushed.
  const model::BattleResultTO saved = *client.Last().reqSaveBattle->battleResult;
  client.Flush();

  int finished = 0;
  const auto command = ReplayAttackCommand::ForUserBeingAttacked(saved, [&] { ++finished; });
  const VornServiceResult result = command.Execute(client.Online());
  EXPECT_EQ(client.Last().replay->replayId, "b7");
  EXPECT_EQ(client.Last().replay->attackClide, client.User().clide);
  auto reply =
      FromText<VornServiceResp>("replay { masked: true villageLayout {" + kTillBase + "} }");
  // The record goes in as it was saved, so the replay runs on the very inputs of the battle.
  reply.replay->battleResult = saved;
  client.Answer(reply);

  auto setup = std::get<ReplaySetup>(command.MakeWorldSetup(client.Online(), result));
  EXPECT_TRUE(setup->isUserAttackedReplay && setup->canShare && setup->masked);
  // Cancelling and ending both lead to the one callback given above, hence a count of 2. They must
  // be called before the setup is moved into the world.
  setup->cancelledReplayOverride();
  setup->endedReplayOverride();
  EXPECT_EQ(finished, 2);
  // Read now, since Enter destroys the first world.
  const uint32_t ticks = client.world->TickNumber();
  client.Enter(std::move(setup));
  client.FightToTheEnd();
  EXPECT_TRUE(client.Director().attackerWon);
  // The first world was ticked 2001 times, once in Deploy, and the replay 2000 times. Equal
  // numbers therefore also show that the count stands still once a battle is over.
  EXPECT_EQ(client.world->TickNumber(), ticks);
  // A replay neither pays nor saves, so it queues no command.
  EXPECT_TRUE(client.Queued().empty());
}

// Read from the demo config, so the cases below still hold when its version changes.
int32_t OwnRules() {
  return DemoGame().WorldConfig().battleConfigVersion;
}

TEST(ReplayAttackCommand, SaysWhyThereIsNothingToShow) {
  // Builds a reply with the given versions and number of landings. Doubled braces come out of
  // fmt::format as single ones.
  const auto stored = [](int rules, int engine, int landings = 1) {
    std::string inputs;
    for (; landings > 0; --landings) inputs += "inputs { deployTroop {} } ";
    return fmt::format(
        "replay {{ villageLayout {{}} battleResult {{ replay {{ configVersion: {} engineVersion: "
        "{} {} }} }} }}",
        rules, engine, inputs);
  };
  // The first two replies are both empty; the first client goes offline and the second gets an
  // empty answer. In the fifth case rules and engine are both off, and the rules are what gets
  // reported. The last has matching versions but 201 landings, which is refused as well.
  const std::pair<std::string, ReplayFailure> cases[] = {
      {"", ReplayFailure::Offline},
      {"", ReplayFailure::General},
      {"replay { villageLayout {} battleResult {} }", ReplayFailure::General},
      {"replay { battleResult { replay {} } }", ReplayFailure::General},
      {stored(OwnRules() + 1, 39), ReplayFailure::RulesMismatch},
      {stored(OwnRules(), 39), ReplayFailure::EngineMismatch},
      {stored(OwnRules(), 40, 201), ReplayFailure::General}};
  for (const auto& [reply, failure] : cases) {
    TestClient client;
    const ReplayAttackCommand command;
    const VornServiceResult result = command.Execute(client.Online());
    failure == ReplayFailure::Offline ? client.GoOffline() : client.Answer(reply);
    EXPECT_EQ(std::get<ReplayFailure>(command.MakeWorldSetup(client.Online(), result)), failure)
        << reply;
  }
}

TEST(ReplayAttackCommand, ARaidsBaseHasTheDamageThatItHadThen) {
  TestClient client;
  const ReplayAttackCommand command;
  const VornServiceResult result = command.Execute(client.Online());
  // Rules and engine version must both fit here, or the result would be a failure and not a setup.
  client.Answer(fmt::format(
      R"(replay {{ villageLayout {{}}
         battleResult {{ replay {{ configVersion: {} engineVersion: 40 inputs {{}} }} }}
         allianceRaidBattleInfo {{ allianceRaidBaseId: "gate" buildingHealthTOs {{ health: 30 }} }} }})",
      OwnRules()));
  const auto setup = std::get<ReplaySetup>(command.MakeWorldSetup(client.Online(), result));
  EXPECT_EQ(setup->raidBaseId, "gate");
  EXPECT_EQ(setup->buildingHealth.at(0).health, 30);
}

}  // namespace
}  // namespace vorn
