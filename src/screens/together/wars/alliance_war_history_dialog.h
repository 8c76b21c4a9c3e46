// A past war of the user's alliance, ui/together/wars/history: who fought in it, and with what
// success.
#pragma once

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Alliance;
class AllianceRaidScoreSummary;
class WarPlayersLeaderboardPanel;

class AllianceWarHistoryDialog : public BaseDialog {
 public:
  static AllianceWarHistoryDialog* Show(Alliance& alliance, const model::ContestTO& war);

  void Declare(Settings& settings) override;

 private:
  Handle<AllianceRaidScoreSummary> scoreSummary_;
  Handle<WarPlayersLeaderboardPanel> players_;
};

}  // namespace vorn
