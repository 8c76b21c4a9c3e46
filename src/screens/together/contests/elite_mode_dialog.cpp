/*
 * Draws the elite contest's dialog: the stage's panel, cards for the present and the next day, the
 * button that leads on, and the rankings. The parts share no state of their own but read the
 * user's one EliteModeStage. The status tab rebuilds its panel and cards when it is enabled and
 * when the contest's stage changes, while what depends on the clock is asked for again on every
 * frame. The honour panels read the stage once, as they are created, so they show a later state
 * only when they are built anew.
 */
#include "screens/together/contests/elite_mode_dialog.h"

#include <algorithm>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/contests/elite_mode_stages.h"
#include "model/contests/user_contests.h"
#include "model/profile/user_profile.h"
#include "records/record.h"
#include "screens/battle/selection/battle_select_dialog.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/rankings/leaderboard_tabs.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/counters/countdown.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

using config::ContestStageType;

EliteModeStage& EliteMode() {
  return User().Contests().EliteMode();
}

// The one under way or, for who isn't in, the first.
const config::ContestStage* GetToday(const EliteModeStage& current) {
  if (current.IsInProgress()) return &current.StageTemplate();
  const config::ContestTemplate* contest = current.FindAvailableContest();
  // Null when there is no contest to enter, which EliteDayCard::Show accepts.
  return contest ? FindStageOfType(*contest, ContestStageType::ContestStageInProgress) : nullptr;
}

// The last one comes again and again.
const config::ContestStage* GetTomorrow(const EliteModeStage& current) {
  const config::ContestTemplate* contest = current.FindAvailableContest();
  // Who isn't in counts as on day 1, so his tomorrow is day 2. In round 3 it is day 4.
  const int32_t today = current.IsInProgress() ? current.CurrentRound() : 1;
  return contest ? FindEliteDay(*contest, today + 1) : nullptr;
}

}  // namespace

// The first platinum reward decides and later ones aren't added to it. With 40 platinum and a
// share of 0.5 the text says 20.
std::string GetPayText(const config::ContestStage* day, float share) {
  if (!day) return {};
  for (const auto& reward : day->stageSuccessfulRewards) {
    const auto* currency = veskel::As<config::CurrencyReward>(reward.get());
    // A currency reward may come without a resource, and the next line reads its type, so this
    // test has to stand first.
    if (!currency || !currency->resource) continue;
    if (currency->resource->type != config::ResourceType::Platinum) continue;
    const int32_t amount = RoundToEvenInt(static_cast<float>(currency->resource->amount) * share);
    return Lang::Tran(reward->message, {{"Amount", std::to_string(amount)}}, "[Amount]x rings");
  }
  return {};
}

// ---- EliteModeDialog ----

void EliteModeDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("rankings", rankings_);
  settings.Action("ShowTab", this, &EliteModeDialog::ShowTab);
}

// The rankings are asked for when he first looks at them.
void EliteModeDialog::ShowTab(int32_t index) {
  using enum config::LeaderboardType;
  // Tab 1 holds the rankings. HasBoards keeps a return to the tab from asking for them again.
  if (index != 1 || rankings_->HasBoards()) return;
  rankings_->Show({EliteLeaderboard, EliteLeaderboardByStreak, EliteLeaderboardAllTime,
                   EliteLeaderboardByStreakAllTime});
}

REGISTER_COMPONENT(EliteModeDialog);

// ---- EliteDayCard ----

void EliteDayCard::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("honor", honor_);
  settings.Require("resourceWin", resourceWin_);
}

// Without a day both labels are still written, with 0 and an empty text, so that the card doesn't
// keep the numbers of an earlier day.
void EliteDayCard::Show(const config::ContestStage* day) {
  PopulateUtil::Populate(honor_, day ? day->postHonourAdjust : 0);
  PopulateUtil::Activate(resourceWin_, GetPayText(day));
}

REGISTER_COMPONENT(EliteDayCard);

// ---- EliteModeStatusTab ----

void EliteModeStatusTab::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("stageContainer", stageContainer_);
  settings.Require("declarePrefab", declarePrefab_);
  settings.Require("bestStreak", bestStreak_);
  settings.Require("today", today_);
  settings.Require("tomorrow", tomorrow_);
  settings.Require("ctaButton", ctaButton_);
  settings.Require("closed", closed_);
  settings.Require("closedFor", closedFor_);
  settings.Action("CtaButtonClicked", this, &EliteModeStatusTab::CtaButtonClicked);
}

void EliteModeStatusTab::OnCreated() {
  Listen(User().Contests().stageChanged, [this](config::ContestType type) {
    // The signal tells of other contests too, and those needn't rebuild this tab.
    if (type == config::ContestType::EliteMode) Populate();
  });
}

