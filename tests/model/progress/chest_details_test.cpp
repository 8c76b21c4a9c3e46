/*
 * Checks which name, description and promoted troops a player sees on a chest. The chest's own
 * values are the base, the overrides for the player's faction go on top field by field, and troops
 * of another faction are exchanged for their counterparts.
 */
#include "model/progress/chest_details.h"

#include <gtest/gtest.h>

#include "model/army/troops/demo_army.h"
#include "records/record.h"

namespace vorn {
namespace {

TEST(ChestDetails, AreThoseOfThePlayersSide) {
  DemoArmy army;
  config::ClientChestTemplate chest;
  chest.name = "plain";
  chest.descr = "for-all";
  chest.promotedTroopUpgradePaths_id = {"vor-marauder", "lum-beacon"};
  // This refers into the chest's list, so later changes through it reach the chest. Adding another
  // override could move the list and leave it dangling.
  config::ChestFactionOverrides& own = chest.factionOverrides.emplace_back();
  own.faction_id = "lumarch";
  own.name = "golden";
  // Linking comes after the ids are filled in, since it resolves them against the demo game.
  veskel::Link(chest, DemoGame().Root());

  auto details = GetChestDetails(army.user, chest);
  EXPECT_EQ(details.name, "golden");
  EXPECT_EQ(details.descr, "for-all");
  // Without a list in the override, the chest's own is used and vor-marauder becomes lum-vanguard,
  // while lum-beacon is already of the player's side.
  EXPECT_EQ(details.promotedTroopUpgradePaths_id,
            std::vector<std::string>({"lum-vanguard", "lum-beacon"}));
  own.promotedTroopUpgradePaths_id = {"lum-prism"};
  details = GetChestDetails(army.user, chest);
  EXPECT_EQ(details.promotedTroopUpgradePaths_id, std::vector<std::string>({"lum-prism"}));
  // The switch also stops the exchange of troops: vor-marauder stays in the list.
  chest.ignoreAllFactionOverrides = true;
  details = GetChestDetails(army.user, chest);
  EXPECT_EQ(details.name, "plain");
  EXPECT_EQ(details.promotedTroopUpgradePaths_id, chest.promotedTroopUpgradePaths_id);
}

TEST(ChestDetails, NameThePromotedTroops) {
  // While this lives, texts come out as their keys, which lets the expected name be spelled with
  // ids.
  const KeysAsTexts texts;
  DemoArmy army;
  config::ShopChestItem offer;
  offer.name = "autogenerate: [name0] and [name1]";
  offer.chestIds = {"copper-crystal"};
  EXPECT_EQ(GetChestName(army.user, offer), "autogenerate: lum-vanguard and lum-courier");
}

}  // namespace
}  // namespace vorn
