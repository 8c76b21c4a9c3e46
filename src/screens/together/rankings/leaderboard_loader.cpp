/*
 * Pages through one ranking: RequestNext lets out one request at a time, an heir's SendNextRequest
 * fetches the rows, and FinishPage or Fail frees the loader for the next. Begin has to come first,
 * as it sets the board and clears the flags of the last one.
 */
#include "screens/together/rankings/leaderboard_loader.h"

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/context/analytics.h"
#include "net/client/refusal.h"
#include "records/net/contest.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void BaseLeaderboardLoader::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("requestCount", requestCount_);
  settings.Add("nextRequestOffset", nextRequestOffset_);
  settings.Add("status", status_);
}

// The first showing is that of the dialog.
void BaseLeaderboardLoader::OnEnabled() {
  if (!hasBegun_ || !Session::HasProfile()) return;
  TrackEvent(Online().Context(), "app.view", {{"app_funnel_page", TrackingTag()}});
  // Coming back to a tab whose first page failed asks again; while a request is still on its way
  // RequestNext does nothing.
  if (RowCount() == 0) RequestNext();
}

void BaseLeaderboardLoader::Begin(config::LeaderboardType type) {
  reply_.Reset();
  type_ = type;
  hasBegun_ = true;
  isRequesting_ = reachedEnd_ = hasLoaded_ = false;
}

void BaseLeaderboardLoader::Say(std::string_view key) {
  PopulateUtil::Tran(status_, key);
}

void BaseLeaderboardLoader::RequestNextAt(int32_t index, int32_t shownCount) {
  // With 30 rows shown and an offset of 5, rows 25 to 29 ask for the next page.
  if (index >= shownCount - nextRequestOffset_) RequestNext();
}

void BaseLeaderboardLoader::RequestNext() {
  if (isRequesting_ || reachedEnd_) return;
  // Set before sending, as an heir may call FinishPage within SendNextRequest, and that clears it.
  isRequesting_ = true;
  Say("loading");
  SendNextRequest({.offset = NextOffset(), .count = requestCount_});
}

void BaseLeaderboardLoader::RequestBoard(
    LeaderboardPage page, std::function<void(const model::LeaderboardDataTO&)> receive) {
  const auto read = [this, receive = std::move(receive)](const VornServiceResp& resp) {
    if (WasRefused(resp)) return Fail();
    const bool hasBoard = resp.leaderboard && resp.leaderboard->leaderboard;
    receive(hasBoard ? *resp.leaderboard->leaderboard : model::LeaderboardDataTO());
  };
  Await(GetLeaderboardCommand::Request(Online(), type_, page).Then(read, [this] { Fail(); }));
}

void BaseLeaderboardLoader::FinishPage(bool isLast) {
  isRequesting_ = false;
  reachedEnd_ = isLast;
  hasLoaded_ = true;
  Say("ranking-empty");
  loaded.Raise();
}

void BaseLeaderboardLoader::Fail() {
  // reachedEnd_ stays false and no rows were added, so by default the next request has the same
  // offset.
  isRequesting_ = false;
  Say("offline");
  failed.Raise();
}

}  // namespace vorn
