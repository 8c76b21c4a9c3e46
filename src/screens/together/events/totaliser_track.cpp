/*
 * Turns the points of a round into the filled share of one stretch of the track, from a milestone
 * or the start up to the next one above.
 */
#include "screens/together/events/totaliser_track.h"

namespace vorn {

TotaliserStretch GetStretchAbove(std::span<const liveconfig::TotaliserReward> milestones,
                                 size_t index, int32_t points) {
  // Nothing lies above the highest milestone, index 0, and an index past the start is no place on
  // the track; both give an empty stretch.
  if (index == 0 || index > milestones.size()) return {};
  // With milestones at 300 and 100 and 150 points, index 1 runs from 100 to 300 and gives 50 / 200
  // = 0.25, and the user stands on it. Index 2, the start, runs from 0 to 100 and is full.
  const int32_t from = index < milestones.size() ? milestones[index].eventPointsRequired : 0;
  const int32_t to = milestones[index - 1].eventPointsRequired;
  if (points >= to) return {.progress = 1};
  // Past this line from <= points < to holds, so the divisor below is positive and the share stays
  // under 1.
  if (points < from || to <= from) return {};
  return {.progress = static_cast<float>(points - from) / static_cast<float>(to - from),
          .holdsTotal = true};
}

}  // namespace vorn
