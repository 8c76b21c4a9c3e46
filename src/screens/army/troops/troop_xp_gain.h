// The experience that a troop has just earned, counting up to what it has now; see
// ui/parts/troop_xp.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
class ProgressBar;

class TroopXpGain : public Component {
 public:
  void Setup(const model::TroopExperienceEarnedTO& earned);  // once the user has been given it

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void UpdateProgress();

  Handle<PortraitPanelSymbol> portrait_;
  Handle<ProgressBar> xpProgress_;
  Handle<Label> xpLabel_;
  float increaseLerp_ = 0.2f;  // of what is left, in each frame

  int32_t xpCurrent_ = 0, xpTarget_ = 0, xpRequired_ = 0;
};

}  // namespace vorn
