// How a contest has ended is told once the player has an eye for it. If he closes the game before
// that, it is told after his next login.
#pragma once

#include "model/profile/user_rooster_data.h"
#include "records/forward.h"

namespace vorn {

class UserProfile;

// The result of a contest of one kind, which has come with that state.
class ToldResult {
 public:
  ToldResult(UserProfile& user, RoosterType toldTime, const model::ContestTO& state);

  bool IsUntold() const;  // it had come, and then he was gone
  void Expect() const;    // it waits for his eye
  void Tell() const;      // he sees it, or it isn't for him

 private:
  UserRoosterData& roosters_;
  const RoosterType toldTime_;  // the beginning of the last such stage that he was told of
  const int32_t time_;
};

}  // namespace vorn
