/*
 * Asks before it leaves: a click, or Escape while neither a tooltip of this object nor a dialog is
 * open, shows the object's tooltip with a button in it. That button leads to the confirmation,
 * which disables this one before it raises the event.
 */
#include "screens/battle/hud/controls/exit_battle_button.h"

#include "engine/input/input.h"
#include "engine/templates/component_class.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/root_ui.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {

void ExitBattleButton::OnCreated() {
  Object().GetOrAdd<ButtonSymbol>().AddOnClick(*this, [this] { Ask(); });
}

// Late, for who aims a technique ends that first; and an open question ends itself.
void ExitBattleButton::OnLateFrame() {
  Input& input = Service<Input>();
  const auto* anchor = Object().Get<TooltipAnchor>();
  if (!input.KeyDown("Escape") || !anchor || anchor->DisplayedTooltip()) return;
  if (RootUI::Instance().HasDialog()) return;  // the key is for that
  input.ClaimKey("Escape");
  Ask();
}

void ExitBattleButton::Ask() {
  auto* anchor = Object().Get<TooltipAnchor>();
  if (!anchor) return;
  anchor->ignoreContextForCta = true;
  anchor->ShowTooltip();
  Tooltip* tooltip = anchor->DisplayedTooltip();
  if (!tooltip) return;
  tooltip->SetTitle(titleText);
  // The tooltip keeps this callback, so it holds a handle: if the button is gone by then, the
  // click does nothing.
  tooltip->ShowCta(confirmText, [button = Handle<ExitBattleButton>(this)] {
    if (button) button->Confirm();
  });
}

void ExitBattleButton::Confirm() {
  auto& button = Object().GetOrAdd<ButtonSymbol>();
  if (!button.IsClickable()) return;
  button.Disable();
  confirmed.Raise();
}

REGISTER_COMPONENT(ExitBattleButton);

}  // namespace vorn
