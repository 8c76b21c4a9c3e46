#include "model/events/user_event_news.h"

#include <algorithm>
#include <utility>

#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "model/contests/told_result.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "model/profile/user_profile.h"
#include "records/net/notification.h"

namespace vorn {

using liveconfig::PointsEvent;

namespace {

ToldResult ResultOf(UserProfile& user, const PointsEvent& event) {
  return {user, RoosterType::EventToldTime,
          UnixMsToDateTime(static_cast<int64_t>(event.eventEndTime))};
}

}  // namespace

int32_t UserEventNews::PointsIn(const PointsEvent& event) const {
  return User()->EventPoints().PointsIn(event.id);
}

bool UserEventNews::HasWordBefore(const commands::RewardTO& prize) const {
  // One for the rank is sent after the end, when the next event may have begun.
  const bool isForRank =
      prize.rewardTemplate->sourceType == config::RewardSourceType::PointsEventLeaderboard;
  const DateTime earned = UnixMsToDateTime(prize.timestamp);
  const PointsEvent* running =
      isForRank ? nullptr : Context().PointsEvents().GetRunningPointsEventAt(earned);
  return std::ranges::any_of(known_, [running](const auto& each) {
    const auto& [id, known] = each;
    return known.popUpWaits && (known.isOver || (running && running->id == id));
  });
}

void UserEventNews::ListEvents() {
  upcomingEvents_.clear();
  const uint64_t now = ToLiveTime(Context().Now());
  for (const PointsEvent& event : Context().Live().pointsEvents) {
    if (event.liveStatus == liveconfig::LiveStatus::Live && event.eventEndTime >= now) {
      upcomingEvents_.push_back(&event);
    }
  }
  isLastEndDue_ = true;
}

bool UserEventNews::Update() {
  ProcessLastEvent();
  return ProcessEvents();
}

// The last one in which he has taken part: others may have come and gone since he was here.
void UserEventNews::ProcessLastEvent() {
  if (!std::exchange(isLastEndDue_, false)) return;
  const PointsEvent* event = nullptr;
  for (const PointsEvent& each : Context().Live().pointsEvents) {
    if (each.liveStatus == liveconfig::LiveStatus::Live &&
        Context().PointsEvents().IsEventOver(&each) && PointsIn(each) > 0) {
      event = &each;
    }
  }
  const auto lastLogin = static_cast<uint64_t>(Profile().lastLoginTime);
  if (event && (event->eventEndTime > lastLogin || ResultOf(*User(), *event).IsUntold())) {
    HandleEventOver(*event);
  }
}

bool UserEventNews::ProcessEvents() {
  const uint64_t now = ToLiveTime(Context().Now());
  bool hasChanged = false;
  // A copy: whoever hears of a pop-up may bring a new live config.
  for (const PointsEvent* event : std::vector(upcomingEvents_)) {
    if (now <= event->eventStartTime) continue;
    const bool isOver = now > event->eventEndTime;
    Known& known = known_[event->id];
    hasChanged |= !std::exchange(known.hasBegun, true) || isOver;
    if (!isOver && !known.wasInvited && ConcernsUser(*event)) {
      known.wasInvited = true;
      if (IsNews(*event)) QueueEventPopUp(*event);
    }
    if (isOver) {
      RemoveFirst(upcomingEvents_, event);
      HandleEventOver(*event);
    } else if (PointsIn(*event) > 0) {
      ResultOf(*User(), *event).Expect();  // he may be away when it ends
    }
  }
  return hasChanged;
}

void UserEventNews::HandleEventOver(const PointsEvent& event) {
  if (std::exchange(known_[event.id].isOver, true) || PointsIn(event) <= 0) return;
  ResultOf(*User(), event).Expect();
  QueueEventPopUp(event);
}

void UserEventNews::MarkResultSeen(const PointsEvent& event) {
  known_[event.id].resultSeen = true;
  ResultOf(*User(), event).Tell();
}

bool UserEventNews::ConcernsUser(const PointsEvent& event) {
  const PointsEventConfig& events = Context().PointsEvents();
  if (events.IsEventOver(&event)) {
    const bool isOfOthers =
        event.eventType == liveconfig::PointsEventType::Alliance && !Profile().InAlliance();
    return !isOfOthers && PointsIn(event) > 0 && !known_[event.id].resultSeen;
  }
  return Context().IsFeatureEnabled(ClientFeatureType::PointsEvents) &&
         events.MeetsRequirements(&event);
}

// An alliance may have scored before he comes home or joins it.
bool UserEventNews::IsNews(const PointsEvent& event) const {
  if (PointsIn(event) == 0) return true;
  const auto lastLogin = static_cast<uint64_t>(Profile().lastLoginTime);
  return event.eventType == liveconfig::PointsEventType::Alliance &&
         (User()->EventPoints().HasJoinedAlliance() || event.eventStartTime > lastLogin);
}

void UserEventNews::QueueEventPopUp(const PointsEvent& event) {
  known_[event.id].popUpWaits = true;
  const std::string id = "ShowEventDialog " + event.id;  // that of one doesn't drop the next one's
  const auto show = [this, &event] {
    known_[event.id].popUpWaits = false;
    // It may have ended while this waited, or he may have won his first points.
    const bool isNews = Context().PointsEvents().IsEventOver(&event) || IsNews(event);
    if (isNews && ConcernsUser(event)) popUpDue.Raise(event);
  };
  if (Context().PointsEvents().IsEventOver(&event)) return User()->QueueHomeBase(show, id);
  // An invitation lets go first what waits by then: what has happened to him matters more.
  User()->QueueHomeBase([this, show, id] { User()->QueueHomeBase(show, id); }, id);
}

}  // namespace vorn
