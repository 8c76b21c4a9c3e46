// What each member of the user's alliance has scored in one points event. The server tells of those
// who have; the others are added with nothing, and its news keep the board current.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/collections/event.h"
#include "model/events/shared_request.h"
#include "records/net/contest.h"

namespace vorn {

class UserProfile;

class UserEventContributions {
 public:
  using Board = model::LeaderboardDataTO;

  UserEventContributions(UserProfile& user, std::string eventId);

  // Asks the server unless the board is known. `done` is called once while the subscription lasts,
  // with null when there is no answer. Outside an alliance it never is.
  Subscription GetContributions(std::function<void(const Board*)> done);

  // A member has scored; `score` is his new total.
  void ContributorUpdate(std::string_view clide, int32_t score);
  void MarkLeaderboardOutOfDate();

  Event<const Board&> leaderboardUpdated;
  Event<> leaderboardOutOfDate;  // it is forgotten: ask again

 private:
  void WatchMembers();
  void HandleBoard(const Board* received);
  void PublishUpdate();
  void PadAndSortData();

  UserProfile& user_;
  const std::string eventId_;
  std::optional<Board> board_;
  SharedRequest<Board> request_;

  Subscription membershipChanged_;
  Subscription membersChanged_;
  Subscription membersLoaded_;
};

}  // namespace vorn
