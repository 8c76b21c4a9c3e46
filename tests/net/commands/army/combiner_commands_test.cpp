/*
 * Takes a combiner through its unlock, level, rank and lab activation, and checks the prices in
 * the requests against what leaves the stock. The steps build on one another: a combiner must be
 * unlocked before it can be raised or activated, and an upgrade is started by one command and
 * finished by another after time has passed. A command that does not apply queues nothing, which
 * the tests see from an empty queue or an unchanged last request.
 */
#include "net/commands/army/combiner_commands.h"

#include <gtest/gtest.h>

#include "model/army/combiners/player_combiners.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

using config::ResourceType;
using namespace std::chrono_literals;

// He has the four troops of Zenith, which these tests let form it with any stars.
struct CombinerCommands : testing::Test {
  // Each of the four resources starts at 500, so what a test has spent is 500 less the stock.
  CombinerCommands() {
    for (const auto type : {ResourceType::CombinerSpark1, ResourceType::CombinerSpark2,
                            ResourceType::Kelmite, ResourceType::Premium}) {
      stock.Set(type, 500);
    }
  }
  // The order matters: skipping has no effect until the unlock has begun.
  void Unlock() {
    StartUnlockCombinerCommand::CreateAndEnqueue(online, zenith);
    PayToSkipUnlockCombinerCommand::CreateAndEnqueue(online, zenith);
  }

  TestClient client{{.editConfig =
                         [](config::GameConfig& config) {
                           // Lines that ask for no stars are left at zero; the others are set to
                           // 3.
                           for (auto& line : config.troopUpgradePaths) {
                             if (line.troopStars > 0) line.troopStars = 3;
                           }
                         },
                     .editPlayer =
                         [](model::PlayerTO& player) {
                           player.troopLevels->levels.emplace_back().troopId = "lum-courier-1";
                         }}};
  // The client has to be declared first, since members are initialised in order and these
  // references point into it.
  OnlineState& online = client.Online();
  StoredResources& stock = client.User().resources;
  Combiner& zenith = *client.User().Combiners().FindCombiner("lum-zenith");
};

TEST_F(CombinerCommands, UnlockOneAndPayForTheTimeThatIsSkipped) {
  // None of the four may go out, because the unlock was never started.
  PayToSkipUnlockCombinerCommand::CreateAndEnqueue(online, zenith);
  LevelUpCombinerCommand::CreateAndEnqueue(online, zenith);
  RankUpCombinerCommand::CreateAndEnqueue(online, zenith);
  ActivateCombinerLabCommand::CreateAndEnqueue(
      online, *client.Data().GetBuildingById("combiner-lab-1")->combinerActivation, &zenith);
  EXPECT_TRUE(client.Queued().empty()) << "before the unlock has begun";

  Unlock();

  EXPECT_TRUE(zenith.Unlocked());
  EXPECT_EQ(client.Queued().at(0).unlockCombiner->costs.at(0).amount, 100);
  EXPECT_EQ(client.Last().payToSkipUnlockCombiner->cost->amount, 19);
  // 500 - 100 for the unlock, and below it 500 - 19 for the skipped time.
  EXPECT_EQ(stock.Get(ResourceType::CombinerSpark1), 400);
  EXPECT_EQ(stock.Get(ResourceType::Premium), 481);
}

TEST_F(CombinerCommands, FinishWhatIsDueForNothingAndStopAtTheTop) {
  Unlock();
  LevelUpCombinerCommand::CreateAndEnqueue(online, zenith);
  EXPECT_EQ(client.Last().levelUpCombiner->upgradeToLevel, 2);
  client.Pass(1h);
  // The hour has passed, so the level is due and finishing it costs 0.
  FinishLevelUpCombinerCommand::CreateAndEnqueue(online, zenith);
  EXPECT_EQ(client.Last().finishLevelUpCombiner->cost->amount, 0);

  RankUpCombinerCommand::CreateAndEnqueue(online, zenith);
  EXPECT_EQ(client.Last().rankUpCombiner->upgradeToRank, 3);
  client.Pass(4h);
  FinishRankUpCombinerCommand::CreateAndEnqueue(online, zenith);
  // Rank 3 is the top, so this queues nothing and the last request is still the one that finished
  // the rank.
  RankUpCombinerCommand::CreateAndEnqueue(online, zenith);

  ASSERT_TRUE(client.Last().finishRankUpCombiner);
  // Here the cost is missing altogether, unlike the level's, which is sent with an amount of 0.
  EXPECT_FALSE(client.Last().finishRankUpCombiner->cost);
  EXPECT_EQ(zenith.LevelTemplate()->id, "lum-zenith-3-2");
  // The unlock left 400, and the upgrades took another 80 of the first spark and 150 of the
  // second.
  EXPECT_EQ(stock.Get(ResourceType::CombinerSpark1), 320);
  EXPECT_EQ(stock.Get(ResourceType::CombinerSpark2), 350);
}

TEST_F(CombinerCommands, ChargeMoreForAnActivationSoonAfterTheLast) {
  Unlock();
  const auto& offer = *client.Data().GetBuildingById("combiner-lab-1")->combinerActivation;

  ActivateCombinerLabCommand::CreateAndEnqueue(online, offer, &zenith);
  EXPECT_EQ(client.User().Combiners().ActivatedUntil(), client.Context().Now() + 10min);
  // No time passes in between, so the first activation is still running and the price rises from
  // 50 to 75.
  ActivateCombinerLabCommand::CreateAndEnqueue(online, offer, &zenith);

  EXPECT_EQ(client.Last().activateCombinerLab->cost->amount, 75);
  EXPECT_EQ(stock.Get(ResourceType::Kelmite), 500 - 50 - 75);
}

}  // namespace
}  // namespace vorn
