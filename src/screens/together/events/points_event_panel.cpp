/*
 * Fills the texts and pictures that the tabs of the event's dialog have in common, and offers two
 * helpers for telling how an event went. Setting an event stores it first and then derives labels
 * and images from the stored copy, so an override that reads it has to call the base first. The
 * name, labels and images are optional settings, and a tab's template may leave out those that it
 * doesn't show. Of the helpers, one asks for the alliance's rank and the other turns points and
 * rank into a sentence; a caller can show the sentence without a rank first and repeat it when the
 * rank arrives.
 */
#include "screens/together/events/points_event_panel.h"

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_faction.h"
#include "records/config/meta.h"
#include "records/net/contest.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

std::string DescribeResult(const liveconfig::PointsEvent& event, int32_t rank) {
  const int32_t points = Online().Context().PointsEvents().GetEventPointsDisplay(
      User().EventPoints().PointsIn(event.id), event);
  // The points are tested after their conversion for display, so a score that converts to 0 gives
  // no text. The visual is needed as well, since it supplies the name of the points.
  if (points <= 0 || !event.pointsVisual) return {};
  const bool isShared = event.eventType == liveconfig::PointsEventType::Alliance;
  const char* text = isShared ? "event-result-alliance" : "event-result";
  // A known rank chooses the text with the rank, whether or not the event is shared; the other two
  // texts serve only for rank 0 or below.
  return Lang::Tran(rank > 0 ? "event-result-rank" : text,
                    {{"rank", AddOrdinalLoc(rank)},
                     {"amount", AddCommasToNumber(points)},
                     {"points", Lang::Tran(event.pointsVisual->name)}});
}

// When the event has no leaderboard or isn't the visible one, the subscription is empty and `tell`
// is never called. A caller must therefore not wait for it before showing something. An answer
// without an entry is told as 0.
Subscription AskForRank(const liveconfig::PointsEvent& event, std::function<void(int32_t)> tell) {
  const auto* current = Online().Context().PointsEvents().GetCurrentVisiblePointsEvent();
  if (!event.leaderboard || !current || current->id != event.id) return {};
  return User().EventPoints().EnsureMyAllianceLeaderboardEntry(
      [tell = std::move(tell)](const model::MyAllianceLeaderboardEntryTO* entry) {
        tell(entry ? entry->rank : 0);
      });
}

void PointsEventPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("name", name_);
  settings.Add("headline", headline_);
  settings.Add("description", description_);
  settings.Add("foregroundImage", foregroundImage_);
  settings.Add("backgroundImage", backgroundImage_);
}

void PointsEventPanel::SetEvent(const liveconfig::PointsEvent& event) {
  event_ = event;
  SetUpText();
  SetUpImages();
}

void PointsEventPanel::SetUpText() {
  const bool isOver = Online().Context().PointsEvents().IsEventFinishedForUser(&event_);
  PopulateUtil::Tran(name_, event_.eventName);
  const std::string& headline = isOver ? event_.eventCompleteHeadline : event_.eventHeadline;
  // A missing headline is passed on as empty text and isn't looked up as a key. Unlike the
  // description below, the headline of a finished event doesn't fall back to that of the running
  // one.
  PopulateUtil::Activate(headline_, headline.empty() ? std::string() : Lang::Tran(headline));
  PopulateUtil::Tran(description_, isOver && !event_.eventCompleteDescription.empty()
                                       ? event_.eventCompleteDescription
                                       : event_.eventDescription);
}

// Without a faction, or when the event has no visual for it, both images keep what they showed
// before.
void PointsEventPanel::SetUpImages() {
  const config::FactionConfig* faction = User().Faction().Faction();
  if (!faction) return;
  const auto* visual =
      Find(event_.factionVisuals, [&](const auto& each) { return each.faction == faction->id; });
  if (!visual) return;
  LoadPortraitInto(foregroundImage_, PortraitOf(visual->foreground.get()));
  LoadPortraitInto(backgroundImage_, PortraitOf(visual->background.get()));
}

REGISTER_COMPONENT(PointsEventPanel);

}  // namespace vorn
