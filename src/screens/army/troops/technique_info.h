// A technique as the menus tell of it: TroopTechniquePanel for a troop's, TechniqueInfo for a
// combiner's. See ui/parts/troop_technique and ui/army/combiners/technique.
#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
class UIScalingSprite;

std::string TechniqueLevelText(int64_t level);  // "Level 3"

class TroopTechniquePanel : public Component {
 public:
  // Without a technique it is hidden.
  void Setup(const config::TechniqueTemplate* technique, const config::TroopTemplate& troop,
             int32_t techniqueLevel);

  void Declare(Settings& settings) override;

 private:
  Handle<PortraitPanelSymbol> panel_;
};

class TechniqueInfo : public Component {
 public:
  void Setup(const config::TechniqueTemplate& technique, int32_t techniqueLevel,
             float damageMultiplier, bool greyedOut);

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void ToggleInfo();

  Handle<Label> title_, description_, levelLabel_;
  Handle<UIScalingSprite> picture_;
  Handle<SceneObject> toggleInfoTarget_;  // any later tap closes it again
  int32_t framesBeforeInfoCloses_ = 0;
};

}  // namespace vorn
