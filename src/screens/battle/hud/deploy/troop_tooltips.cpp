/*
 * Builds a row of tooltips for a troop and opens or closes it as a small button is pressed and
 * released. Setup fills the row and subscribes to the button; OnPress then decides between a click
 * and a hold, while OnFrame closes an open row on a touch elsewhere or on escape.
 */
#include "screens/battle/hud/deploy/troop_tooltips.h"

#include "config/entities/techniques.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/ui_utils.h"
#include "model/army/power_cores/power_core.h"
#include "records/net/model.h"
#include "screens/army/power_cores/power_core_menu_item.h"
#include "screens/battle/hud/deploy/deploy_troop_tooltip.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/escape_key.h"

namespace vorn {

void TroopTooltips::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("row", row_);
  settings.Require("techniqueTooltip", techniqueTooltip_);
  settings.Require("powerCoreTooltip", powerCoreTooltip_);
  settings.Add("screenPadding", screenPadding_);
}

void TroopTooltips::Setup(const config::TroopTemplate* troop, const model::BattleTroopTO& record,
                          ButtonSymbol& button) {
  // The old tooltips go first, so that a repeated Setup doesn't add to them. Assigning the
  // subscription below likewise replaces the former one.
  SceneObjectUtils::DestroyChildrenImmediately(row_);
  onPressed_ = button.pressed.Subscribe([this](bool pressed) { OnPress(pressed); });
  // A null troop gives an empty list, so the loop never dereferences it.
  const TechniqueList techniques = troop ? GetTechniques(troop) : TechniqueList();
  button.Object().SetActive(!techniques.empty());
  for (const config::TechniqueTemplate* technique : techniques) {
    if (!technique) continue;
    auto* tip = UIUtils::AddChild(*row_, *techniqueTooltip_).Get<DeployTroopTooltip>();
    if (tip) tip->Setup(*troop, *technique, record.techniqueLevel);
  }
  // Both a level above 0 and an id are needed for a power core's tooltip, which stands after those
  // of the techniques.
  if (record.powerCoreLevel <= 0 || record.powerCoreTemplateId.empty()) return;
  const PowerCore core(Data(), record.powerCoreTemplateId, record.powerCoreLevel);
  auto* tip = UIUtils::AddChild(*row_, *powerCoreTooltip_).Get<PowerCoreMenuItem>();
  if (tip) tip->Populate(&core);
}

void TroopTooltips::OnPress(bool pressed) {
  isPressed_ = pressed;
  // On release the row stays open only after a click that began with it closed. So a first click
  // opens it, a second closes it, and a long hold closes it on letting go.
  if (!pressed) return Show(press_.IsClick() && !wasShown_);
  press_.Press();
  // Has to be read before Show(true), which would make it true for each press.
  wasShown_ = row_->IsActive();
  Show(true);
}

void TroopTooltips::OnFrame() {
  if (!row_->IsActive()) return;
  AwaitEscape(*this, [this] { Show(false); });
  // A pointer that goes down while the button is held doesn't close the row.
  if (!isPressed_ && Service<Input>().PointerDown()) Show(false);
}

void TroopTooltips::Show(bool shown) {
  SceneObjectUtils::SetActiveIfExists(row_, shown);
  if (shown) UIUtils::ClampWithinScreen(*row_, screenPadding_);
}

REGISTER_COMPONENT(TroopTooltips);

}  // namespace vorn
