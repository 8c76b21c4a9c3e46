/*
 * Tests raising troops: stages that take time in a workshop slot, instant upgrades paid with
 * experience, techniques, and the unlocking of workshop and squad slots. A stage is started in a
 * free slot, which charges the player, and ends either when its time is up or when the rest is
 * paid off; both ways change the troop's id to the next level and hand out that level's reward.
 * AutoUnlockSlots() has to run first, as without it no slot is open. The number of squad slots, by
 * contrast, changes only when the server's reply gives one.
 */
#include "net/commands/army/troop_commands.h"

#include <gtest/gtest.h>

#include "foundation/collections/lists.h"
#include "model/army/troops/player_troops.h"
#include "model/context/player_actions.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

using config::ResourceType;
using namespace std::chrono_literals;

// His vanguard has this level; the fifth takes half an hour in the workshop and has a reward. There
// is room for three.
TestClientOptions WithVanguard(int level, int32_t xp = 0) {
  return {.editConfig =
              [](config::GameConfig& config) {
                // The first slot has no price, the second costs 250 and the third 1000.
                config.globals->workshopSlots = {{ResourceType::Premium},
                                                 {ResourceType::Premium, 250},
                                                 {ResourceType::Premium, 1000}};
                auto* fifth = Find(config.troops, [](auto& t) { return t.id == "lum-vanguard-5"; });
                fifth->upgradeRewards = FromText<config::TutorialGift>(R"(
                    rewards { [com.tavrin.vorn.config.currencyReward] {
                                resource { type: ResourceType_Platinum amount: 7 } } })")
                                            .rewards;
              },
          .editPlayer =
              [=](model::PlayerTO& player) {
                // The troop the player starts with is renamed to the wanted level. The level and
                // experience are captured by value, because the function has returned by the time
                // the client runs this.
                auto* troop = Find(player.troopLevels->levels,
                                   [](auto& t) { return t.troopId == "lum-vanguard-1"; });
                troop->troopId = "lum-vanguard-" + std::to_string(level);
                troop->xp = xp;
                player.profileExtra->unlockedSquadSlots = 9;  // or more power would ask for more
              }};
}

// Starts with the vanguard at level 4, one open workshop slot and enough alloy for its next stage.
struct TroopStageCommands : testing::Test {
  TroopStageCommands() {
    stock.Add(ResourceType::Alloy, 1600);
    troops.AutoUnlockSlots();
    // Empties the queue of whatever the setup sent, so that a test's own first request is at index
    // 0.
    client.Flush();
  }
  void Start(int32_t slot) {
    StartUpgradeTroopStageCommand::CreateAndEnqueue(
        client.Online(), *client.Data().GetTroopById("lum-vanguard-4"), slot);
  }

  TestClient client{WithVanguard(4)};
  StoredResources& stock = client.User().resources;
  PlayerTroops& troops = client.User().Troops();
};

TEST_F(TroopStageCommands, StartOnlyInAFreeSlotAndFinishWhenDue) {
  const int32_t alloy = stock.Get(ResourceType::Alloy);
  for (const int32_t slot : {1, 9, -1, 0, 0}) Start(slot);  // locked, none, none, free, busy
  // Five tries give one request and one charge of 1600; a slot that is locked, out of range or
  // busy must cost nothing.
  ASSERT_EQ(client.QueuedTypes(), std::vector{ReqRepType::UpgradeTroopStage});
  EXPECT_EQ(stock.Get(ResourceType::Alloy), alloy - 1600);
  EXPECT_EQ(client.Last().upgradeTroopStage->startTime,
            troops.UpgradingStages().at(0)->upgradeStageStartTime);

  // One minute more than the half hour the stage takes.
  client.Pass(31min);
  EXPECT_TRUE(troops.TryFinishUpgrades());
  // Index 0 is the start, index 1 the finish.
  const auto body = *client.Queued().at(1).finishTroopStage;
  EXPECT_EQ(body.troopIdBefore, "lum-vanguard-4");
  EXPECT_EQ(body.troopIdAfter, "lum-vanguard-5");
  EXPECT_EQ(body.rewards.size(), 1u);
  // The level's reward adds 7 to the 50 platinum he had.
  EXPECT_EQ(stock.Get(ResourceType::Platinum), 57);
  EXPECT_TRUE(troops.GetTroopLevelByTroopId("lum-vanguard-5"));
}

// Experience alone leads to the second level.
TEST(TroopCommands, StartNoStageForAnOrdinaryLevel) {
  TestClient client{WithVanguard(1)};
  client.User().Troops().AutoUnlockSlots();
  // The slot is opened and its traffic cleared, so only the kind of level can be what stops the
  // command.
  client.Flush();
  StartUpgradeTroopStageCommand::CreateAndEnqueue(client.Online(),
                                                  *client.Data().GetTroopById("lum-vanguard-1"), 0);
  EXPECT_TRUE(client.QueuedTypes().empty());
  EXPECT_TRUE(client.User().Troops().UpgradingStages().empty());
}

