// What each member of the user's alliance has brought to an event: ui/together/events/members.

#include <optional>
#include <vector>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "records/config/meta.h"
#include "records/net/contest.h"
#include "screens/together/events/points_event_panel.h"
#include "screens/together/rankings/leaderboard_item.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/event_points_symbols.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

// Enabling the panel subscribes to the event's board and asks for it. Both the answer to that
// request and later updates end in Show, which rebuilds all rows, while a board that goes out of
// date leads to a new request.
class PointsEventLeaderboardPanel : public PointsEventPanel {
 public:
  void Declare(Settings& settings) override {
    PointsEventPanel::Declare(settings);
    settings.Require("table", table_);
    settings.Require("maxEntries", maxEntries_);
    settings.Require("status", status_);
    settings.Require("details", details_);
    settings.Require("detailScoreType", detailScoreType_);
  }

 private:
  void OnEnabled() override {
    // The id is empty until an event has been handed over. It has to be set before the panel is
    // enabled, since setting it doesn't start a request by itself.
    if (GetEvent().id.empty()) return;
    UserEventContributions& board = User().EventPoints().GetContributions(GetEvent().id);
    // Subscribed before the first request, so that no change after it goes unheard. An update
    // brings the whole board and is shown directly; being out of date brings nothing, so the board
    // is asked for again.
    onUpdated_ = board.leaderboardUpdated.Subscribe([this](const auto& all) { Show(&all); });
    onOutOfDate_ = board.leaderboardOutOfDate.Subscribe([this] { Request(); });
    Request();
  }

  void Request() {
    const bool isCurrent =
        GetEvent().id == Online().Context().PointsEvents().GetCurrentPointsEventId();
    details_->SetActive(isCurrent && !PointsEventConfig::IsRaid(GetEvent()));
    PopulateUtil::Tran(status_, "loading");
    onBoard_ =
        User()
            .EventPoints()
            .GetContributions(GetEvent().id)
            .GetContributions([this](const UserEventContributions::Board* board) { Show(board); });
  }

  // Where alliances are ranked, only so many members count for theirs.
  void Show(const UserEventContributions::Board* board) {
    // Without a board only the status changes; the rows already in the table stay as they are.
    if (!board) return PopulateUtil::Tran(status_, "offline");
    const PointsEventConfig& events = Online().Context().PointsEvents();
    const bool ranksAlliances = events.HasLeaderboard(&GetEvent());
    detailScoreType_->SetText(
        ranksAlliances ? Lang::Tran("pointseventdialog-leaderboardEventLabel", "Leaderboard Points")
                       : Lang::Tran("pointseventdialog-totalpointslabel", "Total Battle Points"));
    const auto most = static_cast<size_t>(Data().Globals().allianceMaxMembers);
    using Row = std::optional<model::PlayerLeaderBoardItemTO>;  // none: the end of those who count
    std::vector<Row> rows;
    for (const model::PlayerLeaderBoardItemTO& item : board->items) {
      // The marker goes in just before the first member who no longer counts. With a limit of 50,
      // the 51st member finds 50 rows, so the marker becomes row 51 and he becomes row 52. The
      // count has then passed the limit, so the test can't hold a second time. A board of exactly
      // 50 members gets no marker.
      if (ranksAlliances && rows.size() == most) rows.emplace_back();
      // The score is converted in the row's own copy of the item. The board keeps the raw score,
      // so showing it again doesn't convert it twice.
      rows.emplace_back(item)->score = events.GetEventPointsDisplay(item.score, GetEvent());
    }
    const PlayerRowOptions options{
        .ofMembers = true,
        .countsAttacks = PointsEventConfig::IsRaid(GetEvent()),
        .lastWinner = ranksAlliances ? std::optional<int32_t>(most) : std::nullopt};
    // The options are captured by value, so the callback doesn't depend on this call's locals when
    // it fills a cell.
    table_->Populate(std::move(rows), [this, options](CellSlot& slot, const Row& row) {
      if (!row) {
        slot.Take<SceneObject>(*maxEntries_);
        return;
      }
      auto& cell = slot.Take<LeaderboardItem>();
      cell.SetLeaderboardType(config::LeaderboardType::PointsEventLeaderboard);
      // The cell is given an index from 0, so position 1 becomes 0. It comes from the item and not
      // from the row, which keeps the marker from shifting the places of those below it.
      cell.Populate(*row, row->position - 1, options);
    });
  }

  Handle<QVPooledUITable> table_;
  Handle<ObjectTemplate> maxEntries_;  // stands below the last one who counts
  Handle<Label> status_, detailScoreType_;
  // The user's own total in the current event; in a raid his row has all there is to say.
  Handle<SceneObject> details_;

  Subscription onBoard_, onUpdated_, onOutOfDate_;
};

REGISTER_COMPONENT(PointsEventLeaderboardPanel);

}  // namespace
}  // namespace vorn
