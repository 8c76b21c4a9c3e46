/*
 * Presents one event in whatever state it is in, and keeps track of which events the user has been
 * shown and has accepted. Show notes the event as seen, copies it into the dialog and calls SetUp,
 * which derives the countdown, the texts and the button from the event's state and the user's.
 * SetUp holds no state of its own and runs again when the countdown ends, the alliance membership
 * changes or points come in. The static queries read the notes back, and the event's main dialog
 * uses them to decide on an invitation.
 */
#include "screens/together/events/points_event_upcoming_dialog.h"

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "config/access/config.h"
#include "config/game_data.h"
#include "config/settings/device_settings.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_news.h"
#include "model/events/user_event_points.h"
#include "records/config/requirement.h"
#include "records/config/ui.h"
#include "screens/together/events/points_event_panel.h"
#include "screens/together/events/points_events_dialog.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/counters/countdown.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/requirements/requirement_status_dialog.h"

namespace vorn {
namespace {

struct ShownEvents {
  std::set<std::string> ids;  // each after its player's, since the program began
};

// One of alliances takes an alliance, whether it says so or not.
std::vector<std::string> ListRequirements(const liveconfig::PointsEvent& event) {
  // A copy, since an id may be added that isn't in the event's record.
  std::vector<std::string> ids = event.participationRequirements;
  const bool isTold = std::ranges::any_of(ids, [](const std::string& id) {
    // Requirements of another kind give null here and don't count as naming an alliance.
    const auto* profile = veskel::As<config::ProfileRequirement>(Data().GetRequirementById(id));
    return profile && profile->hasAlliance == config::BooleanOrDontCare::True;
  });
  if (event.eventType == liveconfig::PointsEventType::Alliance && !isTold) {
    ids.push_back(Config::Instance().gameHandle.GetOrCreateInAllianceRequirement().id);
  }
  return ids;
}

}  // namespace

PointsEventUpcomingDialog* PointsEventUpcomingDialog::Show(const liveconfig::PointsEvent& event,
                                                           bool shouldOpenNew) {
  if (!Online().Context().IsFeatureEnabled(ClientFeatureType::PointsEvents)) return nullptr;
  auto* dialog = RootUI::LoadShowDialog<PointsEventUpcomingDialog>(
      &config::UIConfig::pointsEventUpcomingDialog);
  if (!dialog) return nullptr;
  // Two notes with different lives: the set lasts as long as the program and holds every event
  // shown, the setting stays on the device and holds one id, so the next event replaces it. Both
  // are made only once the dialog has loaded.
  Service<ShownEvents>().ids.insert(User().clide + event.id);
  Online().Settings().SeenEvent(User().clide).Set(event.id);
  // These have to be in place before SetUp, which reads `event_` throughout.
  dialog->event_ = event;
  dialog->shouldOpenNew_ = shouldOpenNew;
  dialog->Frame()->SetTitle(Lang::Tran(event.eventName));
  dialog->SetUp();
  return dialog;
}

bool PointsEventUpcomingDialog::HasAccepted(const liveconfig::PointsEvent& event) {
  // Only the last accepted id is kept for each user, so accepting another event makes this false
  // for the earlier one.
  return Online().Settings().AcceptedEvent(User().clide).Get() == event.id;
}

bool PointsEventUpcomingDialog::HasSeen(const liveconfig::PointsEvent& event) {
  return Online().Settings().SeenEvent(User().clide).Get() == event.id;
}

bool PointsEventUpcomingDialog::WasShown(const liveconfig::PointsEvent& event) {
  return Service<ShownEvents>().ids.contains(User().clide + event.id);
}

void PointsEventUpcomingDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("aboutPanel", aboutPanel_);
  settings.Require("countdownContainer", countdownContainer_);
  settings.Require("countdown", countdown_);
  settings.Require("over", over_);
  settings.Require("result", result_);
  settings.Require("resultsNote", resultsNote_);
  settings.Require("missing", missing_);
  settings.Require("button", button_);
}

void PointsEventUpcomingDialog::OnCreated() {
  BaseDialog::OnCreated();
  // The end of the countdown is a change of state: when the start is reached, SetUp runs again and
  // can count towards the end.
  Listen(countdown_->finished, [this] { SetUp(); });
  // What follows needs the user, so without a profile the dialog reacts only to its countdown.
  if (!Session::HasProfile()) return;
  Listen(User().allianceMembershipChanged, [this] { SetUp(); });
  Listen(User().EventPoints().changed, [this](int32_t) { SetUp(); });  // the last, after the end
}

