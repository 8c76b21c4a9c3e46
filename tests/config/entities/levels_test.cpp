/*
 * Checks the steps from one level to the next and to the highest one, for buildings and troops
 * alike. Both kinds get the same ids, so a single table of cases serves them. One line is tagged
 * as hidden, which stops the way upwards unless hidden levels are asked for.
 */
#include "config/entities/levels.h"

#include <gtest/gtest.h>

#include <limits>

#include "config/entities/small_config.h"

namespace vorn {
namespace {

TEST(Levels, LeadUpwardsAsFarAsTheyAreShown) {
  config::GameConfig game;
  Add(game.entityCommonTemplates, "secret").tags = {"hidden"};
  for (const char* id : {"tower", "secret"}) {
    Add(game.buildingUpgradePaths, id).entityCommon_id = id;
    AddTroopLine(game, id);
    // Level 3 is added before level 2, so the next level has to be found by its number and not by
    // its position.
    for (const int32_t level : {1, 3, 2}) {
      AddBuilding(game, id, level);
      AddTroop(game, id, level);
    }
  }
  // Of two records for the same level the first one counts, so "tower-2" is expected and not the
  // double.
  AddBuilding(game, "tower", 2).id = "later double";
  AddTroop(game, "tower", 2).id = "later double";
  const GameData data(std::move(game));

  const struct {
    const char* from;
    bool showHidden;
    const char* next;
    const char* max;
  } cases[] = {
      {"tower-1", false, "tower-2", "tower-3"},
      {"tower-3", true, "none", "tower-3"},
      {"secret-1", false, "none", "secret-1"},
      {"secret-1", true, "secret-2", "secret-1"},
  };
  for (const auto& [from, showHidden, next, max] : cases) {
    SCOPED_TRACE(from);
    const config::BuildingTemplate* building = data.GetBuildingById(from);
    EXPECT_EQ(IdOf(FindNextBuildingLevel(data, building, showHidden)), next);
    EXPECT_EQ(FindMaxLevel(data, building), data.GetBuildingById(max));
    const config::TroopTemplate* troop = data.GetTroopById(from);
    EXPECT_EQ(IdOf(FindNextTroopLevel(data, troop, showHidden)), next);
    EXPECT_EQ(FindMaxLevel(data, troop), data.GetTroopById(max));
  }
  const config::TroopUpgradePath* secret = data.GetTroopUpgradePathById("secret");
  // Asking a line directly for a level ignores the hidden tag, whereas FindMaxLevel stays at
  // "secret-1".
  EXPECT_EQ(IdOf(GetTroopLevel(data, secret, 3)), "secret-3");
  EXPECT_EQ(IdOf(GetMaxTroopLevel(data, secret)), "secret-3");
  EXPECT_EQ(GetTroopLevel(data, secret, 4), nullptr);
}

TEST(Levels, CanLackALine) {
  config::GameConfig game;
  Add(game.buildingUpgradePaths, "tower");
  AddBuilding(game, "tower", 2);
  AddBuilding(game, "", 1);
  AddBuilding(game, "gone", 2);  // a line that doesn't exist is none
  AddBuilding(game, "", 1).type = config::BuildingType::Obstacle;
  AddBuilding(game, "", std::numeric_limits<int32_t>::max());
  const GameData data(std::move(game));
  // Only the second building has a next level: it has no line, so it leads to "gone-2" and passes
  // over "tower-2", whose line exists. An obstacle leads nowhere, and neither does the largest
  // int32_t, which has no successor.
  const config::EntityTemplate* next[] = {nullptr, &data.buildings[2], nullptr, nullptr, nullptr};
  for (size_t i = 0; i < data.buildings.size(); ++i) {
    EXPECT_EQ(FindNextLevel(data, &data.buildings[i], false), next[i]) << i;
  }
}

}  // namespace
}  // namespace vorn
