// The war that the user's alliance is in, ui/together/wars/dialog: the way through the rival's
// bases with his own progress, how the own bases fare, and everybody's part in it. It follows the
// war to its end, and shows that until the next one is fought. Away from home it has a stage of its
// own behind it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "model/contests/told_result.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class AllianceLeagueRaidDefence;
class AllianceLeagueRaidMap;
class AllianceRaidScoreSummary;
class ButtonSymbol;
class Countdown;
class Label;
class MultiCostButton;
class Picture;
class WarContestStage;
class WarPlayersLeaderboardPanel;

// ---- How a war has ended for the user ----
bool IsWarOver(const WarContestStage& war);
// Told once he has looked at it.
ToldResult OutcomeOf(const WarContestStage& war);
// The text that says it; with "_desc" more of it, with "_hud" less.
std::string GetWarOutcomeKey(const WarContestStage& war);

class AllianceLeagueRaidDialog : public BaseDialog {
 public:
  void Declare(Settings& settings) override;

 private:
  using Objects = std::vector<Handle<SceneObject>>;

  void OnFirstFrame() override;

  void Setup();
  void ShowWar();
  void ShowOwnProgress();
  void ShowCosts();

  void BattleClicked();
  void RefuelClicked();
  void ScoutClicked();
  void StandingsClicked();

  Handle<AllianceLeagueRaidMap> map_;
  Handle<AllianceLeagueRaidDefence> defenceMap_;
  Handle<AllianceRaidScoreSummary> scoreSummary_;
  Handle<WarPlayersLeaderboardPanel> leaderboard_;
  Handle<Countdown> countdown_;
  Handle<Label> playerPointsEarnedThisRaid_, playerAttemptsLeftTotalThisRaid_;
  Handle<MultiCostButton> battleButton_, battleRequireStonesButton_;  // by what he can pay
  Objects raidIncomplete_, raidComplete_, raidFailed_;
  Handle<SceneObject> endedDetails_;
  Handle<Label> congratulationsMessage_, outcomeTitle_, outcome_;
  std::vector<Handle<Picture>> greyScaleOnLoss_;

  const WarContestStage* war_ = nullptr;
  std::vector<Subscription> onWar_;
  RoutineHandle way_;  // to a battle, or to a base that he looks at
};

}  // namespace vorn