void PointsEventUpcomingDialog::SetUp() {
  const PointsEventConfig& events = Online().Context().PointsEvents();
  const bool isRunningForUser = events.IsRunningForUser(&event_);
  aboutPanel_->SetEvent(event_);
  // May run several times for the same event, as points can still come in after the end.
  if (events.IsEventOver(&event_)) ShowResult();
  SetUpCountdown(isRunningForUser);
  SetUpButton(isRunningForUser);
}

// Here, since the event's own dialog gives way to the next event.
void PointsEventUpcomingDialog::ShowResult() {
  const PointsEventConfig& events = Online().Context().PointsEvents();
  User().EventNews().MarkResultSeen(event_);
  const auto show = [this](int32_t rank) {
    PopulateUtil::Activate(result_, DescribeResult(event_, rank));
  };
  // Shows the result with rank 0 at once and again when the rank is known. It comes before the
  // request, so that it can't overwrite an answer.
  show(0);
  onRank_ = AskForRank(event_, show);
  // Only while the event is still visible and its ranking can be looked at.
  resultsNote_->SetActive(events.IsVisible(&event_) &&
                          events.CanShowLeaderBoardWhenEventFinished(&event_));
}

void PointsEventUpcomingDialog::SetUpCountdown(bool isRunningForUser) {
  const PointsEventConfig& events = Online().Context().PointsEvents();
  // An event that is over says so even if the user has won everything; "all won" is for one that
  // still goes on. Otherwise the text is empty.
  PopulateUtil::Activate(over_, events.IsEventOver(&event_) ? Lang::Tran("event-over")
                                : events.IsEventFinishedForUser(&event_)
                                    ? Lang::Tran("event-all-won")
                                    : std::string());
  // Nothing to count down to for a user who has finished, nor for an event that is neither running
  // for him nor visible.
  countdownContainer_->SetActive((isRunningForUser || events.IsVisible(&event_)) &&
                                 !events.IsEventFinishedForUser(&event_));
  countdown_->SetFormatTran(isRunningForUser ? "points-event-time-remaining"
                                             : "points-event-begins-in");
  // Has to agree with the text chosen above: the time remaining runs to the end, the other to the
  // start.
  const uint64_t target = isRunningForUser ? event_.eventEndTime : event_.eventStartTime;
  countdown_->SetTargetTime(UnixMsToDateTime(static_cast<int64_t>(target)));
}

// Before it begins he can only see what it takes, also if he has it all.
void PointsEventUpcomingDialog::SetUpButton(bool isRunningForUser) {
  const PointsEventConfig& events = Online().Context().PointsEvents();
  PopulateUtil::Activate(missing_, events.IsEventFinishedForUser(&event_)
                                       ? std::string()
                                       : DescribeMissing(ListRequirements(event_)));
  // The order matters: a user who has finished is only offered to close, whatever the requirements
  // say. As SetUp runs repeatedly, each case sets both the text and the click, and nothing is left
  // over from the state before.
  if (events.IsEventFinishedForUser(&event_)) {
    button_->SetText(Lang::Tran("points-event-event-over", "Event Over"));
    button_->ResetOnClick(*this, [this] { Close(); });
  } else if (isRunningForUser && events.MeetsRequirements(&event_)) {
    button_->SetText(Lang::Tran("points-event-take-part", "Take Part"));
    button_->ResetOnClick(*this, [this] { TakePart(); });
  } else {
    button_->SetText(Lang::Tran("points-event-check-requirements", "Check Requirements"));
    // The list is made at the click, from the same ListRequirements as the text about what is
    // missing, so both include the alliance that an event may leave unsaid.
    button_->ResetOnClick(*this,
                          [this] { RequirementStatusDialog::Show(ListRequirements(event_)); });
  }
}

void PointsEventUpcomingDialog::TakePart() {
  // Stored before the event's dialog opens, whose InviteOnce asks HasAccepted.
  Online().Settings().AcceptedEvent(User().clide).Set(event_.id);
  // False when that dialog opened this one and is already there underneath.
  if (shouldOpenNew_) PointsEventsDialog::Show(event_);
  Close();
}

REGISTER_COMPONENT(PointsEventUpcomingDialog);

}  // namespace vorn
