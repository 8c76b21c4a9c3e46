/*
 * Checks which text keys, sounds and bundle names are derived from entities. A fake translator
 * returns the key it was asked for, so the tests see the request itself and need no real
 * translations. It reaches the queries through the texts pointer of a QueryEnv, and without one
 * the queries fall back to plain values. The language of the fake also decides which sound is
 * preferred.
 */
#include "config/entities/names.h"

#include <gtest/gtest.h>

#include <set>

#include "config/entities/assets.h"
#include "config/entities/query_env.h"
#include "config/entities/small_config.h"

namespace vorn {
namespace {

// Shows what it was asked for: the key and the replacements, with "?" where the player's faction
// may have its own text.
class Keys : public EntityTexts {
 public:
  // The transparent comparison lets HasTran search with a string_view without building a string.
  // The known keys matter where a query asks whether a text exists before choosing it.
  explicit Keys(std::set<std::string, std::less<>> known = {}) : known_(std::move(known)) {}
  bool HasTran(std::string_view id) const override { return known_.contains(id); }
  std::string Tran(std::string_view id, Replacements replacements, std::optional<std::string_view>,
                   bool allowFactionLookup) const override {
    std::string text(id);
    for (const auto& [name, value] : replacements) {
      text.append(" ").append(name).append("=").append(value);
    }
    return text + (allowFactionLookup ? "?" : "");
  }
  // The sound test relies on this being French.
  std::string_view CurrentLanguage() const override { return "fr"; }

 private:
  const std::set<std::string, std::less<>> known_;
};

TEST(Names, ComeInTheWordingOfAFaction) {
  config::GameConfig game;
  for (const char* id : {"lumarch", "vorthane"}) Add(game.factionConfigs, id);
  Add(game.entityCommonTemplates, "tower").name = "tower";
  Add(game.buildingUpgradePaths, "tower").entityCommon_id = "tower";
  // The capital letter shows that the key is made lower-case: the variant "Frost" gives
  // "frost_desc".
  AddBuilding(game, "tower", 1).variants.emplace_back().name = "Frost";
  AddBuilding(game, "", 1);
  const GameData data(std::move(game));
  const Keys keys({"tower_L", "frost_desc_V"});
  QueryEnv env{data};
  env.texts = &keys;

  const config::BuildingTemplate* tower = &data.buildings[0];
  const config::FactionConfig* lumarch = &data.factionConfigs[0];
  const config::FactionConfig* vorthane = &data.factionConfigs[1];
  EXPECT_EQ(GetName(env, tower), "tower?");
  // A named faction adds its suffix if that key is known. "tower_L" is, but "tower_V" is not, so
  // vorthane gets the plain key, and the missing "?" shows that the translator may not look for a
  // faction text by itself.
  EXPECT_EQ(GetName(env, tower, lumarch), "tower_L");
  EXPECT_EQ(GetName(env, tower, vorthane), "tower");
  // Without a line there is no name, so the id stands in for it.
  EXPECT_EQ(GetName(env, &data.buildings[1], lumarch), "-1");
  EXPECT_EQ(GetName(env, nullptr), "");

  EXPECT_EQ(GetDesc(env, tower, "Frost"), "frost_desc?");
  EXPECT_EQ(GetDesc(env, tower, "Frost", vorthane), "frost_desc_V");
  // Variant names are matched exactly, so "frost" falls back to the tower's own description.
  EXPECT_EQ(GetDesc(env, tower, "frost", vorthane), "tower_desc");
  EXPECT_EQ(GetDesc(env, &data.buildings[1], ""), "_desc?");

  EXPECT_EQ(GetLevelString(env, 12), "level-n Level=12?");
}

TEST(Names, TheBackstoryIsToldOnce) {
  config::GameConfig game;
  AddTroopLine(game, "scout");
  game.troopIdentities[0].backstoryParagraph = "story";
  for (const int32_t level : {0, 1, 2}) AddTroop(game, "scout", level);
  const GameData data(std::move(game));
  QueryEnv env{data};
  // No texts are set yet, so the key "story" is unknown and the placeholder comes back.
  EXPECT_EQ(GenerateTranslatedBackstory(env, &data.troops[1]), "Backstory Missing");

  const Keys keys({"story"});
  env.texts = &keys;
  // Level 0 adds the hint that the rest is locked and level 1 the one to level up, while level 2,
  // the highest here, has the story alone.
  EXPECT_EQ(GenerateTranslatedBackstory(env, &data.troops[0]), "story?\n\nbackstory-locked?");
  EXPECT_EQ(GenerateTranslatedBackstory(env, &data.troops[1]),
            "story?\n\nbackstory-levelupformore?");
  EXPECT_EQ(GenerateTranslatedBackstory(env, &data.troops[2]), "story?");
}

TEST(Names, DoWithoutTranslations) {
  const GameData data;
  EXPECT_EQ(GetLevelString({data}, 12), "12");
  // The translator that knows nothing marks the key with asterisks, so a missing text stands out.
  EXPECT_EQ(EntityTexts::None().Tran("tower", {}, {}, true), "*tower*");
}

TEST(Sounds, FallBackToEnglish) {
  config::GameConfig game;
  for (const char* id : {"de", "en", "fr"}) Add(game.mavelAssets, id);
  const auto sounds = [](std::initializer_list<const char*> languages) {
    std::vector<config::StringKeyMavelAssetValuePair> list;
    for (const char* language : languages) {
      auto& sound = list.emplace_back();
      // The language is also the id of the asset, so the id found tells which entry was chosen.
      sound.key = sound.value_id = language;
    }
    return list;
  };
  Add(game.troopIdentities, "scout").deploySFX = sounds({"de", "en", "fr"});
  Add(game.troopIdentities, "spy").deploySFX = sounds({"de", "en"});
  Add(game.troopIdentities, "drone").deploySFX = sounds({"de"});
  const GameData data(std::move(game));
  const Keys french;
  QueryEnv env{data};
  env.texts = &french;
  // The current language comes first, then English, then nothing: "de" leads each list but is
  // never taken as a substitute.
  EXPECT_EQ(IdOf(GetTroopDepolySFXAsset(env, "scout")), "fr");
  EXPECT_EQ(IdOf(GetTroopDepolySFXAsset(env, "spy")), "en");
  EXPECT_EQ(IdOf(GetTroopDepolySFXAsset(env, "drone")), "none");
}

TEST(Bundles, AreNamedAfterTheIdentity) {
  const struct {
    const char* id;
    const char* bundle;
  } cases[] = {
      {"scout", "troop_scout.assetbundle"},
      {"tech-scout-decoy", "troop_scout.assetbundle"},
      {"core-scout-decoy", "troop_scout.assetbundle"},
      {"tech-scout", "troop_tech-scout.assetbundle"},
      {"scout-decoy", "troop_scout-decoy.assetbundle"},
      {"tech--decoy", "troop_tech--decoy.assetbundle"},
      {"tech-decoy", "troop_tech-decoy.assetbundle"},
  };
  // The prefix "tech-" or "core-" and the suffix "-decoy" are cut off only together, and only if
  // something remains. "tech--decoy" has 11 characters, exactly 5 + 6, which leaves nothing, and
  // in "tech-decoy" the two would share a hyphen.
  for (const auto& [id, bundle] : cases) {
    config::TroopIdentityTemplate identity;
    identity.id = id;
    EXPECT_EQ(GetAssetBundleName(identity), bundle);
  }
}

}  // namespace
}  // namespace vorn
