/*
 * Applies requests to a real home base through HomeEffects::Apply and checks the outcome. One
 * group must be refused with std::invalid_argument and leave the player as it was, which is seen
 * by comparing the serialized player before and after. The other is a purchase followed by the
 * move that clears its tiles, in that order.
 */
#include "sim/home/effects/home_effects.h"

#include <gtest/gtest.h>

#include <limits>
#include <stdexcept>

#include "records/net/base_ops.h"
#include "sim/home/test_home.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

using namespace commands;

TEST(HomeEffects, ARequestThatDoesNotFitTheBaseChangesNothing) {
  TestHome home;
  home.Load(Standing(1, "castle-1", 20, 20) + Standing(2, "dynamo-1", 10, 10) +
            Standing(3, "mortar-1", 14, 10, R"(upgradeStartTime: 5 upgradeTargetId: "mortar-2")"));
  home.user.resources.Set(config::ResourceType::Gold, 1000);
  // The whole player is compared, gold included, so a request that changed something before it
  // threw would show up at the end.
  const std::string before = veskel::ToJson(home.user.PopulateToTO());
  const auto expectRefused = [&](const auto& request) {
    EXPECT_THROW(HomeEffects::Apply(home.user, request), std::invalid_argument)
        << veskel::ToJson(request);
  };

  // Id 2 already belongs to the dynamo, so a purchase may not claim it.
  expectRefused(ReqBuyBuilding{.buildingId = 2, .targetTemplateId = "wall-1"});
  expectRefused(ReqBuyBuilding{.buildingId = 4, .targetTemplateId = "folly-1"});
  expectRefused(ReqBuyBuilding{
      .buildingId = 4, .x = std::numeric_limits<float>::quiet_NaN(), .targetTemplateId = "wall-1"});
  expectRefused(ReqUpgradeBuilding{.buildingId = 2});
  expectRefused(ReqUpgradeBuilding{.buildingId = 3, .upgradeTargetTemplateId = "mortar-2"});
  expectRefused(ReqFinishBuilding{.buildingId = 2});
  expectRefused(ReqPayToSkipBuilding{.buildingId = 3, .upgradeTargetTemplateId = "mortar-3"});
  // The first move is for a building that stands there, the second for id 9, which does not exist.
  // The dynamo must not stay moved when the second is refused.
  expectRefused(ReqEditVillage{{{.id = 2, .newX = 5, .newY = 5}, {.id = 9}}});
  expectRefused(ReqChargeBuilding{.buildingId = 2, .newCharge = 0});
  expectRefused(ReqChargeBuilding{.buildingId = 2, .newCharge = 2});
  expectRefused(ReqHarvestResource{.buildingId = 2});
  EXPECT_EQ(veskel::ToJson(home.user.PopulateToTO()), before);
}

TEST(HomeEffects, APurchaseHasTheIdOfItsRequestAndMayComeBeforeTheMoveThatMakesRoom) {
  TestHome home;
  home.Load(Standing(1, "mortar-1", 10, 10));

  // The wall goes onto the mortar's own corner, and the overlap lasts until the next request moves
  // the mortar to x 20.
  const TileEntity& wall = HomeEffects::Apply(
      home.user, ReqBuyBuilding{.buildingId = 7, .x = 10, .y = 10, .targetTemplateId = "wall-1"});
  HomeEffects::Apply(home.user, ReqEditVillage{{{.id = 1, .newX = 20, .newY = 10}}});

  EXPECT_EQ(home.World().Tiles().Get(10, 10)->GetBuilding(), &wall);
  // Id 7 came with the request, so the factory's next id has to lie past it, or a later building
  // would share it.
  EXPECT_EQ(home.World().Factory().GenerateId(), 8);
}

}  // namespace
}  // namespace vorn
