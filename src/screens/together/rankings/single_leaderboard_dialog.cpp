/*
 * Opens a dialog of leaderboard tabs and keeps its title in step with the board on view. Both Show
 * overloads load the dialog and hand the boards to the tabs, whose boardShown signal then has the
 * title looked up in the config. A derived dialog for the daily boards fills its tabs itself when
 * it is created.
 */
#include "screens/together/rankings/single_leaderboard_dialog.h"

#include <utility>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "records/config/ui.h"
#include "records/net/contest.h"
#include "screens/together/rankings/leaderboard_tabs.h"
#include "session/session.h"
#include "ui/dialogs/dialog_symbol.h"

namespace vorn {
namespace {

SingleLeaderboardDialog* Load() {
  return RootUI::LoadShowDialog<SingleLeaderboardDialog>(
      &config::UIConfig::singleLeaderboardDialog);
}

}  // namespace

SingleLeaderboardDialog* SingleLeaderboardDialog::Show(
    std::vector<config::LeaderboardType> boards) {
  SingleLeaderboardDialog* dialog = Load();
  // The dialog may fail to load; the caller then gets null.
  if (dialog) dialog->rankings_->Show(std::move(boards));
  return dialog;
}

SingleLeaderboardDialog* SingleLeaderboardDialog::Show(const model::LeaderboardDataTO& top) {
  SingleLeaderboardDialog* dialog = Load();
  if (dialog) dialog->rankings_->Show({top.type}, &top);
  return dialog;
}

void SingleLeaderboardDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("rankings", rankings_);
}

void SingleLeaderboardDialog::OnCreated() {
  BaseDialog::OnCreated();
  Listen(rankings_->boardShown, [this](config::LeaderboardType board) { SetTitle(board); });
}

void SingleLeaderboardDialog::SetTitle(config::LeaderboardType board) {
  // Without the config, or without an entry for this board in it, the title stays as it was.
  if (!Data().leaderboardConfig) return;
  const auto* named = Find(Data().leaderboardConfig->leaderboards,
                           [board](const auto& each) { return each.type == board; });
  if (named) Frame()->SetTitle(Lang::Tran(named->title));
}

REGISTER_COMPONENT(SingleLeaderboardDialog);

// Who has earned the most platinum today, and who did yesterday. Scripts open it.
namespace {

class DailyLeaderboardResultDialog : public SingleLeaderboardDialog {
  void OnCreated() override {
    // The base comes first because it subscribes to boardShown; if the tabs were filled before
    // that, the title could miss the first board.
    SingleLeaderboardDialog::OnCreated();
    using enum config::LeaderboardType;
    rankings_->Show({DailyPlatinum, DailyPlatinumYesterday});
  }
};

}  // namespace

REGISTER_COMPONENT(DailyLeaderboardResultDialog);

}  // namespace vorn
