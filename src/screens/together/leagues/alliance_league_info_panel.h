// All leagues of the alliances, and what the first of the chosen one gets:
// ui/together/leagues/info_panel.
#pragma once

#include <cstdint>
#include <vector>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class AllianceLeagueInfo;
class Label;
class QVPooledUITable;
class RewardInfo;

class AllianceLeagueInfoPanel : public Component {
 public:
  void SetSelected(const config::LeagueLevelConfig& league);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void FillCell(AllianceLeagueInfo& cell, const config::LeagueLevelConfig& league);
  void ShowRewards();

  Handle<QVPooledUITable> grid_;
  Handle<Label> rewardsTitle_;
  std::vector<Handle<RewardInfo>> selectedRewards_;

  int32_t selectedLeagueLevel_ = -1;  // at first that of the user's alliance
};

// The panel alone, ui/together/leagues/info_dialog.
class AllianceLeagueInfoDialog : public BaseDialog {};

}  // namespace vorn
