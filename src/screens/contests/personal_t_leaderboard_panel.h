// The standings of a personal tournament, ui/contests/standings: above each group of places what
// they earn.
#pragma once

#include "screens/contests/contest_dialogs.h"

namespace vorn {

class PersonalTournamentStage;
class QVPooledUITable;

class PersonalTLeaderboardPanel : public Component {
 public:
  void Populate(const PersonalTournamentStage& tournament);

  void Declare(Settings& settings) override;

 private:
  Handle<QVPooledUITable> table_;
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
