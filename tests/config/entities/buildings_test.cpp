#include "config/entities/buildings.h"

#include <gtest/gtest.h>

#include "config/entities/query_env.h"
#include "config/entities/small_config.h"

namespace vorn {
namespace {

using config::BuildingType;

TEST(Buildings, HaveATypeThatFollowsFromTheirFields) {
  config::GameConfig game;
  for (const char* id : {"castle", "tower"}) {
    Add(game.entityCommonTemplates, id).tags = {id};
    Add(game.buildingUpgradePaths, id).entityCommon_id = id;
  }
  const auto add = [&](const char* line) -> config::BuildingTemplate& {
    return AddBuilding(game, line, 1);
  };
  add("castle").type = BuildingType::Storage;
  add("castle").charges.resize(1);
  add("tower").charges.resize(1);
  for (const auto resource : {config::ResourceType::Gold, config::ResourceType::NA}) {
    config::BuildingTemplate& mine = add("tower");
    mine.productionResource = resource;
    mine.productionResourcePerSec = 0.5f;
  }
  add("tower").resourceStorageAmount = 1;
  add("tower");

  const BuildingType types[] = {BuildingType::Storage,   BuildingType::Castle,
                                BuildingType::Chargable, BuildingType::Production,
                                BuildingType::Default,   BuildingType::Storage,
                                BuildingType::Default};
  const GameData data(std::move(game));
  for (size_t i = 0; i < data.buildings.size(); ++i) {
    EXPECT_EQ(GetBuildingType(data.buildings[i]), types[i]) << i;
  }
}

TEST(Buildings, WallsHaveATagOrAreThePartsOfALargeOne) {
  config::GameConfig game;
  Add(game.entityCommonTemplates, "fence").tags = {"wall"};
  Add(game.buildingUpgradePaths, "fence").entityCommon_id = "fence";
  AddBuilding(game, "fence", 1);
  AddBuilding(game, "wall", 1);
  const GameData data(std::move(game));
  config::BuildingTemplate part;
  part.id = Constants::WALL_SLAVE_ID;
  const config::TroopTemplate troop;
  EXPECT_TRUE(IsWall(&data.buildings[0]));
  EXPECT_FALSE(IsWall(&data.buildings[1]));
  EXPECT_TRUE(IsWall(&part));
  EXPECT_FALSE(IsWall(&troop));
  EXPECT_FALSE(IsWall(nullptr));
}

TEST(Buildings, AreLimitedByTheCastle) {
  config::BuildingUpgradePath line;
  EXPECT_EQ(GetMaxBuildingCountAtCastle(line, 3), 0);
  line.maximumPerCastleLevel = {0, 1, 2};
  EXPECT_EQ(GetMaxBuildingCountAtCastle(line, 0), 0);
  EXPECT_EQ(GetMaxBuildingCountAtCastle(line, 2), 2);
  EXPECT_EQ(GetMaxBuildingCountAtCastle(line, 9), 2);
}

TEST(Buildings, ShareThePanelsOfTheDefaultType) {
  config::GameConfig game;
  Add(game.buildingInfoTemplates, "any").type = BuildingType::Default;
  const GameData data(game);
  Add(game.buildingInfoTemplates, "castle").type = BuildingType::Castle;
  const GameData baked(game);
  const GameData empty;

  EXPECT_EQ(IdOf(FindInfoTemplate({data}, BuildingType::Castle)), "any");
  EXPECT_EQ(IdOf(FindInfoTemplate({data, &baked}, BuildingType::Castle)), "castle");
  EXPECT_EQ(IdOf(FindInfoTemplate({data, &baked}, BuildingType::UndefinedBuildingType)), "any");
  EXPECT_EQ(FindInfoTemplate({empty}, BuildingType::Castle), nullptr);
}

}  // namespace
}  // namespace vorn
