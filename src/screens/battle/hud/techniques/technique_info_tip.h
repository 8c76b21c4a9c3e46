// Tells of the technique that is being aimed, and of the troop whose it is.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
class Sprite;
class TileEntity;
class UIScalingSprite;

class TechniqueInfoTip : public Component {
 public:
  void SetTroopTechnique(const TileEntity& troop, const config::TechniqueTemplate& technique,
                         int32_t techniqueLevel);

  void Declare(Settings& settings) override;

 private:
  void SetTroop(const config::TroopTemplate& troop);

  Handle<PortraitPanelSymbol> techniquePanel_;  // its icon, its name and its description
  Handle<Label> costLabel_, troopName_, troopLevel_, troopClass_;
  Handle<UIScalingSprite> troopPicture_;
  Handle<Sprite> troopClassIcon_;

  const config::TroopTemplate* troop_ = nullptr;
  const config::TechniqueTemplate* technique_ = nullptr;
};

}  // namespace vorn
