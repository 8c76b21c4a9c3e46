// A troop at one of its levels, with its experience in a bar. Any of its parts may be left out.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class BarSymbol;
class Label;
class TroopStarComponent;

class XPPanel : public Component {
 public:
  void SetTroopTemplate(const config::TroopTemplate& troop);
  void SetNextLevel(int32_t level);
  // The second value is where the count will stop.
  void SetNewXP(int32_t value, int32_t required, int32_t maxValue);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> nameLabel_, currentLevel_, nextLevel_, xpLabel_, powerLevel_;
  Handle<TroopStarComponent> stars_;
  Handle<BarSymbol> progressBar_;
};

}  // namespace vorn
