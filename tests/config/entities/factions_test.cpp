/*
 * Checks how factions are recognised and how troops, lines and models are swapped for those of
 * another faction. The tests start from one config with the two player factions and a raid
 * faction, and add troop lines that name each other as rivals or a tower with one model per
 * faction. Queries about models also depend on a QueryEnv, which carries the user's faction and an
 * optional second GameData to fall back on.
 */
#include "config/entities/factions.h"

#include <gtest/gtest.h>

#include "config/entities/assets.h"
#include "config/entities/query_env.h"
#include "config/entities/small_config.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

config::GameConfig TwoFactions() {
  config::GameConfig game;
  for (const char* id : {"lumarch", "vorthane", "raid"}) Add(game.factionConfigs, id);
  return game;
}

TEST(Factions, ResolveToThePlayersTwo) {
  const GameData data(TwoFactions());
  const Factions values[] = {Factions::Lumarch, Factions::Vorthane, Factions::Neutral};
  for (size_t i = 0; i < 3; ++i) {
    EXPECT_EQ(ResolveFaction(&data.factionConfigs[i]), values[i]);
    // The raid faction resolves to Neutral, but the way back is closed: asking for the config of
    // Neutral gives null.
    EXPECT_EQ(IsRaidFaction(&data.factionConfigs[i]), i == 2);
  }
  EXPECT_EQ(GetFactionConfig(data, Factions::Vorthane), &data.factionConfigs[1]);
  EXPECT_EQ(GetFactionConfig(data, Factions::Neutral), nullptr);
}

TEST(Factions, HaveEquivalentTroops) {
  config::GameConfig game = TwoFactions();
  AddTroopLine(game, "scout", "lumarch").rivalUpgradePath_id = "spy";
  AddTroopLine(game, "spy", "vorthane").rivalUpgradePath_id = "scout";
  AddTroopLine(game, "loner", "lumarch");
  // The drone has no faction, and its rival belongs to vorthane. That makes it the case where the
  // rival is not of the faction asked for.
  AddTroopLine(game, "drone").rivalUpgradePath_id = "spy";
  for (const char* line : {"scout", "spy", "loner", "drone"}) AddTroop(game, line, 1);
  // Level 2 exists for the scout but not for the spy, so "scout-2" has no equivalent, and
  // TroopForFaction keeps the troop it was given.
  AddTroop(game, "scout", 2);
  const GameData data(game);
  const GameData older(game);  // whose factions are other records with the same ids

  const struct {
    const char* troop;
    const char* faction;
    const char* equivalent;
    const char* used;
  } cases[] = {
      {"scout-1", "vorthane", "spy-1", "spy-1"},    {"spy-1", "lumarch", "scout-1", "scout-1"},
      {"scout-1", "lumarch", "scout-1", "scout-1"}, {"scout-1", "", "scout-1", "scout-1"},
      {"scout-2", "vorthane", "none", "scout-2"},   {"loner-1", "vorthane", "loner-1", "loner-1"},
      {"drone-1", "lumarch", "drone-1", "drone-1"}, {"gone", "lumarch", "none", "none"},
  };
  for (const auto& [id, factionId, equivalent, used] : cases) {
    SCOPED_TRACE(std::string(id) + " for " + factionId);
    const config::TroopTemplate* troop = data.GetTroopById(id);
    // Both origins must give the same answers, so factions have to be compared by id and not by
    // address.
    for (const GameData* origin : {&data, &older}) {
      const config::FactionConfig* faction = origin->GetFactionConfigById(factionId);
      EXPECT_EQ(IdOf(GetEquivalentTroopForFaction(data, troop, faction)), equivalent);
      EXPECT_EQ(IdOf(TroopForFaction(data, troop, faction)), used);
    }
  }

  const config::FactionConfig* lumarch = data.GetFactionConfigById("lumarch");
  // Unlike the troop query, the one for lines doesn't look at the rival's faction: for lumarch the
  // drone's line gives "spy", while "drone-1" stayed itself above.
  for (const auto& [line, equivalent] :
       {std::pair{"scout", "scout"}, {"spy", "scout"}, {"loner", "loner"}, {"drone", "spy"}}) {
    EXPECT_EQ(IdOf(GetEquivalentUpgradePathForFaction(data.GetTroopUpgradePathById(line), lumarch)),
              equivalent);
  }
}

// The model of a tower that looks different for the factions.
TEST(Factions, HaveModelsOfTheirOwn) {
  config::GameConfig game = TwoFactions();
  Add(game.buildings, "tower");
  for (const char* id : {"lumarch", "vorthane"}) {
    Add(game.mavelAssets, id);
    config::FactionPrefab& look = game.buildings[0].factionPrefab.emplace_back();
    look.faction_id = look.prefab_id = id;
  }
  const GameData baked(std::move(game));
  const GameData data(TwoFactions());  // knows no tower

  const config::BuildingTemplate* tower = &baked.buildings[0];
  const config::FactionConfig* vorthane = &baked.factionConfigs[1];
  const config::FactionConfig* raid = &baked.factionConfigs[2];
  const QueryEnv nobody{baked};
  const QueryEnv vorthaneUser{
      .data = baked, .baked = nullptr, .hasProfile = true, .userFaction = vorthane};
  const QueryEnv newUser{.data = baked, .baked = nullptr, .hasProfile = true};

  EXPECT_EQ(IdOf(GetPrefab(nobody, tower, vorthane)), "vorthane");
  // The raid faction has no model of its own. Without a profile the result is the lumarch one,
  // with a profile it is that of the user's faction, and a profile that has no faction yet gets
  // none.
  EXPECT_EQ(IdOf(GetPrefab(nobody, tower, raid)), "lumarch");
  EXPECT_EQ(IdOf(GetPrefab(vorthaneUser, tower, raid)), "vorthane");
  EXPECT_EQ(IdOf(GetPrefab(newUser, tower)), "none");
  // The pointer to the tower is valid, but the tower must also be known to the data in use or,
  // failing that, to the baked data.
  EXPECT_EQ(IdOf(GetPrefab({data}, tower, vorthane)), "none");
  EXPECT_EQ(IdOf(GetPrefab({data, &baked}, tower, vorthane)), "vorthane");
  const config::MavelAsset* backup = &baked.mavelAssets[1];
  EXPECT_EQ(ResolveForUser(nobody, tower->factionPrefab, backup), backup);
}

}  // namespace
}  // namespace vorn
