/*
 * Shares two loaders, one under each holder, among the boards of a row of tabs. Show gives the
 * boards to the tabs by index and opens the first; ShowTab picks the loader by the kind of board,
 * starts it if it is on another one, and shows its holder alone.
 */
#include "screens/together/rankings/leaderboard_tabs.h"

#include <utility>

#include "engine/templates/settings.h"
#include "records/net/contest.h"
#include "screens/together/alliance/find_alliance_dialog.h"
#include "ui/buttons/button_symbol.h"
#include "ui/tabs/qv_tabbed_ui.h"

namespace vorn {

void LeaderboardTabs::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("tabs", tabs_);
  settings.Require("players", players_);
  settings.Require("alliances", alliances_);
  settings.Action("ShowTab", this, &LeaderboardTabs::ShowTab);
  settings.Action("SearchClicked", this, &LeaderboardTabs::SearchClicked);
}

void LeaderboardTabs::Show(std::vector<config::LeaderboardType> boards,
                           const model::LeaderboardDataTO* top) {
  boards_ = std::move(boards);
  for (int32_t i = 0; i < tabs_->TabCount(); ++i) {
    const bool isUsed = i < std::ssize(boards_);
    tabs_->GetTab(i)->Object().SetActive(isUsed);
    if (isUsed) tabs_->GetTab(i)->SetKey(LeaderboardUtil::GetTabLang(boards_[i]));
  }
  // Before SetActiveTab, so that ShowTab finds the loader on this board already and doesn't start
  // it afresh.
  if (top) LoaderFor(top->type).ContinueBoard(*top);
  tabs_->SetActiveTab(0);
}

BaseLeaderboardLoader& LeaderboardTabs::LoaderFor(config::LeaderboardType board) const {
  const auto& holder = LeaderboardUtil::IsOfAlliances(board) ? alliances_ : players_;
  // The holder that isn't shown is inactive, so the search has to include inactive objects.
  return *holder->GetInChildren<BaseLeaderboardLoader>(Inactive::kInclude);
}

// A board that is there already stays as the player has left it.
void LeaderboardTabs::ShowTab(int32_t index) {
  const config::LeaderboardType board = boards_[index];
  BaseLeaderboardLoader& loader = LoaderFor(board);
  // Two boards of players share a loader, so changing between them loads anew; going to a board of
  // alliances and back keeps the rows.
  if (loader.Type() != board) loader.ShowBoard(board);
  players_->SetActive(!LeaderboardUtil::IsOfAlliances(board));
  alliances_->SetActive(LeaderboardUtil::IsOfAlliances(board));
  boardShown.Raise(board);
}

// For an alliance, in the place of the rankings.
void LeaderboardTabs::SearchClicked() {
  RootUI::Instance().CloseCurrentDialog();
  FindAllianceDialog::ShowSearch();
}

REGISTER_COMPONENT(LeaderboardTabs);

}  // namespace vorn
