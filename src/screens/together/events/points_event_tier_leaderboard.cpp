// The alliances of an event, by the ranks that earn the same: ui/together/events/alliances. The
// user's own stands above or below the list as well, while its place there is out of view.

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/controls/scroll_view.h"
#include "model/alliance/alliance_registry.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "net/client/refusal.h"
#include "records/net/contest.h"
#include "records/net/social_ops.h"
#include "screens/together/events/points_event_panel.h"
#include "screens/together/events/points_event_tier_header.h"
#include "screens/together/rankings/leaderboard_loader.h"
#include "session/session.h"

namespace vorn {

// Loads the ranking of an event's alliances page by page into one table that mixes two kinds of
// rows, tier headers and alliances. ShowEvent keeps the event and starts the board; each answer
// passes through Receive, which takes the user's own entry and then appends the tiers, and filling
// a cell may in turn ask for the next page. After each layout OnLateFrame compares the user's
// place with the cells in view and turns the two fixed items on or off. The panel further down
// hands the event over.
class PointsEventTierLeaderboardLoader : public BaseLeaderboardLoader {
 public:
  void ShowEvent(const liveconfig::PointsEvent& event) {
    // Kept before ShowBoard runs, since the request takes the id from here and the rows their
    // tiers.
    event_ = event;
    ShowBoard(config::LeaderboardType::PointsEventLeaderboard);
  }

  void ShowBoard(config::LeaderboardType type) override {
    Begin(type);
    mine_ = nullptr;
    rowCount_ = 0;
    // The table starts without rows, so no cell is filled, and `shown_` not read, until it has
    // been assigned. The count given to RequestNextAt includes the headers, as does the slot's
    // index.
    shown_ = Table().Populate(std::vector<Row>(), [this](CellSlot& slot, const Row& row) {
      Fill(slot, row);
      RequestNextAt(slot.Index(), static_cast<int32_t>(shown_->Items().size()));
    });
    if (Object().IsActiveInHierarchy()) RequestNext();
  }

  void Declare(Settings& settings) override {
    BaseLeaderboardLoader::Declare(settings);
    settings.Require("myItemAbove", myItemAbove_);
    settings.Require("myItemBelow", myItemBelow_);
    settings.Require("tierHeader", tierHeader_);
  }

 private:
  struct Row {
    size_t tier;
    const Alliance* alliance = nullptr;  // null: the tier's header
    int32_t score = 0;
    int32_t position = 0;
  };

  int32_t RowCount() const override { return rowCount_; }  // of alliances
  std::string TrackingTag() const override { return "leaderboard_alliance_tier_tab"; }

  void SendNextRequest(LeaderboardPage page) override {
    Await(GetPointsEventTierLeaderboard::Request(Online(), event_.id, page, /*myPosition=*/true)
              .Then([this](const VornServiceResp& resp) { Receive(resp); }, [this] { Fail(); }));
  }

  void Receive(const VornServiceResp& resp) {
    if (WasRefused(resp)) return Fail();
    const auto* board = resp.alliancePointsEventLeaderboard.get();
    const int32_t before = rowCount_;
    if (board) {
      // Before the tiers, because a header that is filled afterwards compares its ranks with
      // `myRank_`.
      ShowMine(board->playerEntry.get());
      for (const model::AllianceLeaderboardTierTO& tier : board->tiers) Append(tier);
    }
    // A page that adds no place ends the list, and so does an answer without a board. If 50 places
    // were known and 50 are known now, nothing more is asked for.
    FinishPage(/*isLast=*/rowCount_ == before);
  }

  // A page that begins inside a tier has no header for it.
  void Append(const model::AllianceLeaderboardTierTO& tier) {
    // Tiers are numbered from 1, the config's list from 0. A number of 0 wraps round to the
    // largest size_t and is turned away by the check of the size.
    const size_t index = static_cast<size_t>(tier.tierNumber) - 1;
    if (!event_.leaderboard || index >= event_.leaderboard->tiers.size()) return;
    const auto& ranks = event_.leaderboard->tiers[index].ranks;
    if (!ranks || tier.alliances.empty()) return;
    // Only the page that holds a tier's first rank adds the header. With ranks from 11 on, it
    // comes when 10 places are counted; a later page that goes on at 51 finds 11 != 51 and adds
    // none.
    if (ranks->min == rowCount_ + 1) shown_->Append({.tier = index});
    for (const model::AllianceLeaderboardEntryTO& entry : tier.alliances) {
      // An entry without its alliance gets no row but still takes up a place, so that those after
      // it keep their ranks.
      if (entry.alliance) {
        shown_->Append({.tier = index,
                        .alliance = &Online().Context().Alliances().PopulateFromTO(*entry.alliance),
                        .score = Displayed(entry.score),
                        .position = rowCount_});
      }
      ++rowCount_;
    }
  }

