// Where a troop that the player lacks may come from, ui/army/troops/page/sources: the crystals that
// may hold it, and the campaign that ends with it.
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class UIScalingSprite;

class TroopSources : public Component {
 public:
  void SetTroop(const config::TroopTemplate& troop);

  void Declare(Settings& settings) override;

 private:
  std::vector<Handle<UIScalingSprite>> crystalPortraits_;
  Handle<Label> crystalLabel_;  // the first one's name
  Handle<Label> infoLabel_;
};

}  // namespace vorn
