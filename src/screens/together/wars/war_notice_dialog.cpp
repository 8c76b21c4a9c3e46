// What there is to say of the user's war while he can't fight in it, ui/together/wars/notice: it
// has yet to begin, he has come too late for it, or his side has given it up.

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/wars/alliance_raid_score_summary.h"
#include "session/session.h"
#include "ui/counters/countdown.h"

namespace vorn {

class WarNoticeDialog : public BaseDialog {
 public:
  void Declare(Settings& settings) override {
    BaseDialog::Declare(settings);
    settings.Require("scoreSummary", scoreSummary_);
    settings.Require("timeLeft", timeLeft_);
    settings.Require("countdown", countdown_);
    settings.Require("explanation", explanation_);
    settings.Add("untilNextWar", untilNextWar_);
  }

 private:
  void OnCreated() override {
    BaseDialog::OnCreated();
    WarContestStage& war = User().Contests().War();
    war.userHaveSeen = true;
    scoreSummary_->Setup(war);
    countdown_->SetTargetTime(untilNextWar_ ? war.CalcFinalEndTime() : war.ExpireTime());
    const bool isLast = !User().Contests().KingdomLeague().HasNextRound();
    timeLeft_->SetActive(!untilNextWar_ || !isLast);
    if (untilNextWar_ && isLast) explanation_->SetText(Lang::Tran("war-too-late-last"));
    Listen(countdown_->finished, [this] { timeLeft_->SetActive(false); });
    FollowStages(war);
  }

  // It gives way to what there is to say of the next stage. Who has closed it isn't told again
  // until the war begins.
  void FollowStages(WarContestStage& war) {
    Session::Instance().Listen(war.transitionedOut, [](ContestStageBase& next) {
      if (!next.IsInProgress()) next.userHaveSeen = true;
    });
    Listen(war.transitionedOut, [this](ContestStageBase& next) {
      Close();
      if (next.IsWaitingActiveOrPost()) ShowMainDialog(next);
    });
  }

  Handle<AllianceRaidScoreSummary> scoreSummary_;
  Handle<SceneObject> timeLeft_;
  Handle<Countdown> countdown_;
  Handle<Label> explanation_;
  bool untilNextWar_ = false;  // instead of the stage's end; the league's last war has none
};
REGISTER_COMPONENT(WarNoticeDialog);

}  // namespace vorn
