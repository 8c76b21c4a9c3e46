#include "config/entities/chests.h"

#include <gtest/gtest.h>

#include "config/entities/query_env.h"
#include "config/entities/small_config.h"
#include "records/config/requirement.h"
#include "records/record.h"

namespace vorn {
namespace {

using Ids = std::vector<std::string>;

// Gives a key as its own text.
class KeysAsTexts : public EntityTexts {
 public:
  std::string Tran(std::string_view id, Replacements replacements, std::optional<std::string_view>,
                   bool) const override {
    return Lang::ReplaceString(id, replacements);
  }
};

// The user is of the Lumarch, whose "knight" is the rival of the Vorthane's "raider".
class Chests : public testing::Test {
 protected:
  static config::GameConfig MakeConfig() {
    config::GameConfig game;
    Add(game.factionConfigs, "lumarch");
    Add(game.factionConfigs, "vorthane");
    AddTroopLine(game, "knight", "lumarch");
    AddTroopLine(game, "raider", "vorthane").rivalUpgradePath_id = "knight";
    AddTroopLine(game, "medic", "lumarch");
    for (config::TroopIdentityTemplate& identity : game.troopIdentities)
      identity.name = identity.id;
    for (const char* id : {"usual", "alt"}) {
      Add(game.mavelAssets, id);
      Add(game.scalingSprites, id);
      Add(game.clientChests, id).promotedTroopUpgradePaths_id = {"raider", "medic"};
    }
    config::IsTroopRequirement isRaider;
    isRaider.id = "is-raider";
    isRaider.troopIdentity_id = {"gone", "raider"};
    game.requirements.emplace_back(isRaider);
    Add(game.powerCores, "plain");
    Add(game.powerCores, "fang").requirements_id = {"is-raider"};
    return game;
  }

  template <class Record>
  const Record& Linked(Record& record) {
    veskel::Link(record, data.Root());
    return record;
  }

  const GameData data{MakeConfig()};
  const config::FactionConfig* const lumarch = &data.factionConfigs[0];
  const config::FactionConfig* const vorthane = &data.factionConfigs[1];
  const KeysAsTexts texts{};
  QueryEnv env{.data = data, .hasProfile = true, .userFaction = lumarch, .texts = &texts};
  config::ClientChestTemplate chest;
};

TEST_F(Chests, HaveTheDetailsOfAFaction) {
  chest.name = "plain";
  chest.descr = "for-all";
  chest.promotedTroopUpgradePaths_id = {"raider", "medic"};
  chest.promotedPowerCoreTemplates_id = {"gone", "fang"};
  config::ChestFactionOverrides& theirs = chest.factionOverrides.emplace_back();
  theirs.faction_id = "vorthane";
  theirs.name = "dark";
  theirs.promotedTroopUpgradePaths_id = {"raider"};

  auto details = GetChestDetails(env, Linked(chest));
  EXPECT_EQ(details.name, "plain");
  EXPECT_EQ(details.promotedTroopUpgradePaths_id, Ids({"knight", "medic"}));

  details = GetChestDetails(env, chest, vorthane);
  EXPECT_EQ(details.name, "dark");
  EXPECT_EQ(details.descr, "for-all");
  EXPECT_EQ(details.promotedTroopUpgradePaths_id, Ids({"raider"}));
  EXPECT_EQ(details.promotedPowerCoreTemplates_id, Ids({"fang"}));

  env.userFaction = vorthane;
  EXPECT_EQ(GetChestDetails(env, chest).name, "dark");

  chest.ignoreAllFactionOverrides = true;
  details = GetChestDetails(env, chest);
  EXPECT_EQ(details.name, "plain");
  EXPECT_EQ(details.promotedTroopUpgradePaths_id, Ids({"raider", "medic"}));
}

TEST_F(Chests, GoByTheNameOfTheOfferAndNameThePromotedTroops) {
  config::ShopChestItem offer;
  offer.name = "autogenerate [name0] [name1]";
  config::ShopChestItemFactionOverrides& theirs = offer.factionOverrides.emplace_back();
  theirs.faction_id = "vorthane";
  theirs.name = "dark";
  EXPECT_EQ(GetChestTexts(env, Linked(offer)).name, "");  // no chest

  offer.chestIds = {"usual"};
  EXPECT_EQ(GetChestTexts(env, offer).name, "autogenerate knight medic");
  EXPECT_EQ(GetChestTexts(env, offer).description, "autogenerate knight medic_desc");
  EXPECT_EQ(GetChestTexts(env, offer, vorthane).name, "dark");

  chest.name = "plain";
  chest.descr = "for-all";
  EXPECT_EQ(GetChestTexts(env, GetChestDetails(env, Linked(chest))).description, "for-all");
}

TEST_F(Chests, HaveOtherPicturesAndSourcesWhenShownAsTheOtherFaction) {
  chest.icon_id = chest.uiImage_id = "usual";
  chest.iconIfAltFaction_id = "alt";
  const auto details = GetChestDetails(env, Linked(chest));
  config::ShopCategoryGroupFactionItem group;
  group.uiImage_id = "usual";
  group.uiImageIfAltFaction_id = "alt";
  config::TroopUpgradePath line;
  line.sourceChests_id = {"usual"};
  for (const char* faction : {"lumarch", "vorthane"}) {
    auto& entry = line.sourceChestsIfAltFaction.emplace_back();
    entry.faction_id = faction;
    entry.sourceChests_id = {"alt"};
  }
  line.sourceChestsIfAltFaction.emplace_back().faction_id = "vorthane";  // lists none

  const struct {
    const config::FactionConfig *user, *shownAs;
    const char* expected;
  } cases[] = {{lumarch, vorthane, "alt"},
               {lumarch, lumarch, "usual"},
               {lumarch, nullptr, "usual"},
               {nullptr, vorthane, "usual"}};
  for (const auto& [user, shownAs, expected] : cases) {
    SCOPED_TRACE(IdOf(user) + " as " + IdOf(shownAs));
    env.userFaction = user;
    EXPECT_EQ(IdOf(GetIcon(env, details, shownAs)), expected);
    EXPECT_EQ(IdOf(GetUIImage(env, details, shownAs)), "usual");  // there is no other
    EXPECT_EQ(IdOf(GetUIImage(env, Linked(group), shownAs)), expected);
    EXPECT_EQ(IdOf(GetSourceChests(env, Linked(line), shownAs).at(0)), expected);
  }
}

TEST_F(Chests, AreOfTheFactionOfWhatTheyPromote) {
  EXPECT_EQ(GetChestFaction(env, Linked(chest)), nullptr);
  chest.promotedPowerCoreTemplates_id = {"plain", "fang"};
  EXPECT_EQ(GetChestFaction(env, Linked(chest)), vorthane);
  chest.promotedTroopUpgradePaths_id = {"raider"};
  EXPECT_EQ(GetChestFaction(env, Linked(chest)), lumarch);
}

}  // namespace
}  // namespace vorn
