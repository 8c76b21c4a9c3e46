/*
 * Picks and opens the dialog that suits a contest stage, and sends the user's entry into a
 * contest. ShowMainDialog is the hub: a league branches off to ShowLeagueDialog, which may come
 * back to it with the war, while other stages try a forfeit or missing enrolment, then their own
 * panel, then a contest that could be entered. The stage dialogs open through ShowContestDialog,
 * and its null is what lets the next choice have its turn.
 */
#include "screens/together/contests/contest_dialogs.h"

#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/templates/object_template.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/requirements/requirements.h"
#include "net/commands/contests/contest_commands.h"
#include "records/config/ui.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/offline_utils.h"

namespace vorn {
namespace {

QVBaseDialog* ExplainRefusal(std::string reason) {
  return BasicDialog::Explain(Lang::Tran("start-contest-fail-title", "Tournament"),
                              Lang::Tran("start-contest-fail-headline", "Sorry!"),
                              std::move(reason));
}

QVBaseDialog* ShowNotEnrolledDialog(ContestStageBase& stage) {
  // Who is barred from war gets the reason in words instead of the template's dialog.
  if (!CanParticipateInWar(Online().Context())) {
    return ExplainRefusal(Lang::Tran(
        "not-allowed-in-alliance-war",
        "You cannot join the current war because you left a war in progress in a previous "
        "alliance. You can only join a new war in a new alliance after 16 hours have elapsed since "
        "the beginning of a previous war."));
  }
  return ShowContestDialog(stage.ContestTemplate()->unavailableNotEnrolledDialog(), stage);
}

// Where the user's part in it, or his having none, is what there is to tell.
QVBaseDialog* ShowInsteadOfStage(ContestStageBase& stage) {
  // Null means that nothing special is to be told, or that the dialog for it didn't open;
  // ShowMainDialog then goes on to the stage's panel. A forfeit goes before missing enrolment.
  if (!stage.ContestTemplate()) return nullptr;
  if (stage.Forfeit()) return ShowContestDialog(stage.ContestTemplate()->forfeitDialog(), stage);
  return stage.ShowNotEnrolledDialog() ? ShowNotEnrolledDialog(stage) : nullptr;
}

// For every league the same; its rounds are wars. Until the first begins, it is awaited.
const config::MavelAsset* GetLeagueDialog(const KingdomLeagueStage& league) {
  const config::UIConfig& dialogs = Data().UIConfig();
  // A league in progress gets the waiting dialog too: ShowLeagueDialog asks for it then only when
  // the war's dialog didn't open.
  switch (league.StageTemplate().type) {
    case config::ContestStageType::ContestStageWaiting:
    case config::ContestStageType::ContestStageInProgress:
      return dialogs.kingdomLeagueWaitingDialog();
    case config::ContestStageType::ContestStagePost:
      return dialogs.kingdomLeaguePostDialog();
    default:
      return league.FindAvailableContest() ? dialogs.kingdomLeagueInactiveDialog() : nullptr;
  }
}

// Where none opens, or no war is on, the server is asked how the league stands.
QVBaseDialog* ShowLeagueDialog(KingdomLeagueStage& league) {
  // The switch closes the way to a new league only; one that is waiting, active or just over can
  // still be looked at.
  if (!league.IsWaitingActiveOrPost() &&
      Online().Context().IsFeatureEnabled(ClientFeatureType::DisableWar)) {
    return BasicDialog::Show(
        Lang::Tran("alliance-war-disabled", "Alliance wars are not currently available"));
  }
  // While the league runs, its current war is what to show; the league's own dialog is the
  // fallback.
  QVBaseDialog* dialog = league.IsInProgress() ? ShowMainDialog(User().Contests().War()) : nullptr;
  if (dialog) return dialog;
  dialog = ShowContestDialog(GetLeagueDialog(league), league);
  if (!dialog || league.IsInProgress()) league.Nudge();
  return dialog;
}

// The routine outlives the call that starts it, so it owns `onFailed`, which it needs after the
// wait. The contest is a mere reference and is used before the wait only.
FrameRoutine SendStart(const config::ContestTemplate& contest, std::function<void()> onFailed) {
  const VornServiceResult result = StartContestCommand::Request(Online(), contest);
  co_await result.Wait();
  const std::optional<std::string> refusal = StartContestCommand::GetFailureText(result);
  // Success takes both an answer and no failure text. Otherwise `onFailed` runs first, and then
  // the user sees the server's reason or, without one, the offline dialog.
  if (result.Response() && !refusal) co_return;
  onFailed();
  refusal ? ExplainRefusal(*refusal) : OfflineUtils::ShowOfflineDialog();
}

}  // namespace

QVBaseDialog* ShowContestDialog(const config::MavelAsset* dialog, ContestStageBase& stage) {
  const auto* look = Service<ResourceLoader>().Load<ObjectTemplate>(dialog);
  // Looked up on the template, before anything is added to the screen, so a wrong asset leaves
  // nothing behind.
  if (!look || !look->Root().Get<QVBaseDialog>()) return nullptr;  // it may be a panel
  SceneObject& opened = RootUI::Instance().AddDialog(*look);
  // A dialog that needs no stage opens as it is, without Setup.
  if (auto* ofStage = opened.Get<ContestStageDialog>()) ofStage->Setup(stage);
  return opened.Get<QVBaseDialog>();
}

QVBaseDialog* ShowMainDialog(ContestStageBase& stage) {
  if (auto* league = dynamic_cast<KingdomLeagueStage*>(&stage)) return ShowLeagueDialog(*league);
  if (stage.Type() == config::ContestType::War) {  // which shows that a league is on
    KingdomLeagueStage& league = User().Contests().KingdomLeague();
    // The mark is only ever added here: opening the war after the league has ended doesn't take it
    // away.
    league.userHaveSeen |= league.IsKingdomLeagueActive();
  }
  if (QVBaseDialog* dialog = ShowInsteadOfStage(stage)) return dialog;
  if (QVBaseDialog* dialog = ShowContestDialog(stage.GetUiPanelAsset(), stage)) return dialog;
  const config::ContestTemplate* contest = stage.FindAvailableContest();
  return contest ? ShowContestDialog(contest->mainDialogPrefab(), stage) : nullptr;
}

void ShowStandings(ContestStageBase& stage) {
  const auto* tournament = dynamic_cast<const PersonalTournamentStage*>(&stage);
  // A personal tournament with a config has a leaderboard of its own; for any other stage the main
  // dialog serves.
  const auto* config = tournament ? tournament->TournamentConfig() : nullptr;
  config ? ShowContestDialog(config->leaderboardDialog(), stage) : ShowMainDialog(stage);
}

bool IsContestOffered(const ContestStageBase& stage) {
  return stage.IsWaitingActiveOrPost() || stage.FindAvailableContest();
}

void ShowWhetherMayEnter(const ContestStageBase& stage, ButtonSymbol& button) {
  // Has to come first, as the lines below take it that there is a contest to enter. So the button
  // has three states: disabled, looking disabled but clickable, and enabled.
  if (!stage.CanStartContest()) return button.Disable();
  const bool mayEnter =
      Requirements::Eval(stage.FindAvailableContest()->enrollRequirements(), {User()});
  mayEnter ? button.Enable() : button.EnableUsingDisabledState();
}

void EnterContest(ContestStageBase& stage) {
  stage.StartContest([](const config::ContestTemplate& contest, std::function<void()> onFailed) {
    // Runs among the session's routines and not in a dialog, so closing the dialog doesn't cut off
    // the answer.
    Online().routines.Start(SendStart(contest, std::move(onFailed)));
  });
}

void ShowAnnouncement(const ContestAnnouncement& news) {
  using enum ContestAnnouncement::Kind;
  // If the named dialog doesn't open, only an entered stage or a begun war falls back to the main
  // dialog; other news is dropped. The fallback looks the stage up by type, because the one in the
  // news may be outdated.
  if (ShowContestDialog(news.dialog, news.stage)) return;
  if (news.kind == StageEntered || news.kind == WarStarted) {
    ShowMainDialog(User().Contests().Get(news.stage.Type()));
  }
}

}  // namespace vorn
