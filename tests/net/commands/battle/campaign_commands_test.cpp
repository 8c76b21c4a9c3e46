/*
 * Plays campaign battles from their start to their save and checks the player's stock, the node's
 * state and the queued commands along the way. A battle is begun or restored into a world, the
 * first troop that lands pays for it, and the end of the fight or a retreat queues the save. The
 * node lives in the user's campaign, so what one battle leaves there is seen by the next one.
 * Further tests cover mocked play and the choice of troops.
 */
#include "net/commands/battle/campaign_commands.h"

#include <gtest/gtest.h>

#include "model/profile/player_info.h"
#include "model/progress/user_campaign.h"
#include "model/rewards/user_records.h"
#include "net/commands/battle/battle_client.h"
#include "sim/battle/restored_battle.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"

namespace vorn {
namespace {

using config::ResourceType;

struct CampaignClient : BattleClient {
  // The level text goes in after the layout's closing brace, so it can add any field to the
  // campaign level, such as forced troops or a troop list.
  explicit CampaignClient(const std::string& level = "", Start start = Start::LoggedIn)
      : BattleClient({.moreConfig = R"(
            campaignLevels { id: "till" loot { type: ResourceType_Gold amount: 300 }
                             layout {)" +
                                    kTillBase + "} " + level + R"(}
            campaignGroups { id: "tills" battleCost { type: ResourceType_Stones amount: 2 }
                campaignNodes { id: "first" campaignLevel_id: "till" troopXpMultiplier: 2
                    winRewards { [com.tavrin.vorn.config.currencyReward] {
                        resource { type: ResourceType_Honour amount: 7 } } }
                    winRewards { [com.tavrin.vorn.config.chestReward] {
                        chestId_id: "copper-crystal" } } } })",
                      .start = start}) {}

  void Begin() {
    // The troops are chosen from the node first, and LoadCampaign then queues the start command
    // and gives the setup of the world. Calling Begin again starts a new battle on the same node
    // with whatever loot is left.
    Enter(StartCampaignCommand::LoadCampaign(Online(), node,
                                             StartCampaignCommand::CreateInitialBattleSetup(node)));
  }

