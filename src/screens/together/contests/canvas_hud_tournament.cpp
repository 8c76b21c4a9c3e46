// Tells over the home base how the user stands in his tournament and how long it goes on, and leads
// there: ui/together/contests/hud_banner.

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/user_contests.h"
#include "screens/together/contests/contest_dialogs.h"
#include "session/session.h"
#include "ui/counters/countdown.h"

namespace vorn {

// Binds the countdown once, at creation, and writes the user's place then and again whenever the
// tournament reports a change. The click leaves the choice of dialog to ShowMainDialog, which goes
// by the stage's state at that moment.
class CanvasHudTournament : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("titleLabel", titleLabel_);
    settings.Require("timeLabel", timeLabel_);
    settings.Action("ShowTournament", this, &CanvasHudTournament::ShowTournament);
  }

 private:
  void OnCreated() override {
    // Without a profile there is no tournament to read, so nothing is bound and the labels stay as
    // they are.
    if (!Session::HasProfile()) return;
    PersonalTournamentStage& tournament = User().Contests().PersonalTournament();
    timeLabel_->SetTargetTime(tournament.ExpireTime());
    Listen(tournament.changed, [this] { ShowPlace(); });
    ShowPlace();
  }

  void ShowPlace() {
    const PersonalTournamentStage& tournament = User().Contests().PersonalTournament();
    const model::PTProgressItemTO* own = tournament.FindPlayerProgress(User().clide);
    // A user who isn't listed or has no points yet is told no place; the title keeps the text it
    // had.
    if (!own || own->points == 0) return;
    // The index counts from 0, so the leader's 0 becomes place 1.
    const int32_t place = tournament.GetPositionIndex(User().clide) + 1;
    titleLabel_->SetText(Lang::Tran("tournament-place", {{"position", AddOrdinalLoc(place)}}));
  }

  void ShowTournament() { ShowMainDialog(User().Contests().PersonalTournament()); }

  Handle<Label> titleLabel_;
  Handle<Countdown> timeLabel_;
};
REGISTER_COMPONENT(CanvasHudTournament);

}  // namespace vorn
