// What one technique does, for the row of tooltips over a deploy button:
// ui/battle/hud/troop_tooltip.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class UIScalingSprite;

class DeployTroopTooltip : public Component {
 public:
  void Setup(const config::TroopTemplate& troop, const config::TechniqueTemplate& technique,
             int32_t techniqueLevel);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> header_, body_, levelLabel_;
  Handle<UIScalingSprite> abilityIcon_;
};

}  // namespace vorn
