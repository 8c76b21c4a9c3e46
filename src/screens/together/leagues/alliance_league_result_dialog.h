// How a league has ended for the user's alliance, ui/together/leagues/result: its place, and its
// way up or down between the leagues. The news of that way may come while it is open. Whoever gets
// a prize reads it in a window of its own.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "screens/together/contests/contest_dialogs.h"

namespace vorn {

class AllianceLeagueStars;
class Label;
class PortraitPanelSymbol;

class AllianceLeagueResultDialog : public ContestStageDialog {
 public:
  void Setup(ContestStageBase& stage) override;

  void Declare(Settings& settings) override;

 private:
  using Portraits = std::vector<Handle<PortraitPanelSymbol>>;
  using Stars = std::vector<Handle<AllianceLeagueStars>>;

  void ShowPlace(int32_t positionIndex);
  void ShowLeagueChange();

  Handle<SceneObject> leaguePromotion_, leagueDemotion_, leagueSameLevel_;  // one is shown
  std::vector<Handle<Label>> placeLabels_;                                  // one for each
  Handle<Label> stayedVerdict_;
  Portraits leaguePrevious_, leagueNext_;
  Stars leagueProgress_, newLeagueProgress_;  // of those leagues
  std::vector<Handle<SceneObject>> tableNotes_;  // where all places can be seen

  std::string contestId_;
};

}  // namespace vorn
