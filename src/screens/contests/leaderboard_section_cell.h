// What some places of a ranking earn, in one line: above them ui/contests/prize_section, in a list
// of prizes ui/contests/prize.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"
#include "records/config/reward.h"

namespace vorn {

class InlineIconSymbol;
class Label;

class LeaderboardSectionCell : public Component {
 public:
  // Texts for a role, a promotion and crystals, and one resource. Other rewards aren't shown.
  void PopulateReward(const std::vector<const config::BaseReward*>& rewards);
  void SetPlaces(int32_t first, int32_t last);  // from 1

  void Declare(Settings& settings) override;

 private:
  Handle<InlineIconSymbol> inlineIcon_;
  Handle<Label> places_;
};

}  // namespace vorn
