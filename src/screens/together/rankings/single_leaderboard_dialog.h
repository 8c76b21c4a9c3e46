// The rankings, ui/together/rankings/dialog: a tab for each board that is asked for.
#pragma once

#include <vector>

#include "records/config/enums.h"
#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class LeaderboardTabs;

class SingleLeaderboardDialog : public BaseDialog {
 public:
  static SingleLeaderboardDialog* Show(std::vector<config::LeaderboardType> boards);
  // One board, whose first rows the caller has already.
  static SingleLeaderboardDialog* Show(const model::LeaderboardDataTO& top);

  void Declare(Settings& settings) override;

 protected:
  void OnCreated() override;

  Handle<LeaderboardTabs> rankings_;

 private:
  void SetTitle(config::LeaderboardType board);
};

}  // namespace vorn
