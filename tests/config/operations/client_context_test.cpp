/*
 * Checks when a building selector from the config fits the selected building. Each case copies a
 * selector without limits, changes one field, links it to the game data and compares it with the
 * same selected building.
 */
#include "config/operations/client_context.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "foundation/logging/captured_log.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::BooleanOrDontCare;

TEST(ClientContext, MatchesTheSelectedBuilding) {
  CapturedLog log;
  config::GameConfig config;
  config.buildingUpgradePaths.resize(1);
  config.buildingUpgradePaths[0].id = "tower";
  const GameData data(std::move(config));

  config::BuildingSelector selected;
  // The selected building has one level, written as a range from 4 to 4. It fits 3 to 5, but
  // neither 5 to 6 nor 1 to 3.
  selected.levelRange = config::IntRange{4, 4};
  selected.upgradePath_id = "wall";
  selected.underConstruction = BooleanOrDontCare::True;

  config::BuildingSelector any;
  any.underConstruction = BooleanOrDontCare::DontCare;
  const auto matches = [&](auto change) {
    config::BuildingSelector wanted = any;
    change(wanted);
    // Linking comes after the change, because it resolves the upgrade path id that the change may
    // have set.
    veskel::Link(wanted, data.Root());
    return MatchesClientContext(&wanted, &selected);
  };
  EXPECT_TRUE(matches([](auto&) {}));
  EXPECT_TRUE(matches([](auto& wanted) { wanted.levelRange = config::IntRange{3, 5}; }));
  EXPECT_FALSE(matches([](auto& wanted) { wanted.levelRange = config::IntRange{5, 6}; }));
  EXPECT_FALSE(matches([](auto& wanted) { wanted.levelRange = config::IntRange{1, 3}; }));
  EXPECT_FALSE(matches([](auto& wanted) { wanted.upgradePath_id = "tower"; }));
  // The id resolves to nothing, and the selector then doesn't restrict the path.
  EXPECT_TRUE(matches([](auto& wanted) { wanted.upgradePath_id = "no such line"; }));
  EXPECT_FALSE(matches([](auto& w) { w.underConstruction = BooleanOrDontCare::False; }));
  EXPECT_FALSE(matches([](auto& wanted) { wanted.readyToFinish = BooleanOrDontCare::True; }));

  // A missing selector matches only a missing selection.
  EXPECT_TRUE(MatchesClientContext(nullptr, nullptr));
  EXPECT_FALSE(MatchesClientContext(&any, nullptr));
  EXPECT_FALSE(MatchesClientContext(nullptr, &selected));
}

}  // namespace
}  // namespace vorn
