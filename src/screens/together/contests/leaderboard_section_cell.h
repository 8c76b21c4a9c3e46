// What some places of a ranking earn, in one line above them: ui/together/contests/prize_section.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"
#include "records/config/reward.h"

namespace vorn {

class InlineIconSymbol;

class LeaderboardSectionCell : public Component {
 public:
  // Texts for a role, a promotion and crystals, and one resource. Other rewards aren't shown.
  void PopulateReward(const std::vector<const config::BaseReward*>& rewards);

  void Declare(Settings& settings) override;

 private:
  Handle<InlineIconSymbol> inlineIcon_;
};

}  // namespace vorn
