/*
 * Plays campaign levels through a SmallClient whose game data holds one level and one node. The
 * tests cover payment, loot, the choice of troops, the user as defender and the way back to the
 * menus. Campaign puts each test's extra fields into the level before the data is parsed, and Play
 * then builds a world on that level, with or without the node. The node belongs to the user's
 * progress, so what a test changes there is seen by the next Play on it.
 */
#include <gtest/gtest.h>

#include "model/army/squads/player_squads.h"
#include "model/profile/player_info.h"
#include "model/progress/user_campaign.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/small_client.h"

namespace vorn {
namespace {

using config::ResourceType;
using Troops = std::vector<const config::TroopTemplate*>;

// The user's squad is the brawler; the level is the small base with a vault.
struct Campaign : SmallClient {
  // The text is spliced into the level just before its layout, so it must consist of fields of a
  // campaign level. It takes effect only here, as the data is parsed by the base constructor.
  explicit Campaign(const std::string& ofLevel = "")
      : SmallClient(R"(
          resourceTemplates { type: ResourceType_Gold } resourceTemplates { type: ResourceType_Alloy }
          buildings { id: "b.vault" base_entity { hp: 10 } width: 2 height: 2
                      resourceStorageType: ResourceType_Gold resourceStorageAmount: 500 }
          troopIdentities { id: "i.foe" faction_id: "vor" }
          troopUpgradePaths { id: "l.foe" troopIdentity_id: "i.foe" rivalUpgradePath_id: "l.gun" }
          troops { id: "t.foe" troopUpgradePath_id: "l.foe" base_entity { level: 1 } }
          campaignGroups { id: "war" campaignNodes { id: "first" campaignLevel_id: "camp"
                                                     name: "node-name" troopXpMultiplier: 0.33 } }
          campaignLevels { id: "camp" loot { type: ResourceType_Gold amount: 300 } )" +
                    ofLevel + " layout {" + kSmallBase + R"(
            entities { type: LayoutEntityType_Building id: 3 entityId: "b.vault" x: 5 y: 5 building {} } } })") {
    user.Squads().SaveSquadToIndex(0, Named("t.mel"));
  }

  Troops Named(std::string_view id) const { return {data->GetTroopById(id)}; }
  Troops OwnSquad() { return user.Squads().GetActiveShuttle()->TroopTemplates(); }
  // Each call replaces the client's world, so a reference returned earlier must not be used
  // afterwards.
  CampaignWorldSetup& Play(PlayerCampaignNode* at, bool paid = false) {
    return Build(std::make_unique<CampaignWorldSetup>(host, level, at, paid));
  }

  // Both references are set after the SmallClient base is built, which is what makes data and user
  // usable here.
  const config::CampaignLevel& level = data->campaignLevels[0];
  PlayerCampaignNode& node = user.Campaign().FindOrAddGroup(data->campaignGroups[0]).Nodes()[0];
};

TEST(CampaignBattle, IsPaidAtItsStartAndSavedAtItsEndIfItHasANode) {
  // The base is worth 40 experience. The node's multiplier of 0.33 makes that 13.2, rounded down
  // to 13, and without a node the 40 stay. With no node there is also nothing to pay for or to
  // save.
  const struct {
    bool hasNode, paid;
    Calls calls;
    int32_t xp;
  } cases[] = {{true, false, {"pay", "save campaign"}, 13},
               {true, true, {"save campaign"}, 13},
               {false, false, {}, 40}};
  for (const auto& test : cases) {
    Campaign game;
    game.Play(test.hasNode ? &game.node : nullptr, test.paid);
    game.Deploy("t.mel");
    ASSERT_TRUE(game.Finish());
    EXPECT_EQ(game.calls, test.calls);
    EXPECT_EQ(Experience(game.Result()), std::vector{test.xp});
    EXPECT_EQ(game.Result().defenderClide, "camp");
  }
}

TEST(CampaignBattle, OffersWhatEarlierAttacksLeftOfTheLoot) {
  Campaign game;
  // The level offers 300 gold, so 120 already raided leave 180, although the vault could store
  // 500.
  game.node.raided.Add(ResourceType::Gold, 120);
  EXPECT_EQ(game.Play(&game.node).FindTotalResourceGivenToRaid(ResourceType::Gold), 180);
  // Adds to the 120 and brings the total to 1119, more than the 300 on offer. What is left stops
  // at zero, and no building is listed as raidable.
  game.node.raided.Add(ResourceType::Gold, 999);
  EXPECT_TRUE(game.Play(&game.node).raidable->buildings.empty());
}

