// Tells which league the user's alliance has just risen to, ui/together/leagues/league_promotion:
// a panel of the league's screen.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class AllianceLeagueStars;
class Label;
class PortraitPanelSymbol;

class LeaguePromotionConfirmation : public Component {
 public:
  // From the one that the alliance is still in.
  void Refresh();

  void Declare(Settings& settings) override;

 private:
  void Close();

  Handle<Label> newLeagueLabel_;
  Handle<PortraitPanelSymbol> leaguePrevious_, leagueNext_;
  Handle<AllianceLeagueStars> previousProgress_, nextProgress_;
};

}  // namespace vorn
