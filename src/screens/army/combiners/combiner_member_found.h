// The player has found a troop that one of his combiners takes: ui/army/combiners/found. Who else
// that one needs, and the way to the lab once all are there.
#pragma once

#include <vector>

#include "screens/army/crystals/space_bridge_results.h"

namespace vorn {

class ButtonSymbol;
class Combiner;
class CombinerMemberItem;
class PortraitPanelSymbol;

class CombinerMemberFound : public SpaceBridgeResult {
 public:
  // Those of the player's combiners to tell of: the troop's line is a part of each, and it can
  // still gain a star.
  static std::vector<const Combiner*> FindCombiners(const config::TroopUpgradePath* justUnlocked);

  void Setup(const Combiner& combiner, const config::TroopUpgradePath& justUnlocked);

  void Declare(Settings& settings) override;

 private:
  void GoToCombinerLab();

  Handle<Label> goalLabel_, statusLabel_;
  Handle<PortraitPanelSymbol> combinerPortrait_;
  std::vector<Handle<CombinerMemberItem>> combinerMembers_;
  Handle<ButtonSymbol> goToLabButton_;  // once all are there
  ActionCall closeParent_;
};

}  // namespace vorn
