// The row over a troop's card that tells of its techniques and its power core. A click on a small
// button of the card opens it until the next touch; who holds that sees it for as long:
// ui/battle/hud/troop_tooltips.
#pragma once

#include "engine/templates/object_template.h"
#include "records/forward.h"
#include "screens/battle/hud/controls/click_or_hold.h"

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
  void OnFrame() override;
  void OnDisabled() override { Show(false); }
  void OnPress(bool pressed);
  void Show(bool shown);

  Handle<SceneObject> row_;
  Handle<const ObjectTemplate> techniqueTooltip_, powerCoreTooltip_;
  float screenPadding_ = 8;  // [units]

  Subscription onPressed_;
  ClickOrHold press_;
  bool isPressed_ = false, wasShown_ = false;
};

}  // namespace vorn
