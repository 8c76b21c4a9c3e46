// The elite mode's news: the invitation, and what a day has brought. Its config names their
// templates.
#include <algorithm>
#include <string>

#include "config/game_data.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/contests/elite_mode_stages.h"
#include "model/contests/user_contests.h"
#include "model/profile/user_profile.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/contests/elite_mode_dialog.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "ui/labels/date_text.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

// Not a ContestStageDialog, so ShowContestDialog opens it without handing it a stage; the click
// takes the elite mode's from the user's contests.
class EliteModeInviteDialog : public BaseDialog {
 public:
  void Declare(Settings& settings) override {
    BaseDialog::Declare(settings);
    settings.Action("JoinClicked", this, &EliteModeInviteDialog::JoinClicked);
  }

 private:
  void JoinClicked() {
    // Closed first, so that the main dialog takes its place instead of lying over it.
    Close();
    ShowMainDialog(User().Contests().EliteMode());
  }
};

// Each fills the widgets that its template has.
class EliteDayDialog : public ContestStageDialog {
 public:
  // The kinds of day differ in Show, which gets the stage under its own type. A stage of another
  // contest makes the cast throw std::bad_cast.
  void Setup(ContestStageBase& stage) override { Show(dynamic_cast<EliteModeStage&>(stage)); }

  void Declare(Settings& settings) override {
    ContestStageDialog::Declare(settings);
    // The day is the one widget that a template must have. The handles added below may be empty,
    // so code that uses them directly has to check, as EliteModeBegunDialog does for the
    // countdown.
    settings.Require("dayLabel", dayLabel_);
    settings.Add("dateLabel", dateLabel_);
    settings.Add("timeLeft", timeLeft_);
    settings.Add("honorNeededLabel", honorNeededLabel_);
    settings.Add("honorNowLabel", honorNowLabel_);
    settings.Add("honorMissingLabel", honorMissingLabel_);
    settings.Add("honorDiffLabel", honorDiffLabel_);
    settings.Add("resourceWin", resourceWin_);
    settings.Add("shortDaysLabel", shortDaysLabel_);
  }

 protected:
  virtual void Show(const EliteModeStage& stage) = 0;

  void ShowDay(const char* key, int32_t day, const char* fallback) {
    dayLabel_->SetText(Lang::Tran(key, {{"day", std::to_string(day)}}, fallback));
  }
  void ShowPay(const config::ContestStage* day) {
    // No stage may be found for a day; the honour then shows as 0, and GetPayText gets the null as
    // well.
    PopulateUtil::Populate(honorDiffLabel_, day ? day->postHonourAdjust : 0);
    PopulateUtil::Populate(resourceWin_, GetPayText(day));
  }

  Handle<Label> dayLabel_, dateLabel_, shortDaysLabel_;
  Handle<Label> honorNeededLabel_, honorNowLabel_, honorMissingLabel_, honorDiffLabel_;
  Handle<Label> resourceWin_;
  Handle<Countdown> timeLeft_;
};

// Tells of the round that runs now, so it reads the current round and stage, whereas the won and
// lost dialogs go by ToldDay, the day that the news is about.
class EliteModeBegunDialog : public EliteDayDialog {
  void Show(const EliteModeStage& stage) override {
    ShowDay("elite-day-begun", stage.CurrentRound(), "Day [day] Begins");
    ShowPay(&stage.StageTemplate());
    PopulateUtil::Populate(honorNeededLabel_, stage.GetRequiredHonor());
    PopulateUtil::Populate(honorNowLabel_, User().resources.Get(config::ResourceType::Honour));
    if (timeLeft_) timeLeft_->SetTargetTime(stage.ExpireTime());
  }
};

// Shows the day's pay growing from nothing to the whole: Show sets it to the start, and the tween
// moves `counted_` from 0 to 1 once the dialog has opened.
class EliteModeWonStageDialog : public EliteDayDialog {
  void Show(const EliteModeStage& stage) override {
    // A told round of 0 is shown as day 1, and the pay is looked up for day 1 too, so the two
    // match.
    const int32_t day = std::max(1, stage.ToldDay().round);
    ShowDay("elite-day-complete", day, "Day [day] Complete");
    // Kept in a member because the tween asks for the pay long after Show has returned.
    day_ = stage.GetContestStageFromRound(day);
    ShowPay(day_);
    // ShowPay has just written the whole pay. This must follow it, to put the label back to a
    // share of 0 before the count.
    CountPay();
    PopulateUtil::Populate(dateLabel_, LongDateText(stage.ToldDay().end));
  }

  // While it opens there is nothing yet.
  void OnTransitionedIn() override {
    constexpr float kCountSeconds = 1;
    TweenTo(*this, &EliteModeWonStageDialog::counted_, 1, kCountSeconds).OnUpdate([this] {
      // Each step writes the label again: at a share of 0.5, GetPayText is asked for half the pay.
      CountPay();
    });
  }
  void CountPay() { PopulateUtil::Populate(resourceWin_, GetPayText(day_, counted_)); }

  const config::ContestStage* day_ = nullptr;
  float counted_ = 0;  // the share of its pay
};

// Tells what the failed day changed, how much honour is still lacking and how many days were
// served. What is lacking comes from the user's present honour and not from the stage.
class EliteModeLostStageDialog : public EliteDayDialog {
  // What the day costs has been taken off by now. Later battles may have brought what he lacked.
  void ShowMissing() {
    const auto threshold = static_cast<int32_t>(Data().Globals().eliteModeHonourThreshold);
    // May be negative: with a threshold of 100, an honour of 70 leaves 30 missing, while 120 gives
    // -20 and no shortage is told.
    const int32_t missing = threshold - User().resources.Get(config::ResourceType::Honour);
    const std::string amount = AddCommasToNumber(missing);
    PopulateUtil::Activate(honorMissingLabel_,
                           missing > 0 ? Lang::Tran("elite-day-short", {{"amount", amount}}) : "");
  }

  void Show(const EliteModeStage& stage) override {
    const int32_t day = stage.ToldDay().round;
    ShowDay("elite-day-failed", day, "Day [day] Failed");
    // The same ShowPay as for the other days; the sign of the honour comes from the config's
    // value.
    ShowPay(stage.GetContestStageFromRound(day));
    ShowMissing();
    PopulateUtil::Populate(dateLabel_, LongDateText(stage.ToldDay().end));
    // The number of the failed day doubles as the count of days served.
    PopulateUtil::Populate(
        shortDaysLabel_,
        Lang::Tran("elite-days-service", {{"day", std::to_string(day)}}, "[day] Days Service"));
  }
};

// These classes are local to this namespace block, so no other code can name them; being
// registered is what lets templates use them.
REGISTER_COMPONENT(EliteModeInviteDialog);
REGISTER_COMPONENT(EliteModeBegunDialog);
REGISTER_COMPONENT(EliteModeWonStageDialog);
REGISTER_COMPONENT(EliteModeLostStageDialog);

}  // namespace
}  // namespace vorn
