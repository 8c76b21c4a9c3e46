// The row over a troop's card that tells of its techniques and its power core, for as long as a
// small button on the card is held: ui/battle/troop_tooltips.
#pragma once

#include "engine/templates/object_template.h"
#include "records/forward.h"

namespace vorn {

class ButtonSymbol;

class TroopTooltips : public Component {
 public:
  // In place of what it has told before. `button` is hidden for a troop without techniques, or
  // null.
  void Setup(const config::TroopTemplate* troop, const model::BattleTroopTO& record,
             ButtonSymbol& button);

  void Declare(Settings& settings) override;

 private:
  void OnDisabled() override { Show(false); }
  void Show(bool shown);

  Handle<SceneObject> row_;
  Handle<const ObjectTemplate> techniqueTooltip_, powerCoreTooltip_;
  float screenPadding_ = 8;  // [units]

  Subscription onPressed_;
};

}  // namespace vorn
