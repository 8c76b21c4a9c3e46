// The home HUD's tile for the points event that is on or about to begin:
// ui/together/events/hud_tile.

#include <algorithm>

#include "config/access/live_config_handle.h"
#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_faction.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/shared/hud/live_tile.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/together/events/points_event_upcoming_dialog.h"
#include "screens/together/events/points_events_dialog.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {
namespace {

using liveconfig::PointsEvent;

constexpr int32_t kCallsForAttention = 1000;  // a badge shows it as "!"

const PointsEvent* FindEventToShow() {
  return Online().Live().PointsEventsEnabled()
             ? Online().Context().PointsEvents().GetCurrentVisiblePointsEvent()
             : nullptr;
}

// While it runs, for as long as he hasn't begun; before that, if there is something that he lacks.
// Who has seen what he lacks isn't called again.
int32_t CountForBadge() {
  const PointsEventConfig& events = Online().Context().PointsEvents();
  const PointsEvent* event = FindEventToShow();
  if (!event || events.IsEventFinishedForUser(event) ||
      User().EventPoints().PointsIn(event->id) > 0) {
    return 0;
  }
  const bool lacksSomething = !events.MeetsRequirements(event);
  if (lacksSomething && PointsEventUpcomingDialog::HasSeen(*event)) return 0;
  return events.IsRunning(event) || lacksSomething ? kCallsForAttention : 0;
}

}  // namespace

class PointsEventCanvasButton : public LiveTile {
 public:
  void Declare(Settings& settings) override {
    LiveTile::Declare(settings);
    settings.Require("engagementRooster", engagementRooster_);
    settings.Require("upcomingBG", upcomingBG_);
    settings.Require("points", points_);
    settings.Action("EventClicked", this, &PointsEventCanvasButton::EventClicked);
  }

 private:
  void OnCreated() override {
    engagementRooster_->SetRoosterFormula(CountForBadge);
    LiveTile::OnCreated();
    if (!Session::HasProfile()) return;
    Listen(User().EventPoints().changed, [this](int32_t) { LookAgain(); });
    Listen(User().allianceMembershipChanged, [this] { LookAgain(); });
  }

  float ShowCurrent() override {
    const PointsEvent* event = FindEventToShow();
    const float secondsUntilChange = SecondsUntilChange(event);
    switchRoot_->SetActive(event);
    if (!event) return secondsUntilChange;
    User().EventPoints().StartNewRaidEvent();
    // Not those of the event before, or of an alliance that he has left.
    const PointsEventConfig& events = Online().Context().PointsEvents();
    points_->SetActive(events.IsRunningForUser(event) && events.MeetsRequirements(event) &&
                       User().EventPoints().EventPoints() > 0);
    ShowPicture(*event);
    ShowTime(*event);
    engagementRooster_->Refresh();
    return secondsUntilChange;
  }

  // An event that begins or ends sooner than the next look is due gets one of its own.
  static float SecondsUntilChange(const PointsEvent* event) {
    float seconds = std::max(Data().UIConfig().pointsEventCanvasButtonRefreshInterval, 1.0f);
    if (!event) return seconds;
    const uint64_t now = ToLiveTime(Online().Context().Now());
    for (const uint64_t time : {event->visibleStartTime, event->eventStartTime, event->eventEndTime,
                                event->visibleEndTime}) {
      if (time > now) seconds = std::min(seconds, static_cast<float>(time - now) / 1000);
    }
    return seconds;
  }

  void ShowPicture(const PointsEvent& event) {
    const config::FactionConfig* faction = User().Faction().Faction();
    for (const liveconfig::FactionVisual& visual : event.factionVisuals) {
      if (!faction || visual.faction != faction->id) continue;
      LoadPortraitInto(buttonImage_, PortraitOf(visual.foreground.get()));
    }
  }

  void ShowTime(const PointsEvent& event) {
    const PointsEventConfig& events = Online().Context().PointsEvents();
    const bool isFinished = events.IsEventFinishedForUser(&event);
    const bool isUpcoming = !isFinished && !events.IsRunning(&event);
    upcomingBG_->SetActive(isUpcoming);
    if (isFinished) {
      return countdown_->OverrideLabel(Lang::Tran("pointsevent-complete", "Completed!"));
    }
    const uint64_t target = isUpcoming ? event.eventStartTime : event.eventEndTime;
    countdown_->SetTargetTime(UnixMsToDateTime(static_cast<int64_t>(target)));
  }

  void EventClicked() { ShowEventDialog(FindEventToShow()); }

  Handle<RoosterSymbol> engagementRooster_;
  Handle<SceneObject> upcomingBG_;  // over the picture, until the event begins
  Handle<SceneObject> points_;
};

REGISTER_COMPONENT(PointsEventCanvasButton);

}  // namespace vorn
