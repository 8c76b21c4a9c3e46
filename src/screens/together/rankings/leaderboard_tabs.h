// Rankings under a row of tabs, ui/together/rankings/boards:
//
//   <use id="rankings" template="ui/together/rankings/boards"/>
//   rankings_->Show({LeaderboardType::PlayerHonour, LeaderboardType::AllianceRank});
//
// One loader serves all its boards of players, another those of alliances.
#pragma once

#include <cstdint>
#include <vector>

#include "records/config/enums.h"
#include "records/forward.h"
#include "screens/together/rankings/leaderboard_loader.h"

namespace vorn {

class QVTabbedUI;

class LeaderboardTabs : public Component {
 public:
  // As many as it has tabs, the first at once. `top` has the first rows of that, if they are known.
  void Show(std::vector<config::LeaderboardType> boards,
            const model::LeaderboardDataTO* top = nullptr);
  bool HasBoards() const { return !boards_.empty(); }
  Event<config::LeaderboardType> boardShown;

  void Declare(Settings& settings) override;

 private:
  void ShowTab(int32_t index);
  void SearchClicked();
  BaseLeaderboardLoader& LoaderFor(config::LeaderboardType board) const;

  Handle<QVTabbedUI> tabs_;
  Handle<SceneObject> players_, alliances_;  // one is shown; each holds its loader
  std::vector<config::LeaderboardType> boards_;
};

}  // namespace vorn
