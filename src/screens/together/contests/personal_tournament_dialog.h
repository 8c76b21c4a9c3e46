// The personal tournament, ui/together/contests/tournament. It follows the stages: to enter, to
// fight, and to wait for the next one.
#pragma once

#include <vector>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Countdown;
class Label;
class MultiCostButton;
class PersonalTLeaderboardPanel;
class PrizeCard;
class QVUIGrid;

class PersonalTournamentDialog : public BaseDialog {
 public:
  void Close() override;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;

  void UpdateStagePanel();
  void ShowPrizes(const config::ContestTemplate* contest);
  void ShowStandings();
  void UpdateSkipButton();

  void JoinClicked();
  void BattleNowClicked();
  void SkipClicked();
  void MoreInfo();

  using Panel = std::vector<Handle<SceneObject>>;  // shown together
  Panel ready_, inProgress_, finished_;            // one of them is
  Handle<SceneObject> infoButton_, timeLeft_;
  Handle<Countdown> countdown_;

  Handle<PrizeCard> firstPrize_;
  Handle<QVUIGrid> prizes_;  // the others
  Handle<ButtonSymbol> joinButton_;
  Handle<SceneObject> nextBattle_, allFought_;  // one of them is shown
  Handle<PersonalTLeaderboardPanel> leaderboard_;
  Handle<Label> infoLabel_, stonesLeft_, honourToWin_, endingPosition_;
  Handle<MultiCostButton> skipButton_;

  Subscription onStandings_;
};

}  // namespace vorn