  // Initialised after the base class, so user and config are ready. Being a reference into the
  // user's campaign, it shows the changes that a battle makes to the node.
  PlayerCampaignNode& node =
      User().Campaign().FindOrAddGroup(*Data().GetCampaignGroupById("tills")).Nodes().front();
};

TEST(Campaign, IsPaidAtTheFirstTroopAndSavedWithItsLoot) {
  CampaignClient client;
  const int32_t stones = client.Stock(ResourceType::Stones);
  client.Begin();
  EXPECT_TRUE(client.node.started);
  EXPECT_EQ(client.Queued().front().startCampaignBattle->campaignNodeId, "first");
  EXPECT_EQ(client.Tracked("pve.start").at(0).at("pv_node"), "first");
  // Starting costs nothing yet; the group's 2 stones go when a troop lands.
  EXPECT_EQ(client.Stock(ResourceType::Stones), stones);

  client.Deploy();
  EXPECT_EQ(client.Stock(ResourceType::Stones), stones - 2);
  EXPECT_EQ(client.Last().payForBattle->campaignBattleInfo->campaignGroupId, "tills");

  client.FightToTheEnd();
  EXPECT_TRUE(client.node.completed);
  EXPECT_EQ(client.Stock(ResourceType::Gold), 100 + 300);
  EXPECT_EQ(client.Stock(ResourceType::Honour), 20) << "the node's rewards are the server's";
  const model::BattleResultTO log = *client.Last().saveCampaignBattle->battleLog;
  EXPECT_EQ(log.campaignNodeId, "first");
  // The keep gives 30 and the till 4, and the node's troopXpMultiplier of 2 makes 68 of these 34.
  EXPECT_EQ(log.troopsExperienceEarned.at(0).xpEarned, 2 * 34);
  EXPECT_EQ(client.Tracked("pve.victory").size(), 1u);
  // The save is answered here, which is what moves the director's state on to Saved.
  client.Flush();
  EXPECT_EQ(client.Director().saveState, BattleSaveState::Saved);
}

TEST(Campaign, ARetreatKeepsWhatWasTakenAndLeavesLessToTake) {
  CampaignClient client;
  client.Begin();
  client.Deploy();
  // Goes on until the first loot is taken, so the retreat falls in the middle of the raid. The
  // limit of 500 ticks keeps a fight without loot from looping forever; the check that taken is
  // above 0 then fails.
  for (int i = 0; i < 500 && client.Director().StolenResources().List().empty(); ++i) client.Tick();
  client.Retreat();

  // 100 is the gold that BattleClient starts with, so the rest is loot.
  const int32_t taken = client.Stock(ResourceType::Gold) - 100;
  EXPECT_GT(taken, 0);
  EXPECT_FALSE(client.node.completed);
  // A retreat is tracked as a defeat too, with the same parameters in both events.
  EXPECT_EQ(client.Tracked("pve.retreat"), client.Tracked("pve.lost"));
  EXPECT_EQ(client.Tracked("ig.collect").at(0).at("ig_item_quantity"), std::to_string(taken));
  client.Begin();
  // The node remembers the loot: had 40 gold been taken, the second battle would offer 260.
  EXPECT_EQ(client.world->Setup().FindTotalResourceGivenToRaid(ResourceType::Gold), 300 - taken);
}

// Mocked play has the client give the node's rewards at once, whereas the logged-in test above
// expects honour to stay at 20.
TEST(Campaign, MockedItGrantsTheRewardsOfAWinItself) {
  CampaignClient client("", Start::Mocked);
  const int32_t diamonds = client.Stock(ResourceType::Premium);
  client.Begin();
  client.Deploy();
  client.FightToTheEnd();
  // The 20 honour from the start and the node's 7.
  EXPECT_EQ(client.Stock(ResourceType::Honour), 27);
  EXPECT_EQ(client.Stock(ResourceType::Premium), diamonds + 100) << "from the crystal";
}

TEST(Campaign, BeginsWithTheTroopsThatItsLevelChooses) {
  const std::string forced = R"(forcedTroopsForFactions { faction_id: "lumarch"
      forcedTroops { troop_id: "lum-prism-2" techniqueLevel: 3 } })";
  const std::string listed = " troopList_id: 'lum-mender'";
  // Without a rule in the level, three troops come along. A forced troop replaces them and brings
  // its own technique level, a list narrows them down, and with both the forced troop wins.
  const std::pair<std::string, std::string> cases[] = {
      {"", "lum-vanguard-1/1 lum-beacon-1/1 lum-mender-1/1 "},
      {forced, "lum-prism-2/3 "},
      {listed, "lum-mender-1/1 "},
      {forced + listed, "lum-prism-2/3 "}};
  for (const auto& [level, expected] : cases) {
    CampaignClient client(level);
    // The player may choose just when the level text is empty, as any forced or listed troops
    // settle the matter.
    EXPECT_EQ(StartCampaignCommand::OffersTroopSelection(client.node), level.empty());
    client.Begin();
    std::string troops;
    const VornServiceReq start = client.Queued().front();
    for (const model::BattleTroopTO& troop :
         start.startCampaignBattle->initialBattleSetup->troops) {
      // Written as id/level with a blank after it, so order and number of the troops are compared
      // as well.
      troops += troop.troopConfigId + "/" + std::to_string(troop.techniqueLevel) + " ";
      EXPECT_EQ(troop.shuttleId, client.User().Squads().ActiveShuttleTemplate()->id);
    }
    EXPECT_EQ(troops, expected);

    // With this switch set, even the level without rules no longer offers a choice.
    client.User().Info().SetSwitch("tutorial-noTroopSelect", true, false);
    EXPECT_FALSE(StartCampaignCommand::OffersTroopSelection(client.node));
  }
}

TEST(Campaign, RestoredItIsPaidOnlyIfItWasNotYet) {
  for (const bool paid : {false, true}) {
    CampaignClient client;
    const int32_t stones = client.Stock(ResourceType::Stones);
    auto attack = FromText<commands::PlayerToAttackTO>(R"(campaignGroupId: "first-light"
        initialBattleSetup { troops { troopConfigId: "lum-vanguard-1" techniqueLevel: 1 } })");
    attack.paid = paid;
    // The id names a group in which this user has no progress, so nothing is restored.
    EXPECT_FALSE(RestoreCampaign(client.Online().Host(), attack)) << "he never was there";

    attack.campaignGroupId = "tills";
    // Works for this group because the client's node member has already added it to the user's
    // campaign. The world is set directly, without Begin, so no new battle is started.
    client.world = RestoreCampaign(client.Online().Host(), attack);
    // The one troop comes from the stored setup, not from the three that a fresh start would
    // choose.
    EXPECT_EQ(client.world->Setup().GetTroops().size(), 1u);
    client.Deploy();
    // The stored paid flag decides: an unpaid battle still costs its 2 stones at the landing, a
    // paid one leaves the stock alone.
    EXPECT_EQ(client.Stock(ResourceType::Stones), paid ? stones : stones - 2);
    client.FightToTheEnd();
    EXPECT_TRUE(client.node.completed);
    // The win has completed the group's single node, so the same stored attack now gives null.
    EXPECT_FALSE(RestoreCampaign(client.Online().Host(), attack)) << "no node is left";
  }
}

}  // namespace
}  // namespace vorn
