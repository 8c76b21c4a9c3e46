// What the player is told of the points events: he is invited to one once he can take part, and
// hears how it ended if he did.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "model/profile/player_component.h"

namespace vorn {

class UserEventNews : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  // The invitation to such an event or its result is to be shown; the home base is free for it.
  Event<const liveconfig::PointsEvent&> popUpDue;
  // Whether one of these waits that comes before that prize: how an event has ended, or the
  // invitation to its own. It doesn't wait for that to the next.
  bool HasWordBefore(const commands::RewardTO& prize) const;
  // He may have read it where he was invited, and isn't told again.
  void MarkResultSeen(const liveconfig::PointsEvent& event);

  // ---- For UserEventPoints ----
  void ListEvents();  // the live config has come, or an event has begun or ended
  bool Update();      // gives whether one has begun or ended since

 private:
  void ProcessLastEvent();
  bool ProcessEvents();
  int32_t PointsIn(const liveconfig::PointsEvent& event) const;
  void HandleEventOver(const liveconfig::PointsEvent& event);
  bool ConcernsUser(const liveconfig::PointsEvent& event);
  bool IsNews(const liveconfig::PointsEvent& event) const;
  void QueueEventPopUp(const liveconfig::PointsEvent& event);

  // The events as they stood when they were listed.
  bool isLastEndDue_ = false;
  std::vector<const liveconfig::PointsEvent*> upcomingEvents_;  // with those that run

  struct Known {
    bool hasBegun = false;
    bool wasInvited = false;  // or need not be
    bool popUpWaits = false;
    bool isOver = false;
    bool resultSeen = false;
  };
  std::map<std::string, Known> known_;  // by the event's id
};

}  // namespace vorn
