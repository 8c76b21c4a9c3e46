/*
 * Checks the lookups that move between levels of one upgrade path, for buildings and troops, and
 * the helpers that read an entity's id, its technique level or the level at the end of an id.
 * MakeConfig() supplies levels out of order, a doubled level, a building without a path and one
 * without an id, so that the lookups can't rely on position or on clean data.
 */
#include "config/operations/entity_levels.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "records/net/model.h"

namespace vorn {
namespace {

config::BuildingTemplate Building(std::string id, std::string line, int32_t level) {
  config::BuildingTemplate building;
  building.id = std::move(id);
  building.buildingUpgradePath_id = std::move(line);
  building.level = level;
  return building;
}

config::TroopTemplate Troop(std::string id, std::string line, int32_t level) {
  config::TroopTemplate troop;
  troop.id = std::move(id);
  troop.troopUpgradePath_id = std::move(line);
  troop.level = level;
  return troop;
}

config::GameConfig MakeConfig() {
  config::GameConfig config;
  config.buildingUpgradePaths.resize(2);
  config.buildingUpgradePaths[0].id = "tower";
  config.buildingUpgradePaths[1].id = "unbuilt";
  config.troopUpgradePaths.resize(1);
  config.troopUpgradePaths[0].id = "scout";
  config.buildings = {
      Building("rock", "", 1),          Building("tower-2", "tower", 2),
      Building("tower-1", "tower", 1),  Building("tower-3", "tower", 3),
      Building("tower-3b", "tower", 3), Building("", "tower", 4)};  // of a damaged config
  // Level 0 comes first in the list, but the first level of a line is 1.
  config.troops = {Troop("scout-0", "scout", 0), Troop("scout-2", "scout", 2),
                   Troop("scout-1", "scout", 1)};
  config.projectiles.resize(1);
  config.projectiles[0].id = "bolt";
  return config;
}

TEST(EntityLevels, FindsLevelsOfOneLine) {
  const GameData data(MakeConfig());
  const config::BuildingUpgradePath& tower = data.buildingUpgradePaths[0];
  const config::BuildingUpgradePath& unbuilt = data.buildingUpgradePaths[1];
  const config::BuildingTemplate* second = data.GetBuildingById("tower-2");

  EXPECT_EQ(GetId(GetBuildingLevel(data, tower, 3)), "tower-3");
  // There is a building of level 4, but it has no id and is passed over. That also leaves
  // "tower-3" without a next level below.
  EXPECT_EQ(GetBuildingLevel(data, tower, 4), nullptr);
  EXPECT_EQ(GetId(GetMaxBuildingLevel(data, tower)), "tower-3") << "the first of the highest";
  EXPECT_EQ(GetMaxBuildingLevel(data, unbuilt), nullptr);
  EXPECT_EQ(GetId(GetNextLevel(data, *second)), "tower-3");
  EXPECT_EQ(GetNextLevel(data, *data.GetBuildingById("tower-3")), nullptr);
  // A building without an upgrade path has no next level, and no first one either.
  EXPECT_EQ(GetNextLevel(data, *data.GetBuildingById("rock")), nullptr);

  EXPECT_EQ(GetId(GetFirstLevelOfEntity(data, second)), "tower-1");
  EXPECT_EQ(GetId(GetFirstLevelOfEntity(data, data.GetTroopById("scout-2"))), "scout-1");
  EXPECT_EQ(GetFirstLevelOfEntity(data, data.GetBuildingById("rock")), nullptr);
  // Projectiles have no levels, so the result is null and not the projectile itself.
  EXPECT_EQ(GetFirstLevelOfEntity(data, &data.projectiles[0]), nullptr);
  EXPECT_EQ(GetFirstLevelOfEntity(data, nullptr), nullptr);
}

TEST(EntityLevels, NamesEveryKindOfEntity) {
  config::CombinerLevelTemplate combiner;
  combiner.id = "titan-1";
  config::ProjectileTemplate projectile;
  projectile.id = "bolt";
  EXPECT_EQ(GetId(&combiner), "titan-1");
  EXPECT_EQ(GetId(&projectile), "bolt");
  // A missing entity gives an empty id, so callers can compare ids without a null check.
  EXPECT_EQ(GetId(nullptr), "");
}

TEST(EntityLevels, OwnedTroopHasAtLeastTheFirstTechniqueLevel) {
  model::TroopLevelTO troop;
  // No record at all gives no level, which is different from a record whose level is 0: that one
  // counts as 1.
  EXPECT_EQ(GetUsersCurrentTechniqueLevel(nullptr), std::nullopt);
  troop.techniqueLevel = 0;
  EXPECT_EQ(GetUsersCurrentTechniqueLevel(&troop), 1);
  troop.techniqueLevel = 4;
  EXPECT_EQ(GetUsersCurrentTechniqueLevel(&troop), 4);
}

TEST(EntityLevels, AnIdIsItsLineAndItsLevel) {
  // The level is the run of digits after the last hyphen, and it must reach the end of the id:
  // "wall--3" gives "wall-", but "wall-2a" stays whole. 9999999999 is too large for an int32_t and
  // so isn't taken as a level.
  const std::pair<const char*, const char*> cases[] = {{"title-headline-2", "title-headline"},
                                                       {"kl-war", "kl-war"},
                                                       {"wall-", "wall-"},
                                                       {"wall--3", "wall-"},
                                                       {"wall-2a", "wall-2a"},
                                                       {"wall-9999999999", "wall-9999999999"},
                                                       {"wall", "wall"}};
  for (const auto& [id, prefix] : cases) EXPECT_EQ(GetIdPrefix(id), prefix);
  EXPECT_EQ(GetIdLevel("ordinal", 4), "ordinal-4");
  // Only the part before the level is compared, so any two levels of "ordinal" belong together.
  EXPECT_TRUE(SameUpgradePath("ordinal-1", "ordinal-4"));
  EXPECT_FALSE(SameUpgradePath("ordinal-1", "title-headline-1"));
}

}  // namespace
}  // namespace vorn
