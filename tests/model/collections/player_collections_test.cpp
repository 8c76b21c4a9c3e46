/*
 * Tests how a collection is counted and what it is worth: points by faction, teams, combiners,
 * power cores and ranks. SetTroops changes what the demo player owns, and the figures read
 * afterwards through the fixture's references must show it. StrictGame alters the packaged config
 * for the last two tests, which check that ranks and troops left out by the rules are gone from
 * the results.
 */
#include "model/collections/player_collections.h"

#include <gtest/gtest.h>

#include "config/entities/troops.h"
#include "model/army/troops/demo_army.h"
#include "model/collections/collection_team.h"
#include "records/record.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

std::string Describe(const CollectionStat& stat) {
  return stat.key + " " + stat.FormattedString();
}
std::vector<std::string> Describe(const std::vector<CollectionStat>& stats) {
  std::vector<std::string> texts;
  for (const CollectionStat& stat : stats) texts.push_back(Describe(stat));
  return texts;
}
using Texts = std::vector<std::string>;

TEST(CollectionStat, HasSeparatorsAndATotal) {
  EXPECT_EQ((CollectionStat{"", 1234, 0}).FormattedString(), "1,234");
  EXPECT_EQ((CollectionStat{"", 12, 4000}).FormattedString(), "12/4,000");
}

// In the demo a troop of the player's own faction gives 40 points for two stars and 80 for three,
// and 10 or, in the back room, 20 for its team; one of the other faction gives half of that.
struct PlayerCollectionsTest : testing::Test, DemoArmy {
  // Bases are built before members, so user is ready here. Both references are taken once and must
  // still give the current figures after SetTroops.
  PlayerCollections& collections = user.Collections();
  const CollectionPoints& figures = collections.Figures();
};

TEST_F(PlayerCollectionsTest, CountTroops) {
  SetTroops({"lum-vanguard-1", "lum-mender-2", "lum-prism-1", "lum-kestrel-0", "vor-corvid-3"});
  // Three of the four lum troops count: 40 + 40 + 80 for their stars and 10 + 10 + 20 for their
  // teams make 200.
  EXPECT_EQ(Describe(figures.FactionPoints()), "collectiondialog-factionpoints 200");
  // (80 + 10) / 2 for the three stars and the team of vor-corvid-3.
  EXPECT_EQ(Describe(figures.AltFactionPoints()), "collectiondialog-altfactionpoints 45");
  EXPECT_EQ(Describe(figures.TotalPoints()), "collectiondialog-totalpoints 245");

  EXPECT_EQ(Describe(figures.AllBotsStat()), "collectiondialog-totalzarnites 4/24");
  EXPECT_EQ(Describe(figures.FactionBotsStat()), "faction-lumarch 3/12");

  const CollectionsTroopGroups& groups = figures.TroopGroups();
  const config::FactionConfig* lumarch = DemoGame().GetFactionConfigById("lumarch");
  EXPECT_EQ(Describe(groups.GetStats(lumarch)),
            (Texts{"team-front-line 2/4", "team-back-room 1/3", "team-long-arm 0/5"}));
  const config::CollectionsTroopGroup& longArm = DemoGame().collections[0].troopGroup[1];
  // For lumarch alone this team stood at 0/5. Asked for by its group it takes in both factions, so
  // vor-corvid-3 counts.
  EXPECT_EQ(Describe(groups.GetStat(longArm)), "team-long-arm 1/10");
  EXPECT_EQ(Ids(groups.TroopsOwnedInGroup(longArm.troopGroup())), Texts{"vor-corvid-3"});
  // One for each troop and number of stars, whatever its level.
  EXPECT_EQ(groups.TroopsUnownedInGroup(longArm.troopGroup()).size(), 10u);
  EXPECT_EQ(groups.GetFactionFromTroopGroup(longArm), Factions::Lumarch);
}

TEST_F(PlayerCollectionsTest, ShowEachTroopOfATeamOnce) {
  SetTroops({"lum-vanguard-1", "vor-corvid-3"});
  const CollectionTeam team(user, DemoGame().collections[0].troopGroup[1]);
  EXPECT_EQ(Describe(team.Stat()), "team-long-arm 1/10");
  EXPECT_TRUE(team.IsMyFaction());

  const config::TroopTemplate* owned = Troop("vor-corvid-3");
  EXPECT_EQ(team.Shuttles().at(GetStarRating(owned)).Troops().front().troop, owned);
  // The shuttles are keyed by stars and together must hold as many troops as the total of the
  // stat. A troop listed under two numbers of stars would push the sum above 10.
  int32_t shown = 0;
  for (const auto& [stars, shuttle] : team.Shuttles()) {
    EXPECT_TRUE(shuttle.IsFull());
    shown += shuttle.GetTroopCount();
    for (const config::TroopTemplate* troop : shuttle.TroopTemplates()) {
      EXPECT_EQ(GetStarRating(troop), stars);
      EXPECT_EQ(team.IsTroopUnavailable(troop), troop != owned) << troop->id;
    }
  }
  EXPECT_EQ(shown, 10);
}

