// A troop's weapon on a card. Each stage in the workshop gives it a better one.
#pragma once

#include <string>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class UIScalingSprite;

std::string GetWeaponStageText(const config::TroopTemplate& troop);  // "Stage 2"

// The asset "weapon-CLASS-STAGE", for the weapon that it has at that level.
void LoadWeaponInto(UIScalingSprite* sprite, const config::TroopTemplate& troop);

class WeaponInfo : public Component {
 public:
  void Setup(const config::TroopTemplate& troop);

  void Declare(Settings& settings) override;

 private:
  Handle<UIScalingSprite> picture_;
  Handle<Label> stageLabel_, description_;
  Handle<SceneObject> canBeBetter_;
};

}  // namespace vorn
