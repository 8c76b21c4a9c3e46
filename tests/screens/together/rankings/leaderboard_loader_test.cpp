#include "screens/together/rankings/leaderboard_loader.h"

#include <numeric>

#include "engine/templates/component_class.h"
#include "records/net/contest.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using config::LeaderboardType;

// The test answers in the server's place.
class NumberBoard : public LeaderboardLoader<int32_t> {
 public:
  std::vector<int32_t> asked;  // the offsets

  void Answer(int32_t count) {
    std::vector<int32_t> rows(count);
    std::iota(rows.begin(), rows.end(), asked.back());
    ReceivePage(std::move(rows));
  }
  using BaseLeaderboardLoader::Fail;

 private:
  void SendNextRequest(LeaderboardPage page) override { asked.push_back(page.offset); }
  void Fill(LeaderboardItem& cell, const int32_t& row, int32_t index) override {
    cell.Populate({.playerName = std::to_string(row)}, index);
  }
  std::string TrackingTag() const override { return "numbers"; }
};
REGISTER_COMPONENT(NumberBoard);

class Ranking : public testing::Test, public UiScene {
 protected:
  using Offsets = std::vector<int32_t>;

  void ScrollToEnd() {
    table.ScrollToEnd(0);
    RunFrames(3);
  }

  NumberBoard& board = *Show(R"(
      <column width="600" height="300"><Panel/>
        <use id="list" template="ui/parts/table" cell="ui/together/rankings/row"><NumberBoard/></use>
      </column>)")
                            .GetInChildren<NumberBoard>();
  QVPooledUITable& table = *board.Object().Get<QVPooledUITable>();
};

TEST_F(Ranking, AsksForTheNextPageNearTheEndAndAgainAfterAFailure) {
  board.ShowBoard(LeaderboardType::PlayerHonour, {-3, -2, -1});
  RunFrames(2);
  EXPECT_EQ(board.asked, Offsets({3})) << "after the rows that were known";
  board.Answer(30);
  RunFrames(2);
  EXPECT_EQ(board.asked, Offsets({3}));
  ScrollToEnd();
  EXPECT_EQ(board.asked, Offsets({3, 33}));

  int failures = 0;
  const Subscription onFailed = board.failed.Subscribe([&] { ++failures; });
  board.Fail();
  EXPECT_EQ(failures, 1);
  table.ScrollToBeginning(0);
  RunFrames(3);
  ScrollToEnd();
  EXPECT_EQ(board.asked, Offsets({3, 33, 33}));
}

TEST_F(Ranking, BeginsAnewWithAnotherBoardAlsoAfterAnEmptyOne) {
  board.ShowBoard(LeaderboardType::PlayerHonour);
  board.ShowBoard(LeaderboardType::DailyPlatinum);
  EXPECT_EQ(board.asked, Offsets({0, 0})) << "though the first page is still on its way";
  board.Answer(0);
  RunFrames(2);
  EXPECT_TRUE(board.HasLoaded());
  EXPECT_EQ(table.NumberOfCells(), 0);

  board.ShowBoard(LeaderboardType::PlayerHonour);
  EXPECT_FALSE(board.HasLoaded());
  board.Answer(2);
  RunFrames(2);
  EXPECT_EQ(table.NumberOfCells(), 2);
}

}  // namespace
}  // namespace vorn
