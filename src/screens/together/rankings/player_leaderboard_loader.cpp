/*
 * Adds a filter by faction and the user's own row to the shared loading of leaderboards. A click
 * on a filter button changes the selected faction, marks the buttons anew and populates the list
 * again, where ShowItem decides which rows stay. Boards come in through ContinueBoard, with rows
 * that the caller has, or as answers to SendNextRequest; both ways also hand the board to
 * ShowOwnRow.
 */
#include "screens/together/rankings/player_leaderboard_loader.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

void FactionFilter::SetChosen(bool chosen) {
  SceneObjectUtils::SetActiveIfExists(whenChosen_, chosen);
}

void FactionFilter::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("factionId", factionId_);
  settings.Add("whenChosen", whenChosen_);
}

REGISTER_COMPONENT(FactionFilter);

void PlayerLeaderboardLoader::Declare(Settings& settings) {
  LeaderboardLoader::Declare(settings);
  settings.Add("factionFilters", factionFilters_);
}

void PlayerLeaderboardLoader::OnCreated() {
  for (const auto& filter : factionFilters_) {
    // Each handler holds its own copy of the faction id, so it doesn't depend on the loop
    // variable.
    filter->Object().Get<ButtonSymbol>()->AddOnClick(
        *this, [this, id = filter->FactionId()] { SetSelectedFaction(id); });
  }
  MarkFilters();
}

void PlayerLeaderboardLoader::SetSelectedFaction(const std::string& factionId) {
  // A click on the filter that is already chosen ends here and doesn't populate the list again.
  if (selectedFactionId_ == factionId) return;
  selectedFactionId_ = factionId;
  MarkFilters();
  Populate();
}

void PlayerLeaderboardLoader::MarkFilters() {
  for (const auto& filter : factionFilters_) {
    // While nothing is selected, a filter with an empty id is the one that is marked.
    filter->SetChosen(filter->FactionId() == selectedFactionId_);
  }
}

void PlayerLeaderboardLoader::ContinueBoard(const model::LeaderboardDataTO& top) {
  LeaderboardLoader::ShowBoard(top.type, top.items);
  ShowOwnRow(top);
}

void PlayerLeaderboardLoader::SendNextRequest(LeaderboardPage page) {
  RequestBoard(page, [this](const model::LeaderboardDataTO& board) {
    ShowOwnRow(board);
    ReceivePage(board.items);
  });
}

void PlayerLeaderboardLoader::ShowOwnRow(const model::LeaderboardDataTO& board) {
  // A board without an own row changes nothing here. Otherwise a copy is altered, since the board
  // itself is const.
  if (!board.myItem) return;
  model::PlayerLeaderBoardItemTO mine = *board.myItem;
  mine.player = User().PopulateToTO();  // the server's may be older
  ShowMyItem(std::move(mine), 0);
}

// One of whom nothing more is known stays.
bool PlayerLeaderboardLoader::ShowItem(const model::PlayerLeaderBoardItemTO& item) const {
  return selectedFactionId_.empty() || !item.player || !item.player->profile ||
         item.player->profile->faction == selectedFactionId_;
}

void PlayerLeaderboardLoader::Fill(LeaderboardItem& cell,
                                   const model::PlayerLeaderBoardItemTO& item,
                                   int32_t positionIndex) {
  cell.Populate(item, positionIndex);
}

std::string PlayerLeaderboardLoader::TrackingTag() const {
  using enum config::LeaderboardType;
  const bool isOfOneDay = Type() == DailyPlatinum || Type() == DailyPlatinumYesterday;
  return isOfOneDay ? "leaderboard_daily_tab" : "leaderboard_player_tab";
}

REGISTER_COMPONENT(PlayerLeaderboardLoader);

}  // namespace vorn
