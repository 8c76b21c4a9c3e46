// The standings of a personal tournament, ui/together/contests/standings: above each group of
// places what they earn.
#pragma once

#include <memory>
#include <vector>

#include "records/net/contest.h"
#include "screens/together/contests/contest_dialogs.h"

namespace vorn {

class PersonalTournamentStage;
class QVPooledUITable;

class PersonalTLeaderboardPanel : public Component {
 public:
  void Populate(const PersonalTournamentStage& tournament);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void SlideRows();

  Handle<QVPooledUITable> table_;
  // What the player has last seen, until the rows are there, and what they show.
  std::shared_ptr<const std::vector<model::PTProgressItemTO>> before_;
  std::vector<model::PTProgressItemTO> now_;
};

// They alone, for who has closed the tournament.
class PersonalTLeaderboardDialog : public ContestStageDialog {
 public:
  void Setup(ContestStageBase& stage) override;

  void Declare(Settings& settings) override;

 private:
  Handle<PersonalTLeaderboardPanel> leaderboard_;
};

}  // namespace vorn
