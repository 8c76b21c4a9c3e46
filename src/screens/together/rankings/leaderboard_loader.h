// Fills a table with one ranking, page by page as the player scrolls:
//
//   <use id="list" template="ui/parts/table" cell="ui/together/rankings/row" empty="loading">
//     <PlayerLeaderboardLoader status="list.emptyNote"/>
//   </use>
//   players_->ShowBoard(config::LeaderboardType::PlayerHonour);
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/templates/settings.h"
#include "net/commands/leaderboards/leaderboard_commands.h"
#include "screens/together/rankings/leaderboard_item.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

// What a dialog needs to know of the loaders of its tabs.
class BaseLeaderboardLoader : public Component {
 public:
  // From its beginning. What is still on its way for the last one is dropped.
  virtual void ShowBoard(config::LeaderboardType type) = 0;
  // The same, where the caller has its first rows already.
  virtual void ContinueBoard(const model::LeaderboardDataTO& top) { ShowBoard(top.type); }
  config::LeaderboardType Type() const { return type_; }

  bool HasLoaded() const { return hasLoaded_; }  // a page of this board has come
  Event<> loaded;                                // with each page
  Event<> failed;                                // no connection; the next page is asked for again

  void Declare(Settings& settings) override;

 protected:
  virtual int32_t RowCount() const = 0;
  virtual int32_t NextOffset() const { return RowCount(); }
  // Is to end in FinishPage or Fail.
  virtual void SendNextRequest(LeaderboardPage page) = 0;

  void Begin(config::LeaderboardType type);
  void RequestNext();
  void RequestNextAt(int32_t index, int32_t shownCount);  // if that row is one of the last
  void RequestBoard(LeaderboardPage page,
                    std::function<void(const model::LeaderboardDataTO&)> receive);
  void Await(Subscription reply) { reply_ = std::move(reply); }
  void FinishPage(bool isLast);
  void Fail();

  QVPooledUITable& Table() const { return *Object().Get<QVPooledUITable>(); }

 private:
  void OnEnabled() override;
  virtual std::string TrackingTag() const = 0;
  void Say(std::string_view key);

  config::LeaderboardType type_{};
  int32_t requestCount_ = 30;      // the rows of a page
  int32_t nextRequestOffset_ = 5;  // how many rows before the last one the next page is asked for
  Handle<Label> status_;           // says in the list's place why there is none

  Subscription reply_;
  bool hasBegun_ = false, isRequesting_ = false, reachedEnd_ = false, hasLoaded_ = false;
};

// Keeps the rows. Its heirs know how to read them and how they look.
template <class Row>
class LeaderboardLoader : public BaseLeaderboardLoader {
 public:
  void ShowBoard(config::LeaderboardType type) override { ShowBoard(type, {}); }
  // With its first rows, which the caller has already.
  void ShowBoard(config::LeaderboardType type, std::vector<Row> first) {
    Begin(type);
    shown_ = nullptr;
    rows_ = {std::make_move_iterator(first.begin()), std::make_move_iterator(first.end())};
    ShowMyItem(std::nullopt, 0);
    Populate();
  }

  void Declare(Settings& settings) override {
    BaseLeaderboardLoader::Declare(settings);
    settings.Add("myItem", myItem_);
  }

 protected:
  virtual bool ShowItem(const Row& /*row*/) const { return true; }
  virtual void Fill(LeaderboardItem& cell, const Row& row, int32_t positionIndex) = 0;

  // After a change of what ShowItem says.
  void Populate() {
    std::vector<const Row*> shown;
    for (const Row& row : rows_) {
      if (ShowItem(row)) shown.push_back(&row);
    }
    const bool isEmpty = shown.empty();
    shown_ = Table().Populate(std::move(shown), [this](CellSlot& slot, const Row* row) {
      auto& cell = slot.Take<LeaderboardItem>();
      cell.SetLeaderboardType(Type());
      Fill(cell, *row, slot.Index());
      RequestNextAt(slot.Index(), static_cast<int32_t>(shown_->Items().size()));
    });
    if (isEmpty) RequestNext();
  }

  void ReceivePage(std::vector<Row> rows, bool isLast = false) {
    for (Row& row : rows) {
      const Row& kept = rows_.emplace_back(std::move(row));
      if (ShowItem(kept)) shown_->Append(&kept);
    }
    FinishPage(isLast || rows_.empty());
    if (!rows.empty() && shown_->Items().empty()) RequestNext();
  }

  // The user's own, outside the table.
  void ShowMyItem(const std::optional<Row>& row, int32_t positionIndex) {
    if (!myItem_) return;
    myItem_->Object().SetActive(row.has_value());
    if (!row) return;
    myItem_->SetLeaderboardType(Type());
    Fill(*myItem_, *row, positionIndex);
  }

 private:
  int32_t RowCount() const override { return static_cast<int32_t>(rows_.size()); }

  Handle<LeaderboardItem> myItem_;
  std::deque<Row> rows_;  // the table points at them
  std::shared_ptr<QVTableScalablePopulator<const Row*>> shown_;
};

}  // namespace vorn
