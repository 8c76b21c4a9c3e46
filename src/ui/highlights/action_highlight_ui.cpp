/*
 * Shows an arrow at a control while the highlights manager's active highlight matches its key.
 * Changes of the active highlight, the first frame and a new key all lead to UpdateHighlight(),
 * which works out the state afresh. SetHighlighted() acts on a change alone, making or removing
 * the arrow and letting taps on it count for the control. The manager may be absent, and then
 * nothing is highlighted.
 */
#include "ui/highlights/action_highlight_ui.h"

#include "engine/templates/settings.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/widget.h"
#include "ui/highlights/action_highlight_overlay.h"
#include "ui/highlights/highlights_manager.h"

namespace vorn {

void ActionHighlightUi::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("highlightKey", key_);
  settings.Add("highlightTarget", target_);
  settings.Add("highlightOffset", offset_);
  settings.Add("highlightTurn", turn_);
  settings.Add("highlightType", type_);
  settings.Add("allowOverride", allowOverride);
}

void ActionHighlightUi::OnCreated() {
  HighlightsManager* highlights = HighlightsManager::Find();
  // Without a manager at this moment the control never listens for changes; later calls look for
  // one again, but add no listeners.
  if (!highlights) return;
  Listen(highlights->activeHighlightChanged, [this] { UpdateHighlight(); });
  Listen(highlights->activateUI, [this](const std::string& key, bool show) {
    if (key == key_) Object().SetActive(show);
  });
}

void ActionHighlightUi::OnFirstFrame() {
  // Must come before UpdateHighlight(), which keeps the highlight off until this is set.
  started_ = true;
  if (HighlightsManager* highlights = HighlightsManager::Find())
    highlights->RegisterHighlight(*this);
  if (key_.empty()) {
    const SceneObject* parent = Object().Parent();
    // A control without a key is named after its place: "BuyButton" under "Shop" becomes
    // "Shop/BuyButton". Renaming either object therefore changes the key it answers to.
    key_ = parent ? parent->name + "/" + Object().name : Object().name;
  }
  UpdateHighlight();
}

void ActionHighlightUi::SetHighlightKey(std::string key) {
  if (key == key_) return;
  key_ = std::move(key);
  if (HighlightsManager* highlights = HighlightsManager::Find())
    highlights->RegisterHighlight(*this);
  UpdateHighlight();
}

void ActionHighlightUi::UpdateHighlight() {
  const HighlightsManager* highlights = HighlightsManager::Find();
  SetHighlighted(started_ && IsActiveAndEnabled() && highlights && highlights->MatchesKey(key_));
}

void ActionHighlightUi::SetHighlighted(bool highlighted) {
  // highlighted_ changes even if no arrow can be made, so a failed one isn't tried again until the
  // highlight has gone off and come back.
  if (std::exchange(highlighted_, highlighted) == highlighted) return;
  if (ActionHighlightOverlay* arrow = std::exchange(arrow_, nullptr)) arrow->Hide();
  if (highlighted && type_ != ActionHighlightType::Disabled) {
    arrow_ = ActionHighlightOverlay::CreateForUi(Target(), offset_);
    if (!arrow_) return;
    arrow_->canRotate = type_ == ActionHighlightType::RotatingArrow;
    // For a rotating arrow this lasts until its own late frame turns it, which happens anywhere
    // but at the middle.
    arrow_->Object().SetLocalRotation(Euler(0, 0, -turn_));
    // Who taps the arrow means the control.
    if (auto* area = Object().GetInChildren<TouchArea>(Inactive::kInclude)) {
      // Captures a copy of arrow_ and not the control, so the test keeps to the arrow it was made
      // for.
      area->isShownAt = [arrow = arrow_](Vector2 pixel) { return arrow && arrow->IsHitAt(pixel); };
    }
  }
}

SceneObject& ActionHighlightUi::Target() const {
  return target_ ? *target_ : Object();
}

Vector3 ActionHighlightUi::GetWorldPosition() const {
  const SceneObject& target = Target();
  const Vector3 scale = target.Scale();
  // The offset grows and shrinks with the target: 10 across at a scale of 0.5 moves the point by
  // 5. Depth is left as it is.
  return target.Position() + Vector3{offset_.x * scale.x, offset_.y * scale.y, 0};
}

void VornButton::Declare(Settings& settings) {
  // Keeps the highlight settings available to a button's template beside its background.
  ActionHighlightUi::Declare(settings);
  settings.Add("background", background);
}

REGISTER_COMPONENT(ActionHighlightUi);
REGISTER_COMPONENT(VornButton);

}  // namespace vorn