TEST_F(TroopStageCommands, SkipForThePriceOfTheTimeLeft) {
  // With no stage running there is nothing to skip, and the call says so by returning false.
  EXPECT_FALSE(PayToSkipUpgradeTroopStageCommand::StartSequence(client.Online(), "lum-vanguard-4"));
  Start(0);
  // The id is the troop's own, which changes meanwhile.
  PayToSkipUpgradeTroopStageCommand::StartSequence(client.Online(),
                                                   troops.UpgradingStages().at(0)->troopId);

  const auto body = client.Queued().at(1).payToSkipTroopStage;
  EXPECT_EQ(body->troopIdBefore, "lum-vanguard-4");
  EXPECT_EQ(body->cost->amount, 9);
  // 100 - 9 = 91. The reward is paid here too, just as if the stage had run its full time.
  EXPECT_EQ(stock.Get(ResourceType::Premium), 91);
  EXPECT_EQ(stock.Get(ResourceType::Platinum), 57);
  // The event names the level reached, not the one the skip began with.
  EXPECT_EQ(client.Tracked("ig.skip").at(0).at("ig_item"), "lum-vanguard-5");
}

TEST(UpgradeTroopInstantCommand, TellsTheTroopBeforeAndAfter) {
  // 130 experience is more than the level needs, so that some is left over.
  TestClient client(WithVanguard(1, 130));
  const auto battle = FromText<model::BattleResultTO>("battleId: 'b7' castleDestruction: 0.99");

  UpgradeTroopInstantCommand::CreateAndEnqueue(client.Online(), "lum-vanguard-1", &battle);

  const auto body = client.Queued().at(0).upgradeTroop;
  // The level uses up 100, and the other 30 carry over to the new one.
  EXPECT_EQ(std::tuple(body->troopIdBefore, body->xpBefore, body->troopIdAfter, body->xpAfter),
            std::tuple("lum-vanguard-1", 130, "lum-vanguard-2", 30));
  const AnalyticsParameters tracked = client.Tracked("troop.level.up").at(0);
  EXPECT_EQ(tracked.at("ig_item"), "lum-vanguard-1");
  // Destruction of 0.99 falls just short of the whole castle, so it does not count as destroyed.
  EXPECT_EQ(tracked.at("pv_hq_destroy"), "False");
}

TEST(TroopCommands, RaiseATechniqueAndUnlockASlot) {
  TestClient client(WithVanguard(1));
  client.User().resources.Set(ResourceType::Premium, 300);

  UpgradeTechniqueCommand::CreateAndEnqueue(client.Online(), "lum-vanguard-1");
  EXPECT_EQ(client.Last().upgradeTechnique->techniqueLevelBefore, 1);
  EXPECT_EQ(client.Last().upgradeTechnique->techniqueLevelAfter, 2);

  // Opens the first slot, which is why the count before the purchase is 1.
  client.User().Troops().AutoUnlockSlots();
  UnlockWorkshopSlotCommand::CreateAndEnqueue(client.Online(), 1);
  EXPECT_EQ(client.Last().unlockWorkshopSlot->slotsBefore, 1);
  EXPECT_EQ(client.Last().unlockWorkshopSlot->slotsAfter, 2);
  // 300 - 250 for the second slot; the technique took no premium.
  EXPECT_EQ(client.User().resources.Get(ResourceType::Premium), 50);
}

// The 9 passed in is never adopted on its own. The count stays as it was after a reply without the
// body and after a failed one.
TEST(RefreshSquadSlotUnlocksCommand, LeavesTheCountToTheServer) {
  TestClient client;
  const int32_t before = client.User().profileExtra.unlockedSquadSlots;
  client.Context().Actions().RefreshSquadSlotUnlocks(client.User(), 9);
  client.Answer("");
  EXPECT_EQ(client.User().profileExtra.unlockedSquadSlots, before);

  client.Context().Actions().RefreshSquadSlotUnlocks(client.User(), 9);
  // The body is present but holds no count. Applying it despite the failed status would overwrite
  // the player's slots.
  client.Answer("status: RespStatus_SERVER_ERROR refreshSquadSlotUnlocks {}");
  EXPECT_EQ(client.User().profileExtra.unlockedSquadSlots, before);

  client.Context().Actions().RefreshSquadSlotUnlocks(client.User(), 9);
  client.Answer("refreshSquadSlotUnlocks { unlockedSquadSlots: 7 }");
  // The server's 7 wins over the 9 that was asked with.
  EXPECT_EQ(client.User().profileExtra.unlockedSquadSlots, 7);
}

}  // namespace
}  // namespace vorn
