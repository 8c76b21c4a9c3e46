/*
 * Keeps in the player's rooster data the time, in Unix seconds, of the last result he was told of,
 * and compares a new result's time with it.
 */
#include "model/contests/told_result.h"

#include <utility>

#include "model/profile/user_profile.h"

namespace vorn {

ToldResult::ToldResult(UserProfile& user, RoosterType toldTime, DateTime since)
    : roosters_(user.RoosterData()), toldTime_(toldTime), time_(DateTimeToUnixSecs(since)) {}

// Who has never been told of one hasn't missed those from before this was kept.
bool ToldResult::IsUntold() const {
  const int32_t told = roosters_.GetRoosterValue(toldTime_);
  return told > 0 && told < time_;
}

std::function<void()> ToldResult::Await(std::function<void()> tell) const {
  Expect();
  return [result = *this, tell = std::move(tell)] {
    result.Tell();
    tell();
  };
}

void ToldResult::Expect() const {
  // One second short of this result, so that IsUntold holds until Tell: for a result at 1000, 0
  // becomes 999.
  if (roosters_.GetRoosterValue(toldTime_) == 0) roosters_.SetRoosterCount(toldTime_, time_ - 1);
}

void ToldResult::Tell() const {
  // Telling an older result must not turn the time back.
  if (roosters_.GetRoosterValue(toldTime_) < time_) roosters_.SetRoosterCount(toldTime_, time_);
}

}  // namespace vorn
