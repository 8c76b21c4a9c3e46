// How a league has ended for the user's alliance, ui/together/leagues/result: its place and what
// that earns, and its way up or down between the leagues. The news of that way may come while it is
// open.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "screens/together/contests/contest_dialogs.h"

namespace vorn {

class AllianceLeagueStars;
class Label;
class PortraitPanelSymbol;
class QVPooledUITable;

class AllianceLeagueResultDialog : public ContestStageDialog {
 public:
  void Setup(ContestStageBase& stage) override;

  void Declare(Settings& settings) override;

 private:
  using Portraits = std::vector<Handle<PortraitPanelSymbol>>;
  using Stars = std::vector<Handle<AllianceLeagueStars>>;

  void ShowPlace(const ContestStageBase& stage, int32_t positionIndex);
  void ShowLeagueChange();

  Handle<SceneObject> leaguePromotion_, leagueDemotion_, leagueSameLevel_;  // one is shown
  std::vector<Handle<Label>> placeLabels_;                                  // one for each
  Handle<Label> stayedVerdict_;
  Portraits leaguePrevious_, leagueNext_;
  Stars leagueProgress_, newLeagueProgress_;     // of those leagues
  std::vector<Handle<SceneObject>> tableNotes_;  // where all places can be seen
  Handle<SceneObject> earned_;
  Handle<QVPooledUITable> rewardsGrid_;

  std::string contestId_;
  bool isFirst_ = false;
};

}  // namespace vorn
