// The tops of all rankings side by side, ui/together/rankings/dashboard. A tap on one opens it
// whole.
#pragma once

#include <cstdint>
#include <vector>

#include "net/client/service_command.h"
#include "records/net/contest.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class LeaderboardItem;
class Widget;

// A card that may span several cells of the dashboard's grid.
class LeaderboardDashboardItem : public Component {
 public:
  void Setup(const config::LeaderboardDashboardConfig& config);
  void Populate(const model::LeaderboardDataTO& top);  // the first rows of its board

  config::LeaderboardType Type() const { return top_.type; }
  int32_t CellsWide() const { return cellsWide_; }
  int32_t CellsHigh() const { return cellsHigh_; }

  void Declare(Settings& settings) override;

 private:
  bool ShowOwnRow();
  bool ShowRows();

  Handle<ButtonSymbol> button_;
  Handle<Label> titleLabel_;
  Handle<SceneObject> noDataOverlay_;           // there until there is something to show
  std::vector<Handle<LeaderboardItem>> items_;  // for the first places
  Handle<LeaderboardItem> myItem_;              // the user's own, or his alliance's
  int32_t cellsWide_ = 1, cellsHigh_ = 1;
  Handle<const ObjectTemplate> dialog_;  // a tap opens it instead of this board alone
  model::LeaderboardDataTO top_;         // what it shows
};

struct GridCell {
  int32_t row, column;
};

class LeaderboardDashboard : public BaseDialog {
 public:
  static LeaderboardDashboard* Show();

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void MakeCards();
  void Arrange();
  void ShowBoards(const VornServiceResp& resp);

  Handle<Widget> grid_;
  Handle<Label> status_;
  int32_t rows_ = 2, columns_ = 4, padding_ = 10;
  struct PlacedCard {
    Handle<LeaderboardDashboardItem> card;
    GridCell cell;  // its first
  };
  std::vector<PlacedCard> cards_;
  Subscription reply_;
};

}  // namespace vorn