  void Fill(CellSlot& slot, const Row& row) {
    if (row.alliance) {
      auto& cell = slot.Take<LeaderboardItem>();
      cell.SetLeaderboardType(Type());
      return cell.Populate(*row.alliance, row.position, row.score);
    }
    // Append has checked `leaderboard` and the index before it added the row, so neither is
    // checked again.
    const auto& tier = event_.leaderboard->tiers[row.tier];
    slot.Take<PointsEventTierLeaderboardHeader>(*tierHeader_)
        .Populate(tier, IsInTier(tier, myRank_));
  }

  void ShowMine(const model::MyAllianceLeaderboardEntryTO* mine) {
    if (!mine) return;
    myRank_ = mine->rank;
    User().EventPoints().SetMyAllianceLeaderboardEntry(mine);
    // Without an entry there is no alliance to show, and OnLateFrame then hides both items.
    mine_ = mine->entry ? User().GetAlliance() : nullptr;
    if (!mine_) return;
    for (LeaderboardItem* item : {myItemAbove_.Get(), myItemBelow_.Get()}) {
      item->SetLeaderboardType(Type());
      // Populate takes a position from 0, as for the rows of the list: rank 7 goes in as 6.
      item->Populate(*mine_, mine->rank - 1, Displayed(mine->entry->score));
    }
  }

  // After the table has placed its cells.
  void OnLateFrame() override {
    bool isAbove = false, isBelow = false;
    if (mine_) {
      const ScrollView& view = *Table().View();
      auto inView = Table().Cells<LeaderboardItem>();
      // A cell counts as in view while its centre is inside the clip, so one that is cut by more
      // than half is dropped.
      std::erase_if(inView, [&view](const LeaderboardItem* cell) {
        return !view.ClipRect().Contains(WidgetBounds(cell->Object(), view.Object()).Center());
      });
      // With places 5 to 12 in view, place 3 shows the item above, 20 the one below and 8 neither.
      // If no cell is in view, it is the one below.
      isAbove = !inView.empty() && MyPlace() < inView.front()->Place();
      isBelow = inView.empty() || MyPlace() > inView.back()->Place();
    }
    ShowAbove(isAbove);
    myItemBelow_->Object().SetActive(isBelow);
  }

  // The list makes room for it, and what the player looks at there stays where it is.
  void ShowAbove(bool shown) {
    if (shown == myItemAbove_->Object().IsActive()) return;
    const auto top = [this] { return WidgetBounds(Object(), *Object().Parent()).Max().y; };
    // The top edge is measured on both sides of the switch, and the list is shifted by the
    // difference: from 400 to 340 gives 60.
    const float before = top();
    myItemAbove_->Object().SetActive(shown);
    Table().View()->Shift({0, before - top()});
  }

  // Until the list has come to it, its rank says where it will be.
  int32_t MyPlace() const {
    const auto& rows = shown_->Items();
    // Compares addresses, not ids. Headers have a null alliance, so a null `mine_` would match the
    // first of them; OnLateFrame asks only when it is set.
    const auto row = std::ranges::find(rows, mine_, &Row::alliance);
    return row != rows.end() ? row->position + 1 : myRank_;
  }

  int32_t Displayed(int32_t points) const {
    return Online().Context().PointsEvents().GetEventPointsDisplay(points, event_);
  }

  Handle<LeaderboardItem> myItemAbove_, myItemBelow_;
  Handle<ObjectTemplate> tierHeader_;

  liveconfig::PointsEvent event_;
  const Alliance* mine_ = nullptr;  // null: not in this event
  int32_t myRank_ = 0;              // 0: none
  // Places counted over all pages so far, without headers. It is also the position, from 0, of the
  // next alliance.
  int32_t rowCount_ = 0;
  std::shared_ptr<QVTableScalablePopulator<Row>> shown_;
};

REGISTER_COMPONENT(PointsEventTierLeaderboardLoader);

class PointsEventTierLeaderboardPanel : public PointsEventPanel {
 public:
  void SetEvent(const liveconfig::PointsEvent& event) override {
    PointsEventPanel::SetEvent(event);
    if (event.leaderboard) leaderboardLoader_->ShowEvent(event);
  }

  void Declare(Settings& settings) override {
    PointsEventPanel::Declare(settings);
    settings.Require("leaderboardLoader", leaderboardLoader_);
  }

 private:
  Handle<PointsEventTierLeaderboardLoader> leaderboardLoader_;
};

REGISTER_COMPONENT(PointsEventTierLeaderboardPanel);

}  // namespace vorn
