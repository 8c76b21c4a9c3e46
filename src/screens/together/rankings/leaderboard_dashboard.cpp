/*
 * Lays out a card for each enabled board that fits, then asks the server once for the first rows
 * of all of them. The cards are made before the request, so the reply only has to be matched to
 * them by board type. Which cells a card takes is settled when it is made; its pixels are worked
 * out again whenever the grid changes size. Each card keeps its board in top_, draws its rows from
 * it and hands it on when tapped.
 */
#include "screens/together/rankings/leaderboard_dashboard.h"

#include <optional>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"
#include "foundation/collections/lists.h"
#include "model/alliance/alliance_registry.h"
#include "model/profile/user_profile.h"
#include "net/client/refusal.h"
#include "net/commands/leaderboards/leaderboard_commands.h"
#include "records/config/ui.h"
#include "screens/together/rankings/leaderboard_item.h"
#include "screens/together/rankings/single_leaderboard_dialog.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

const Alliance& SharedAlliance(const model::AllianceSearchTO& item) {
  // The item must have an alliance; callers test that before they come here.
  return Online().Context().Alliances().PopulateFromTO(*item.alliance);
}

// ---- Where the cards go: into the first cells in reading order that are free ----

class CellsInUse {
 public:
  CellsInUse(int32_t rows, int32_t columns) : taken_(rows, std::vector<bool>(columns)) {}

  // In a grid of 2 rows and 4 columns, a card of 2 by 2 takes columns 0 and 1. A card of 1 by 1
  // then gets row 0, column 2, and one that is 1 high and 2 wide gets row 1, column 2, as row 0
  // has only one cell left.
  std::optional<GridCell> Take(int32_t high, int32_t wide) {
    // The bounds keep the whole card inside the grid, so IsFree and ForEach needn't check them. A
    // card larger than the grid never gets a place.
    for (int32_t row = 0; row + high <= std::ssize(taken_); ++row) {
      for (int32_t column = 0; column + wide <= std::ssize(taken_.front()); ++column) {
        if (!IsFree({row, column}, high, wide)) continue;
        // An element of a vector<bool> is handed over as a proxy, so assigning to this copy still
        // marks the cell in taken_. With another element type it would change nothing.
        ForEach({row, column}, high, wide, [](auto cell) { cell = true; });
        return GridCell{row, column};
      }
    }
    return std::nullopt;
  }

 private:
  bool IsFree(GridCell first, int32_t high, int32_t wide) {
    bool isFree = true;
    ForEach(first, high, wide, [&](bool taken) { isFree = isFree && !taken; });
    return isFree;
  }
  void ForEach(GridCell first, int32_t high, int32_t wide, auto visit) {
    for (int32_t row = first.row; row < first.row + high; ++row) {
      for (int32_t column = first.column; column < first.column + wide; ++column) {
        visit(taken_[row][column]);
      }
    }
  }

  std::vector<std::vector<bool>> taken_;
};

}  // namespace

// ---- LeaderboardDashboardItem ----

void LeaderboardDashboardItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("button", button_);
  settings.Require("titleLabel", titleLabel_);
  settings.Require("noDataOverlay", noDataOverlay_);
  settings.Add("items", items_);
  settings.Add("myItem", myItem_);
  settings.Add("dialog", dialog_);
  settings.Add("cellsWide", cellsWide_);
  settings.Add("cellsHigh", cellsHigh_);
}

void LeaderboardDashboardItem::Setup(const config::LeaderboardDashboardConfig& config) {
  // The type is set before any data arrives, because ShowBoards finds the card's board by it.
  top_.type = config.type;
  PopulateUtil::Tran(titleLabel_, config.title);
  // The lambda reads top_ at the time of the tap, so it passes on the rows if they have come by
  // then and otherwise just the type.
  button_->ResetOnClick(*this, [this] {
    if (dialog_) {
      RootUI::Instance().AddDialog(*dialog_);
    } else {
      SingleLeaderboardDialog::Show(top_);
    }
  });
}

void LeaderboardDashboardItem::Populate(const model::LeaderboardDataTO& top) {
  top_ = top;
  // Both are called before their results are combined. Within one condition, a filled own row
  // would keep the other rows from being drawn.
  const bool hasOwnRow = ShowOwnRow();
  const bool hasRows = ShowRows();
  noDataOverlay_->SetActive(!hasOwnRow && !hasRows);
}

// A bare place is shown, but is no reason to call the board filled.
bool LeaderboardDashboardItem::ShowOwnRow() {
  if (!myItem_) return false;
  const bool hasAlliance = top_.myAllianceItem && top_.myAllianceItem->alliance;
  // There are three sources, from the fullest to the barest: a player's record, the alliance's
  // record, or just a place, for which the rest is taken from the user's profile.
  myItem_->Object().SetActive(top_.myItem || hasAlliance || top_.myPosition >= 1);
  myItem_->SetLeaderboardType(Type());
  if (top_.myItem) {
    // The index is used only if the record has no position. With -1 the place is then 0 instead of
    // an invented one.
    myItem_->Populate(*top_.myItem, -1);
  } else if (hasAlliance) {
    myItem_->Populate(SharedAlliance(*top_.myAllianceItem), top_.myAllianceItem->position - 1);
  } else if (top_.myPosition >= 1) {
    model::PlayerLeaderBoardItemTO mine{.clide = User().clide, .position = top_.myPosition};
    mine.player = User().PopulateToTO();
    myItem_->Populate(mine, -1);
  }
  return top_.myItem || hasAlliance;
}

