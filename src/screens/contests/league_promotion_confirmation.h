// Tells which league the user's alliance has just risen to, ui/contests/league_promotion: a panel
// of the league's screen.
#pragma once

#include <vector>

#include "engine/scene/component.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;

class LeaguePromotionConfirmation : public Component {
 public:
  // The one above that which the alliance is in.
  void Refresh();

  void Declare(Settings& settings) override;

 private:
  void Close();

  Handle<Label> newLeagueLabel_;
  std::vector<Handle<PortraitPanelSymbol>> leagueNext_;
};

}  // namespace vorn
