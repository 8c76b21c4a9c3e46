/*
 * Decides after a battle whether to ask for a rating, and asks with a dialog from the config's
 * template or, failing that, with a plain message of two buttons. The check only queues a
 * callback, so the template is looked up when the queue runs it. Both forms end in the same calls
 * on the profile: a confirmation, which goes with opening the link, or a dismissal.
 */
#include "screens/player/support/rate_game_dialog.h"

#include <fmt/format.h>

#include "config/environment/rate_game_link.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "model/rewards/user_records.h"
#include "records/config/game.h"
#include "records/config/ui.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

void RateTheGame() {
  User().ConfirmRateGame();
  GoToRateGameURL(Client::Instance().urlOpener);
}

void ShowRatingAsMessage() {
  // A headline for this environment wins if the texts have one; otherwise the shared key is used.
  const std::string ownHeadline = "rate-game-headline-" + Client::Instance().app.Environment();
  BasicDialog::Show(
      {.body = Lang::Tran("rate-game-desc"),
       .title = Lang::Tran("rate-game-title", "Rate Us!"),
       .headline = Lang::Tran(Lang::HasTran(ownHeadline) ? ownHeadline : "rate-game-headline",
                              "Love Zarnites?"),
       .type = BasicDialog::DialogType::TwoButtons,
       .buttons = {
           {Lang::Tran("rate-game-cancel", "No, thanks!"), [] { User().DismissRateGame(); }},
           {Lang::Tran("rate-game-confirm", "Sure!"), RateTheGame}}});
}

}  // namespace

void RateGameDialog::ConsiderShowing(bool userWon) {
  const UserProfile& user = User();
  const config::Globals& globals = Data().Globals();
  const bool hasLink = HasRateGameURL(), unrated = !user.HasAlreadyRatedGame();
  // Only attacks since the dismissal time count: with rateGameBattleCount at 5, four attacks since
  // then are too few and the fifth is enough.
  const int32_t attacks =
      user.Records().GetAttackCountSinceTime(user.profileExtra.rateGameDismissedTime);
  Logger::LogCh(
      LogChannels::Prompts,
      fmt::format("Rate game prompt: Did user win? {}, Is there a rate game URL? {}, Has the user "
                  "not already rated the game? {}, Castle level is {} and required is {}, Attack "
                  "count is {} and expected is {}",
                  AnalyticsFlag(userWon), AnalyticsFlag(hasLink), AnalyticsFlag(unrated),
                  user.CastleLevel(), globals.rateGameCastleLevel, attacks,
                  globals.rateGameBattleCount));

  const bool due = userWon && hasLink && unrated &&
                   user.CastleLevel() >= globals.rateGameCastleLevel &&
                   attacks >= globals.rateGameBattleCount;
  Logger::LogCh(
      LogChannels::Prompts,
      due ? "Criteria are met to show rate game prompt - queuein dialog for return to canvas"
          : "Criteria are not met to show rate game prompt");
  if (due) QueuePrompt();
}

void RateGameDialog::QueuePrompt() {
  Session::Instance().Queues().QueueCanvas(DoShowRateGamePrompt, "RateGameDialog");
}

void RateGameDialog::DoShowRateGamePrompt() {
  const config::MavelAsset* asset = Data().UIConfig().rateGameDialog();
  const auto* own = asset ? Service<ResourceLoader>().Load<ObjectTemplate>(asset) : nullptr;
  // Without an asset the template is null. Whenever no dialog comes of it, the message takes its
  // place, so a queued prompt is not lost.
  if (!RootUI::AddDialogPrefab<RateGameDialog>(own)) ShowRatingAsMessage();
}

void RateGameDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Action("RateClicked", this, &RateGameDialog::RateClicked);
}

void RateGameDialog::RateClicked() {
  // Set before Close, which would otherwise record a dismissal on top of the confirmation.
  rated_ = true;
  RateTheGame();
  Close();
}

void RateGameDialog::Close() {
  // Closing in any way but through RateClicked counts as a dismissal. A second call finds the
  // dialog closed and records nothing more.
  if (!IsClosed() && !rated_ && Session::HasProfile()) User().DismissRateGame();
  BaseDialog::Close();
}

REGISTER_COMPONENT(RateGameDialog);

}  // namespace vorn
