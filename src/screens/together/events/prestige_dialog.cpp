/*
 * Announces that the user has finished a round of a points event. CheckForPrestigeAndShow asks
 * UserEventPoints whether there is something to tell, hands the dialog to QueueNonBattle, and then
 * updates the stored points. Because the queued step may run much later, it looks the running
 * event up again. The dialog is given no data by the queue: on creation it reads the event's end
 * and the level from the session, and it then follows the points through their change signal.
 */
#include "screens/together/events/prestige_dialog.h"

#include <string>

#include "config/operations/live_records.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "model/profile/faction_sounds.h"
#include "records/config/ui.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class PrestigeDialog : public BaseDialog {
 public:
  void Declare(Settings& settings) override {
    BaseDialog::Declare(settings);
    settings.Require("prestigeLevel", prestigeLevel_);
    settings.Require("endTimeCountDown", endTimeCountDown_);
  }

 private:
  void OnCreated() override {
    BaseDialog::OnCreated();
    // Without a profile there is no user to read from, so neither the countdown nor the level is
    // set and nothing is listened to.
    if (!Session::HasProfile()) return;
    if (const auto* event = Online().Context().PointsEvents().GetCurrentRunningPointsEvent()) {
      endTimeCountDown_->SetTargetTime(UnixMsToDateTime(static_cast<int64_t>(event->eventEndTime)));
    }
    // The value that comes with the signal is ignored, as ShowLevel reads the level from the model
    // again.
    Listen(User().EventPoints().changed, [this](int32_t) { ShowLevel(); });
    ShowLevel();
  }

  void OnEnabled() override {
    BaseDialog::OnEnabled();
    // The sound needs only a session, so this asks for less than OnCreated, which also needs the
    // user's profile.
    if (Session::Find()) PostSoundEvent(Online().Context(), "prestige", /*voice=*/true);
  }

  void ShowLevel() {
    // Shown one higher than the model counts: 0 reads as "Level 1", 2 as "Level 3".
    const int32_t level = User().EventPoints().PrestigeLevel() + 1;
    prestigeLevel_->SetText(
        Lang::Tran("prestige-level-long", {{"level", std::to_string(level)}}, "Level [level]"));
  }

  Handle<Label> prestigeLevel_;
  Handle<Countdown> endTimeCountDown_;
};

REGISTER_COMPONENT(PrestigeDialog);

// Uses the session and the user without asking whether they are there, so the caller must have
// both.
void CheckForPrestigeAndShow() {
  const auto* event = Online().Context().PointsEvents().GetCurrentRunningPointsEvent();
  if (!event) return;
  UserEventPoints& points = User().EventPoints();
  if (IsPrestigeableEvent(event) && points.HasPrestiged()) {
    // Keeps the id and not the pointer, since the event that it points to may be gone when the
    // queue gets here.
    Session::Instance().Queues().QueueNonBattle([eventId = event->id] {
      // It may have ended while this waited, and the next one begun.
      const auto* running = Online().Context().PointsEvents().GetCurrentRunningPointsEvent();
      if (!running || running->id != eventId) return;
      RootUI::LoadShowDialog<PrestigeDialog>(&config::UIConfig::prestigeDialog);
    });
  }
  // Comes after HasPrestiged has been asked, and for a running event whether or not a dialog was
  // queued. With no event running the early return skips it.
  points.UpdatePreviousPrestigePoints();
}

}  // namespace vorn
