/*
 * Checks the stretches between milestones, which are listed from the highest to the lowest, with a
 * last stretch from zero up to the lowest.
 */
#include "screens/together/events/totaliser_track.h"

#include <gtest/gtest.h>

#include <vector>

namespace vorn {
namespace {

TEST(TotaliserTrack, ShowsHowFarAStretchIsBehindTheUser) {
  std::vector<liveconfig::TotaliserReward> milestones(3);
  milestones[0].eventPointsRequired = 1000;
  milestones[1].eventPointsRequired = 500;
  milestones[2].eventPointsRequired = 200;

  // Index 1 runs from 500 to 1000, so 650 points give 150 of 500, or 0.3. A stretch holds the
  // total from its lower end up to but not including its upper one: 200 belongs to index 2 and no
  // longer to 3.
  const struct {
    int32_t points;
    size_t index;
    float progress;
    bool holdsTotal;
  } cases[] = {
      {0, 3, 0, true},    {100, 3, 0.5, true}, {100, 2, 0, false},
      {200, 3, 1, false}, {200, 2, 0, true},   {650, 1, 0.3f, true},
      {650, 2, 1, false}, {1000, 1, 1, false}, {1200, 3, 1, false},
  };
  for (const auto& each : cases) {
    const TotaliserStretch stretch = GetStretchAbove(milestones, each.index, each.points);
    EXPECT_FLOAT_EQ(stretch.progress, each.progress) << each.points << " at " << each.index;
    EXPECT_EQ(stretch.holdsTotal, each.holdsTotal) << each.points << " at " << each.index;
  }
}

TEST(TotaliserTrack, EqualMilestonesAreReachedTogether) {
  std::vector<liveconfig::TotaliserReward> milestones(2);
  // The stretch between them has no length, so its progress can only be 0 or 1 and must not come
  // from a division.
  milestones[0].eventPointsRequired = milestones[1].eventPointsRequired = 100;
  EXPECT_EQ(GetStretchAbove(milestones, 1, 99).progress, 0);
  EXPECT_EQ(GetStretchAbove(milestones, 1, 100).progress, 1);
}

}  // namespace
}  // namespace vorn
