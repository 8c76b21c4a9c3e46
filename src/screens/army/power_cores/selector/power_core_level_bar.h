// How far a power core is on its way to the next level and, while others are picked to be fused
// into it, how far they would bring it; see ui/army/power_cores/level_bar.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/tweens/tween.h"
#include "model/army/power_cores/power_core.h"

namespace vorn {

class BarSymbol;
class MaxLevelLabel;

class PowerCoreLevelBar : public Component {
 public:
  void Show(std::shared_ptr<const PowerCore> core);
  void Preview(const PowerCore::XPGain& gain);  // it counts up, half a second for each level

  void Declare(Settings& settings) override;

 private:
  float ShareOf(int32_t level, int32_t xp) const;
  float Level() const { return level_; }
  void SetLevel(float level);
  void ShowMaximum(bool isReached);

  Handle<BarSymbol> bar_;  // its second value is what would be
  Handle<MaxLevelLabel> levelLabel_, nextLevel_;
  Handle<SceneObject> maximum_;  // in the place of the next level, when that is the last

  std::shared_ptr<const PowerCore> core_;
  float level_ = 0;  // with the share of the next one
  Tween counting_;
};

}  // namespace vorn
