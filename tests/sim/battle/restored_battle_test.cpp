/*
 * Restores an interrupted attack on a war node from its recorded progress and checks where the
 * battle stands once the recorded inputs have been replayed. SmallClient supplies the host, and
 * RestorePreviousWarNodeAttack returns the world that the test puts into the client. The director,
 * session and result are read through that world, so it has to be in place first.
 */
#include "sim/battle/restored_battle.h"

#include <gtest/gtest.h>

#include <limits>

#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/small_client.h"

namespace vorn {
namespace {

TEST(RestoredBattle, StandsRightAfterItsLastInput) {
  const auto deploy = [](const std::string& troop, int tick) {
    return fmt::format(R"(inputs {{ type: Type_DeployTroop tickNumber: {}
                                    deployTroop {{ x: 38 y: 6 troopId: "{}" }} }})",
                       tick, troop);
  };
  // The replay starts 30 ticks before the earliest input, though not below 0, and stops one tick
  // past the last. Inputs at 140 and 120 thus give 90-140 and tick 141, whatever their order. An
  // Ended input at 30 leaves the world at 31, while the logged range still runs to 90.
  const struct {
    std::string inputs;
    const char* logged;
    uint32_t tick;
    BattleDirectorStage stage;
  } cases[] = {
      {"", "RESUMED ", 0, BattleDirectorStage::NotStarted},
      {deploy("t.mel", 3) + deploy("t.gun", 45), "RESUMED 0-45 ", 46, BattleDirectorStage::Started},
      {deploy("t.mel", 140) + deploy("t.gun", 120), "RESUMED 90-140 ", 141,
       BattleDirectorStage::Started},
      {deploy("t.mel", 20) + "inputs { type: Type_Ended tickNumber: 30 }" + deploy("t.gun", 90),
       "RESUMED 0-90 ", 31, BattleDirectorStage::Finished},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.logged);
    SmallClient client;
    client.world = RestorePreviousWarNodeAttack(client.host, SmallClient::Opponent(R"(progress {
            troops { troopConfigId: "t.mel" shuttleId: "s1" }
            troops { troopConfigId: "t.gun" shuttleId: "s1" })" + test.inputs + "}"),
                                                "n1");

    EXPECT_EQ(client.world->TickNumber(), test.tick);
    EXPECT_EQ(client.Director().Stage(), test.stage);
    EXPECT_FALSE(client.Director().isRestoring);
    EXPECT_NE(client.Session().GetDebugLog().find(test.logged), std::string::npos);
    const auto& setup = static_cast<const PVPWorldSetup&>(client.world->Setup());
    EXPECT_TRUE(setup.isRestoredBattle && !setup.battleIntro && setup.isWar);
    // Only a record without inputs still takes its troops from the user.
    EXPECT_EQ(setup.getTroopsFromUser, test.inputs.empty());
    EXPECT_EQ(client.Result().contestNodeId, "n1");
  }
}

// A client says when it was. Who only looks around has begun no battle, so no time limit ends it.
TEST(RestoredBattle, EndsWhateverTheTicks) {
  constexpr uint32_t kHighest = std::numeric_limits<uint32_t>::max();
  // From 0 to the highest tick there would be over four billion ticks to replay, and no world
  // comes back. With both inputs at the highest tick the span is short, so the world is restored.
  for (const uint32_t first : {0u, kHighest}) {
    SmallClient client;
    client.world =
        RestorePreviousWarNodeAttack(client.host,
                                     SmallClient::Opponent(fmt::format(
                                         "progress {{ inputs {{ type: Type_Camera tickNumber: {} }}"
                                         " inputs {{ type: Type_Camera tickNumber: {} }} }}",
                                         first, kHighest)),
                                     "n1");
    EXPECT_EQ(client.world != nullptr, first == kHighest);
  }
}

}  // namespace
}  // namespace vorn
