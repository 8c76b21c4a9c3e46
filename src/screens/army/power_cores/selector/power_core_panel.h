// Beside the power cores to choose from: the one that the player looks at, who carries it, and what
// can be done with it. While others are picked to be fused into it, it tells what they would bring.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "screens/army/power_cores/selector/power_core_choice.h"

namespace vorn {

class MultiCostButton;
class PowerCoreLevelBar;
class PowerCoreMenuItem;
class PowerCoreOwnerPanel;
class RequirementSymbol;
class SimpleStatBarSymbol;

class PowerCorePanel : public Component {
 public:
  void Show(const PowerCoreChoice& choice);

  void Declare(Settings& settings) override;

 private:
  void ShowCore(const std::shared_ptr<PowerCore>& core);
  void ShowFusion(const PowerCoreChoice& choice);
  void ShowOffer(const PowerCoreChoice& choice);

  std::vector<Handle<SceneObject>> hideIfNoPowerCores_;
  Handle<SceneObject> nothing_;  // says so, in the place of those
  Handle<PowerCoreMenuItem> details_;
  Handle<PowerCoreOwnerPanel> coreOwner_;
  Handle<PowerCoreLevelBar> levelBar_;
  std::vector<Handle<SimpleStatBarSymbol>> statBars_;
  Handle<SceneObject> description_;  // in the place of those
  std::vector<Handle<SceneObject>> whileFusing_;
  Handle<SceneObject> fusionDisabledButton_;  // leads there
  Handle<RequirementSymbol> comingSoon_;      // around the button
  Handle<MultiCostButton> actionButton_;
  Handle<SceneObject> atBuilding_;  // in its place: a building is given its core where it stands

  std::shared_ptr<PowerCore> core_;
  int32_t level_ = 0;           // of it, when it was shown
  int64_t expirationTime_ = 0;  // likewise: it begins to burn down with its first carrier
};

}  // namespace vorn
