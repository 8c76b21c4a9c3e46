#include "screens/battle/replay/troops_deployed.h"

#include <gtest/gtest.h>

#include <tuple>

#include "records/net/model.h"

namespace vorn {
namespace {

TEST(TroopsDeployed, ListsEachDeploymentInOrderWithTheCoreThatTheTroopCarried) {
  using Input = model::PlayerInputTO::Type;
  model::BattleReplayTO replay;
  const auto add = [&replay](Input type) -> model::PlayerInputTO& {
    replay.inputs.emplace_back().type = type;
    return replay.inputs.back();
  };
  replay.troops = {{.troopConfigId = "idle"},
                   {.troopConfigId = "a", .powerCoreTemplateId = "gem", .powerCoreLevel = 4}};
  add(Input::DeployTroop).deployTroop.Ensure() = {.troopId = "a", .techniqueLevel = 2};
  add(Input::DeployCombiner).deployCombiner.Ensure().combinerId = "c";
  add(Input::Camera).deployTroop.Ensure().troopId = "misplaced";
  add(Input::DeployTroop);
  add(Input::DeployTroop).deployTroop.Ensure() = {.troopId = "unlisted", .techniqueLevel = 1};
  add(Input::DeployTroop).deployTroop.Ensure() = {.troopId = "a", .techniqueLevel = 3};

  using Entries = std::vector<std::tuple<std::string, int, std::string, int>>;
  Entries listed;
  for (const model::BattleTroopTO& each : ListDeployments(replay)) {
    listed.emplace_back(each.troopConfigId, each.techniqueLevel, each.powerCoreTemplateId,
                        each.powerCoreLevel);
  }
  EXPECT_EQ(
      listed,
      (Entries{{"a", 2, "gem", 4}, {"c", 0, "", 0}, {"unlisted", 1, "", 0}, {"a", 3, "gem", 4}}));
}

}  // namespace
}  // namespace vorn