void EliteModeStatusTab::Populate() {
  const EliteModeStage& stage = EliteMode();
  // Populate runs whenever the tab is enabled, so without this the panels would pile up in the
  // container.
  SceneObjectUtils::DestroyChildren(stageContainer_, /*removeFromParent=*/true);
  // The panel for who isn't in is the default, and a stage that waits, runs or has ended brings
  // its own. If nothing could be loaded for it, the container stays empty.
  const ObjectTemplate* panel = declarePrefab_;
  if (stage.IsWaitingActiveOrPost()) {
    panel = Service<ResourceLoader>().Load<ObjectTemplate>(stage.GetUiPanelAsset());
  }
  if (panel) UIUtils::AddChild(*stageContainer_, *panel);

  PopulateUtil::Populate(bestStreak_, stage.BestStreak());
  today_->Show(GetToday(stage));
  tomorrow_->Show(GetTomorrow(stage));
}

// The cool-down's text counts down.
void EliteModeStatusTab::OnFrame() {
  // EliteMode() goes through the user's profile, so nothing may be read while there is none.
  if (!Session::HasProfile()) return;
  const EliteModeStage& stage = EliteMode();
  // Who isn't in is never shown as closed: if the button is disabled for him, he still sees it but
  // can't click it.
  const bool isClosed = stage.IsWaitingActiveOrPost() && !stage.ContextualButtonEnabled();
  ctaButton_->Object().SetActive(!isClosed);
  closed_->SetActive(isClosed);
  // The button and the closed label get the same text, since just one of them is visible at a
  // time.
  const std::string text = stage.GetContextualButtonText();
  closedFor_->SetText(text);
  ctaButton_->SetText(text);
  // While the contest can be started, its conditions decide how the button looks. Otherwise the
  // stage alone says whether it can be clicked.
  stage.CanStartContest() ? ShowWhetherMayEnter(stage, *ctaButton_)
                          : ctaButton_->SetClickable(stage.ContextualButtonEnabled());
}

void EliteModeStatusTab::CtaButtonClicked() {
  EliteModeStage& stage = EliteMode();
  if (stage.IsInProgress()) {
    // The open dialogs are closed first, because afterwards the battle selection would be closed
    // with them.
    RootUI::Instance().CloseAllDialogs();
    BattleSelectDialog::Show();
    return;
  }
  // The test below reads the stage after this call, so the dialogs stay open as long as the
  // contest could still be started.
  EnterContest(stage);
  // Unless he has yet to meet its conditions, he is in as soon as the server says so.
  if (!stage.CanStartContest()) RootUI::Instance().CloseAllDialogs();
}

REGISTER_COMPONENT(EliteModeStatusTab);

// ---- EliteHonourPanel ----

void EliteHonourPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("honorNow", honorNow_);
  settings.Require("honorNeeded", honorNeeded_);
  settings.Require("progressBar", progressBar_);
}

// A day's bar begins at the honour that let him in. Without more to win it is full, or empty.
void EliteHonourPanel::OnCreated() {
  const EliteModeStage& stage = EliteMode();
  const int64_t honour = User().resources.Get(config::ResourceType::Honour);
  const int64_t least = stage.IsInProgress() ? Data().Globals().eliteModeHonourThreshold : 0;
  const int64_t needed = stage.GetRequiredHonor();
  PopulateUtil::Populate(honorNow_, honour);
  honorNeeded_->SetText("/" + AddCommasToNumber(needed));
  // With a threshold of 1000, 1500 needed and 1200 in hand, the share is 200 / 500 = 0.4. The test
  // for needed > least also keeps the division from having zero below the line.
  const float share = honour >= needed ? 1
                      : needed > least
                          ? static_cast<float>(honour - least) / static_cast<float>(needed - least)
                          : 0;
  // Honour can drop below the threshold during the day: 900 in the same example gives -0.2, which
  // is drawn as an empty bar.
  progressBar_->SetValue(std::clamp(share, 0.0f, 1.0f));
}

REGISTER_COMPONENT(EliteHonourPanel);

// ---- EliteModeInProgressPanel ----

void EliteModeInProgressPanel::Declare(Settings& settings) {
  // The base binds the labels and the bar that its OnCreated fills, so this call has to stay.
  EliteHonourPanel::Declare(settings);
  settings.Require("timeLeft", timeLeft_);
}

void EliteModeInProgressPanel::OnCreated() {
  // The override replaces the base's method, so without this call the honour and its bar would
  // stay unfilled.
  EliteHonourPanel::OnCreated();
  const EliteModeStage& stage = EliteMode();
  timeLeft_->AddReplacement("day", AddCommasToNumber(stage.CurrentRound()));
  timeLeft_->SetTargetTime(stage.ExpireTime());
}

REGISTER_COMPONENT(EliteModeInProgressPanel);

}  // namespace vorn