TEST_F(PlayerCollectionsTest, CountCombinersAndPowerCores) {
  SetTroops({});
  model::PlayerTO to = user.PopulateToTO();
  model::CombinerLevelTO& giant = to.combinerLevels.Ensure().levels.emplace_back();
  giant.combinerId = "lum-zenith";
  giant.playerHasUnlocked = true;
  giant.starRank = 3;
  for (const char* id : {"core-1", "core-2"}) {
    model::PowerCoreLevelTO& core = to.powerCores.Ensure().levels.emplace_back();
    core.powerCoreId = id;
    core.powerCoreTemplateId = "lamp-oil";
  }
  DemoPlayer owner;
  owner.user.PopulateFromTO(to, false);
  const CollectionPoints& owned = owner.user.Collections().Figures();
  // A combiner at rank 3 counts for two stars as well as for three, so one giant gives 1/2 twice
  // and 2/4 in total.
  EXPECT_EQ(Describe(owned.CombinerStars()), (Texts{"2 Stars 1/2", "3 Stars 1/2"}));
  EXPECT_EQ(Describe(owned.CombinerStarsTotal()), "collectiondialog-combiners 2/4");
  EXPECT_EQ(Describe(owned.PowerCoreCategories()), Texts{"named 2/2"});
  EXPECT_EQ(owner.user.Collections().Points(), 200 + 300 + 2 * 25);
}

TEST_F(PlayerCollectionsTest, ReportARankOnce) {
  EXPECT_EQ(collections.GetCurrentRank()->id, "collector-1");  // the first troops are worth 160
  EXPECT_FALSE(collections.IsRankingUpRequired());
  SetTroops(
      {"lum-vanguard-1", "lum-kestrel-1", "lum-prism-1", "lum-rampart-1", "lum-lampwright-1"});
  // The call that answers true also uses up the report, so a caller has to act on the first
  // answer. Asking again gives false even before CompleteRankUp.
  EXPECT_TRUE(collections.IsRankingUpRequired());
  EXPECT_FALSE(collections.IsRankingUpRequired());
  collections.CompleteRankUp();
  EXPECT_FALSE(collections.IsRankingUpRequired());
}

TEST_F(PlayerCollectionsTest, KnowTheRanks) {
  EXPECT_EQ(collections.GetRank(0)->level, 1);
  // A rank starts at exactly its number of points: 399 is still level 2, 400 is level 3.
  EXPECT_EQ(collections.GetRank(399)->level, 2);
  EXPECT_EQ(collections.GetRank(400)->level, 3);
  EXPECT_EQ(collections.GetNextRank(*collections.GetRank(400)).level, 4);
  EXPECT_EQ(collections.GetNextRank(*collections.GetRank(5000)).level, 4);
}

// The demo game with rules that leave something out, and without the second rank.
const GameData& StrictGame() {
  static const GameData data([] {
    auto config =
        veskel::FromBytes<config::GameConfig>(PackagedResources().Read("gameconfig").value());
    config.collectionRanks.erase(config.collectionRanks.begin() + 1);
    config.collections[0].factionRules.Ensure().troopStarHide = {3};
    config.collections[0].altFactionRules.Ensure().botsToRemove_id = {"vor-corvid"};
    for (config::TroopUpgradePath& line : config.troopUpgradePaths) {
      // Both lines are hidden, but lum-beacon stays in the collection through collectionIfHidden,
      // while lum-mender drops out.
      line.hidden = line.id == "lum-mender" || line.id == "lum-beacon";
      line.collectionIfHidden = line.id == "lum-beacon";
      if (line.id == "lum-courier") line.troopStars = 1;
    }
    return config;
  }());
  return data;
}

TEST(CollectionRanks, MayHaveAGap) {
  DemoPlayer player(StrictGame());
  const PlayerCollections& collections = player.user.Collections();
  const config::CollectionRank& first = *collections.GetRank(0);
  EXPECT_EQ(first.level, 1);
  // The next rank is the next entry in the list, not level + 1.
  EXPECT_EQ(collections.GetNextRank(first).level, 3);
}

TEST(CollectionRules, LeaveOutTroops) {
  DemoPlayer player(StrictGame());
  const GameData& data = player.context.Data();
  // The faction decides which rules apply to whom: factionRules to lum troops, altFactionRules to
  // vor ones.
  player.user.Faction().SetFaction(data.GetFactionConfigById("lumarch"));
  model::TroopLevelsTO to;
  for (const char* id : {"lum-vanguard-1", "lum-beacon-1", "lum-mender-1", "lum-prism-1",
                         "vor-marauder-1", "vor-corvid-1", "vor-twinfang-1"}) {
    to.levels.emplace_back().troopId = id;
  }
  player.user.Troops().PopulateFromTroopsTO(to);
  const CollectionRules rules(player.user);
  // Of the seven, lum-mender is hidden, lum-prism falls to the hidden three stars and vor-corvid
  // is removed by id, which leaves four.
  EXPECT_EQ(Ids(rules.GetTroopsUnlockedAcrossAllFactions()),
            (Texts{"lum-vanguard-1", "lum-beacon-1", "vor-marauder-1", "vor-twinfang-1"}));
  EXPECT_EQ(Ids(rules.GetTroopsUnlocked(rules.RivalFaction())),
            (Texts{"vor-marauder-1", "vor-twinfang-1"}));
  // Only the player's own faction counts here: lum-vanguard and lum-beacon make up the two stars,
  // and the hidden three stars get no row.
  EXPECT_EQ(Describe(player.user.Collections().Figures().TroopStars()),
            (Texts{"1 Stars 0/2", "2 Stars 2/2"}));
}

}  // namespace
}  // namespace vorn
