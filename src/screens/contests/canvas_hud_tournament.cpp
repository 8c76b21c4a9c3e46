// Tells over the home base how long the user's tournament goes on, and leads there:
// ui/contests/hud_banner.

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/user_contests.h"
#include "screens/contests/contest_dialogs.h"
#include "session/session.h"
#include "ui/counters/countdown.h"

namespace vorn {

class CanvasHudTournament : public Component {
 public:
  // Without timeLabel the template is incomplete, so it is required; the action's name is what the
  // template calls ShowTournament by.
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("timeLabel", timeLabel_);
    settings.Action("ShowTournament", this, &CanvasHudTournament::ShowTournament);
  }

 private:
  void OnCreated() override {
    // User() is asked only past this check. Without a profile the countdown gets no target time
    // from here.
    if (!Session::HasProfile()) return;
    // Read once, at creation; nothing in this class sets the target again.
    timeLabel_->SetTargetTime(User().Contests().PersonalTournament().ExpireTime());
  }

  void ShowTournament() { ShowMainDialog(User().Contests().PersonalTournament()); }

  Handle<Countdown> timeLabel_;
};
REGISTER_COMPONENT(CanvasHudTournament);

}  // namespace vorn
