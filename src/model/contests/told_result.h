// How a contest or an event has ended, or what has become of his membership, is told once the
// player has an eye for it. If he closes the game before that, it is told after his next login.
#pragma once

#include <functional>

#include "foundation/time/date_time.h"
#include "model/profile/user_rooster_data.h"

namespace vorn {

class UserProfile;

// A result of one kind, which is known since that time.
class ToldResult {
 public:
  ToldResult(UserProfile& user, RoosterType toldTime, DateTime since);

  bool IsUntold() const;  // it had come, and then he was gone
  // It waits for his eye. What this gives is for that moment.
  std::function<void()> Await(std::function<void()> tell) const;
  void Expect() const;  // likewise, and Tell follows
  void Tell() const;    // he sees it, or it isn't for him

 private:
  UserRoosterData& roosters_;
  const RoosterType toldTime_;  // that of the last one that he was told of
  const int32_t time_;
};

}  // namespace vorn
