/*
 * Adds looks, click handlers and a disabled state to the basic button. Touches come in through
 * OnHover(), OnPress() and OnClick(), which ignore them unless the button is clickable. SetState()
 * passes a state on to the look, the base class and the animator, while ShowLook() changes only
 * the label's colour and the extra objects. `clickable_` and `forceLookDisabled_` are separate, so
 * a button can look disabled and still answer.
 */
#include "ui/buttons/button_symbol.h"

#include <algorithm>
#include <utility>

#include "engine/motion/animator.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_area.h"
#include "ui/dialogs/qv_base_dialog.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {
namespace {

// Whether a list has cut off a price on the button, and moves to show it.
bool BringPriceIntoView(const SceneObject& button) {
  // Differences of up to half a unit count as rounding, not as a cut.
  constexpr float kRounding = 0.5f;
  auto* list = button.GetInParents<ScrollView>();
  if (!list) return false;
  const auto isCut = [list](const ResourceAmountSymbol* price) {
    const Rect whole = WidgetBounds(price->Object(), list->Object());
    const Vector2 hidden = whole.Size() - Intersection(whole, list->ClipRect()).Size();
    return hidden.x > kRounding || hidden.y > kRounding;
  };
  // The list is asked to move only if a price is cut. If it gives false, the tap goes through as a
  // normal click.
  return std::ranges::any_of(button.GetAllInChildren<ResourceAmountSymbol>(), isCut) &&
         list->Reveal(button);
}

}  // namespace

void ButtonSymbol::Declare(Settings& settings) {
  Button::Declare(settings);
  settings.Add("clickable", clickable_);
  settings.Add("label", label_);
  settings.Add("overText", textColors_[1]);
  settings.Add("pressedText", textColors_[2]);
  settings.Add("disabledText", textColors_[3]);
  settings.Add("whenPressed", whenPressed_);
  settings.Add("whenDisabled", whenDisabled_);
  settings.Add("animator", animator_);
}

void ButtonSymbol::OnCreated() {
  Button::OnCreated();
  // Only the disabled look needs showing here, and a look that a screen has already given is left
  // alone.
  if (!clickable_ && !hasLook_) ShowLook(ButtonState::Disabled);
}

// ---- Clicks ----

void ButtonSymbol::AddOnClick(const Tracked& owner, std::function<void()> handler) {
  onClick_.Add(owner, std::move(handler));
}

void ButtonSymbol::ResetOnClick(const Tracked& owner, std::function<void()> handler) {
  onClick_.Reset(owner, std::move(handler));
}

void ButtonSymbol::OnHover(bool over) {
  if (IsClickable()) SetState(over ? ButtonState::Over : ButtonState::Normal);
}

void ButtonSymbol::OnPress(bool down) {
  if (!IsClickable()) return;
  SetState(down ? ButtonState::Pressed : ButtonState::Normal);
  pressed.Raise(down);
}

void ButtonSymbol::OnClick() {
  const auto* dialog = Object().GetInParents<QVBaseDialog>();
  if (dialog && dialog->IsClosed()) return;  // it fades for a while
  // The order matters: BringPriceIntoView() can scroll the list, which a button that doesn't
  // answer mustn't do.
  if (!IsClickable() || BringPriceIntoView(Object())) return;
  onClick_.Raise();
  Button::OnClick();
}

// ---- Whether it answers ----

bool ButtonSymbol::IsClickable() const {
  const TouchArea* area = Object().Get<TouchArea>();
  return clickable_ && area && area->IsEnabled();
}

void ButtonSymbol::SetClickable(bool clickable) {
  // After EnableUsingDisabledState() `clickable_` is already true, so the second half is what
  // makes Enable() count as a change and restore the normal look.
  const bool changed =
      std::exchange(clickable_, clickable) != clickable || (clickable && forceLookDisabled_);
  // Cleared only after `changed` has read it.
  forceLookDisabled_ = false;
  // Disabling a disabled button goes on, without an event, so that a pressed look from
  // DisableUsingPressedState() gives way to the disabled one.
  if (!changed && clickable) return;
  // Calls the base class directly, as the overrides here return early once the button isn't
  // clickable.
  Button::OnHover(false);
  Button::OnPress(false);
  ShowLook(clickable ? ButtonState::Normal : ButtonState::Disabled);
  if (changed) enableChanged.Raise(clickable);
}

void ButtonSymbol::DisableUsingPressedState() {
  Disable();
  // Follows Disable(), which shows the disabled look and would otherwise replace this one.
  SetState(ButtonState::Pressed);
}

void ButtonSymbol::EnableUsingDisabledState() {
  // A second call would let Enable() end the forced look and raise the events over again.
  if (forceLookDisabled_) return;
  Enable();
  ShowLook(ButtonState::Disabled);
  enableChanged.Raise(false);
  // Set last, because Enable() clears it. Listeners of a button that was disabled hear true and
  // then false.
  forceLookDisabled_ = true;
}

// ---- Its look ----

void ButtonSymbol::SetState(ButtonState state) {
  // While the disabled look is forced, hovering and pressing still reach the base class and the
  // animator.
  if (!forceLookDisabled_) ShowLook(state);
  Button::OnHover(state == ButtonState::Over);
  Button::OnPress(state == ButtonState::Pressed);
  if (!animator_) return;
  animator_->SetBool("Over", state == ButtonState::Over);
  animator_->SetBool("Pressed", state == ButtonState::Pressed);
}

void ButtonSymbol::ShowLook(ButtonState state) {
  hasLook_ = true;
  const auto index = static_cast<size_t>(state);
  // A button without colours of its own leaves its label's to the screen.
  if (label_ && (textColors_[1] || textColors_[2] || textColors_[3])) {
    // The label's own colour is taken as the normal one the first time, before any other replaces
    // it. States without a colour fall back to it: with only `disabledText` set, Over and Pressed
    // look like Normal.
    if (!textColors_[0]) textColors_[0] = label_->GetColor();
    label_->SetColor(textColors_[index].value_or(*textColors_[0]));
  }
  SceneObjectUtils::SetActiveIfExists(whenPressed_, state == ButtonState::Pressed);
  SceneObjectUtils::SetActiveIfExists(whenDisabled_, state == ButtonState::Disabled);
}

std::string ButtonSymbol::Text() const {
  return label_ ? label_->Text() : std::string();
}

void ButtonSymbol::SetText(std::string text) {
  if (label_) label_->SetText(std::move(text));
}

void ButtonSymbol::SetKey(std::string key) {
  if (label_) label_->SetKey(std::move(key));
}

REGISTER_COMPONENT(ButtonSymbol);

}  // namespace vorn