TEST(CampaignBattle, ForcedTroopsEarnNothingAndLeaveTheUsersSquadAlone) {
  // The level has both a list and forced troops, and the forced ones win. The user belongs to lum,
  // so he gets the gunner and not the troop meant for vor.
  Campaign game(R"(
      troopList_id: "l.gun"
      forcedTroopsForFactions { faction_id: "vor" forcedTroops { troop_id: "t.foe" } }
      forcedTroopsForFactions { faction_id: "lum" forcedTroops { troop_id: "t.gun" } })");
  EXPECT_EQ(game.Play(&game.node).GetTroops(), game.Named("t.gun"));
  // A list would have been saved as the user's squad; forced troops are used for this battle only.
  EXPECT_EQ(game.OwnSquad(), game.Named("t.mel"));
  game.Deploy("t.gun");
  // The castle falls, so the missing experience can't be put down to a defeat.
  game.Building(1).SetHealth(0);
  ASSERT_TRUE(game.Finish());
  EXPECT_TRUE(game.Result().attackerWon);
  EXPECT_TRUE(game.Result().troopsExperienceEarned.empty());
}

TEST(CampaignBattle, AListOfTroopsReplacesTheUsersSquadWithHisOwnOfThoseLines) {
  // The line l.foe belongs to vor, so a user of lum gets its rival l.gun instead. The unknown line
  // is skipped.
  Campaign game("troopList_id: ['l.foe', 'unknown']");
  EXPECT_EQ(game.Play(&game.node).GetTroops(), game.Named("t.gun"));
  // Unlike forced troops, the squad made from a list is stored as the user's own.
  EXPECT_EQ(game.OwnSquad(), game.Named("t.gun"));
  // Even with an empty second argument the list still yields the gunner for lum.
  EXPECT_EQ(GetAvailableTroopsFromList(*game.data, {}, game.level,
                                       game.data->GetFactionConfigById("lum")),
            game.Named("t.gun"));
}

TEST(CampaignBattle, WhoeverHasNobodyToSendIsLentABeginner) {
  Campaign game("troopList_id: ['l.gun']");
  // Replaces the user's state with one that has no troops, which also clears the squad saved by
  // the constructor.
  game.user.PopulateFromTO(FromText<model::PlayerTO>("profile { clide: 'me' faction: 'lum' }"),
                           false);
  game.Play(nullptr);
  game.Deploy("t.gun");
  EXPECT_TRUE(game.world->GetOffensiveUnitById("t.gun"));
  // The loan is for the battle alone and must not turn up in the user's squad.
  EXPECT_EQ(game.OwnSquad(), Troops());
}

TEST(CampaignBattle, ADefendingUserFightsOnACopyOfHisBase) {
  Campaign game("userIsDefender: true name: 'Raiders'");
  auto& home = static_cast<FakeHomeWorld&>(*game.user.World());
  // The copy in base is taken before the upgrade is set on the next line, so it stays free of it.
  // The setup has to match this copy, which means that the running upgrade is not carried into the
  // battle.
  const auto base = home.layout = FromText<config::VillageLayout>(kSmallBase);
  home.layout.entities[0].building->upgradeStartTime = 5;
  const CampaignWorldSetup& setup = game.Play(nullptr);
  EXPECT_EQ(setup.UserPlayer(), setup.Defender());
  // With the user defending, the level itself takes the attacker's side, under its own id and
  // name.
  EXPECT_EQ(std::pair(setup.Attacker()->clide, setup.Attacker()->name),
            (std::pair<std::string, std::string>("camp", "Raiders")));
  EXPECT_EQ(veskel::ToJson(setup.layout), veskel::ToJson(base));
}

TEST(CampaignBattle, LeadsBackToTheCampaignOnceTheTutorialIsOverAndUntilItIsWon) {
  Campaign game;
  game.SetFeature(ClientFeatureType::BattleMenuAfterBattle, true);
  game.Play(&game.node);
  EXPECT_TRUE(game.Run(game.Session().OnAfterWorldViewLoaded()));
  // The same session is ended three times with one condition changed in between: tutorial
  // unfinished gives home, finished gives the campaign menu, and a completed node gives home
  // again. The menu feature is on throughout.
  game.Session().OnEndOfSession();
  game.user.Info().SetSwitch("tutorialfinished", true, false);
  game.Session().OnEndOfSession();
  game.node.completed = true;
  game.Session().OnEndOfSession();
  EXPECT_EQ(game.calls, (Calls{"camera 27.5,9.5 0.7", "home", "campaign menu", "home"}));
}

}  // namespace
}  // namespace vorn