bool LeaderboardDashboardItem::ShowRows() {
  const auto players = std::ssize(top_.items), alliances = std::ssize(top_.allianceItems);
  for (int32_t i = 0; i < std::ssize(items_); ++i) {
    LeaderboardItem& item = *items_[i];
    // If there are players, the alliances are ignored. With 5 cells and 3 players, cells 0 to 2
    // are filled and the other two hidden, so none keeps an earlier board's row.
    const bool isUsed = players > 0 ? i < players : i < alliances && top_.allianceItems[i].alliance;
    item.Object().SetActive(isUsed);
    if (!isUsed) continue;
    // The type goes first, since Populate chooses by it how the score is shown.
    item.SetLeaderboardType(Type());
    if (players > 0) {
      item.Populate(top_.items[i], i);
    } else {
      item.Populate(SharedAlliance(top_.allianceItems[i]), i);
    }
  }
  return players + alliances > 0;
}

REGISTER_COMPONENT(LeaderboardDashboardItem);

// ---- LeaderboardDashboard ----

LeaderboardDashboard* LeaderboardDashboard::Show() {
  return RootUI::LoadShowDialog<LeaderboardDashboard>(&config::UIConfig::leaderboardDialog);
}

void LeaderboardDashboard::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
  settings.Require("status", status_);
  settings.Add("rows", rows_);
  settings.Add("columns", columns_);
  settings.Add("padding", padding_);
}

void LeaderboardDashboard::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  // The cards must exist before Arrange places them and before the reply looks for them.
  MakeCards();
  Listen(grid_->sizeChanged, [this] { Arrange(); });
  Arrange();
  // The grid stays hidden until ShowBoards, so a failed request leaves only the message.
  grid_->Object().SetActive(false);
  PopulateUtil::Tran(status_, "loading");
  const auto fail = [this] { PopulateUtil::Tran(status_, "offline"); };
  reply_ = GetLeaderboardDashboardCommand::Request(Online()).Then(
      [this, fail](const VornServiceResp& resp) { WasRefused(resp) ? fail() : ShowBoards(resp); },
      fail);
}

// One for which there is no room left is not shown.
void LeaderboardDashboard::MakeCards() {
  if (!Data().leaderboardConfig) return;
  CellsInUse cells(rows_, columns_);
  for (const auto& board : Data().leaderboardConfig->leaderboards) {
    const auto* look = Service<ResourceLoader>().Load<ObjectTemplate>(board.DashboardItemPrefab());
    // The size is read from the template itself, so no card is created just to find that it has no
    // room.
    const auto* needs = look ? look->Root().Get<LeaderboardDashboardItem>() : nullptr;
    if (!board.enabled || !needs) continue;
    const std::optional<GridCell> cell = cells.Take(needs->CellsHigh(), needs->CellsWide());
    // The search goes on, because a smaller card further down the list may still fit.
    if (!cell) continue;
    auto& card = *UIUtils::AddChild(grid_->Object(), *look).Get<LeaderboardDashboardItem>();
    card.Setup(board);
    cards_.push_back({&card, *cell});
  }
}

void LeaderboardDashboard::Arrange() {
  // Everything is reckoned from the grid's present size, so this can run as often as that changes.
  const int32_t width = grid_->Width(), height = grid_->Height();
  for (const auto& [card, cell] : cards_) {
    Widget& widget = *card->Object().Get<Widget>();
    LayoutWishes wishes = widget.Wishes();
    wishes.place = Place::kTopLeft;
    // Multiplying before the whole-number division keeps the columns even. With a width of 1000
    // and 4 columns, column 3 starts at 750; a card 2 cells wide gets 500 less the padding of 10,
    // so 490.
    wishes.margin.left = static_cast<float>(width * cell.column / columns_);
    wishes.margin.top = static_cast<float>(height * cell.row / rows_);
    widget.SetWishes(wishes);
    widget.SetSize(width * card->CellsWide() / columns_ - padding_,
                   height * card->CellsHigh() / rows_ - padding_);
  }
}

void LeaderboardDashboard::ShowBoards(const VornServiceResp& resp) {
  static const std::vector<model::LeaderboardDataTO> kNone;
  const auto& boards = resp.leaderboardDashboard ? resp.leaderboardDashboard->leaderboards : kNone;
  for (const auto& [card, cell] : cards_) {
    const auto* board =
        Find(boards, [type = card->Type()](const auto& each) { return each.type == type; });
    // A card whose board is missing from the reply stays as Setup left it and can still be tapped.
    if (board) card->Populate(*board);
  }
  PopulateUtil::Activate(status_, "");
  // The grid appears only after the cards are filled, so they aren't seen changing.
  grid_->Object().SetActive(true);
}

REGISTER_COMPONENT(LeaderboardDashboard);

}  // namespace vorn
