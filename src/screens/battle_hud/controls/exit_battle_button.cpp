/*
 * Asks before the battle is left: a click opens a tooltip, and only its confirmation raises the
 * event.
 */
#include "screens/battle_hud/controls/exit_battle_button.h"

#include "engine/templates/component_class.h"
#include "ui/buttons/button_symbol.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {

void ExitBattleButton::OnCreated() {
  Object().GetOrAdd<ButtonSymbol>().AddOnClick(*this, [this] { Ask(); });
}

void ExitBattleButton::Ask() {
  auto* anchor = Object().Get<TooltipAnchor>();
  if (!anchor) return;
  anchor->ignoreContextForCta = true;
  anchor->ShowTooltip();
  Tooltip* tooltip = anchor->DisplayedTooltip();
  if (!tooltip) return;
  tooltip->SetTitle(titleText);
  // The tooltip may outlast the button, hence the handle.
  tooltip->ShowCta(confirmText, [button = Handle<ExitBattleButton>(this)] {
    if (button) button->Confirm();
  });
}

void ExitBattleButton::Confirm() {
  auto& button = Object().GetOrAdd<ButtonSymbol>();
  if (!button.IsClickable()) return;
  // Disabled before the event is raised, so that a second confirmation stops at the check above.
  button.Disable();
  confirmed.Raise();
}

REGISTER_COMPONENT(ExitBattleButton);

}  // namespace vorn
