/*
 * Checks the duration and the loot worked out from a battle result, including results with no
 * replay, no inputs or no loot.
 */
#include "config/operations/battle_results.h"

#include <gtest/gtest.h>

#include "records/net/model.h"

namespace vorn {
namespace {

using std::chrono::seconds;

TEST(BattleResults, TakesTimeFromTheRecordedInputs) {
  model::BattleResultTO result;
  EXPECT_EQ(GetTimeTaken(result, false), seconds(0));
  result.replay.Ensure();
  EXPECT_EQ(GetTimeTaken(result, false), seconds(0));
  result.replay->inputs.resize(1);
  result.replay->inputs[0].tickNumber = 30;
  // Ten ticks make a second, so tick 30 is 3 seconds.
  EXPECT_EQ(GetTimeTaken(result, false), seconds(3));
  // With true, time runs from the first input to the last, and here they are the same one.
  EXPECT_EQ(GetTimeTaken(result, true), seconds(0)) << "left before anybody landed";
  result.replay->inputs.resize(2);
  result.replay->inputs[1].tickNumber = 330;
  // From tick 30 to tick 330 is 300 ticks, or 30 seconds; counted from the start it is 33.
  EXPECT_EQ(GetTimeTaken(result, true), seconds(30));
  EXPECT_EQ(GetTimeTaken(result, false), seconds(33));
}

TEST(BattleResults, AddsUpWhatWasRaided) {
  model::BattleResultTO result;
  EXPECT_TRUE(GetRaidedResources(result).empty());
  result.raided.Ensure().resources = {{config::ResourceType::Gold, 100, 20},
                                      {config::ResourceType::Alloy, INT32_MAX, 1}};
  const std::vector<config::Resource> resources = GetRaidedResources(result);
  ASSERT_EQ(resources.size(), 2u);
  EXPECT_EQ(resources[0].type, config::ResourceType::Gold);
  EXPECT_EQ(resources[0].amount, 120);
  // The sum stops at the largest int32_t instead of wrapping round to a negative amount.
  EXPECT_EQ(resources[1].amount, INT32_MAX);
}

}  // namespace
}  // namespace vorn
