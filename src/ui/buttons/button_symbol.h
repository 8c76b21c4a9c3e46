// The button of every screen: ui/parts/button. A template wires it with onClick="BuyClicked", code
// with ResetOnClick; `clicked` is for companions, such as its sound, and outlasts a reset. A tap on
// one whose price a list has cut off only brings that into view, and one of a dialog that has
// closed does nothing.
#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/scene/handlers.h"
#include "engine/widgets/controls/button.h"
#include "foundation/math/color.h"

namespace vorn {

class Animator;
class Label;

class ButtonSymbol : public Button {
 public:
  enum class ButtonState { Normal, Over, Pressed, Disabled };

  // ---- Clicks. A handler ends with its owner, and so may capture it ----
  void AddOnClick(const Tracked& owner, std::function<void()> handler);
  void ResetOnClick(const Tracked& owner, std::function<void()> handler);  // instead of all others
  void ResetOnClick() { onClick_.Clear(); }
  Event<bool> pressed;  // down, and up again

  // ---- Whether it answers ----
  bool IsClickable() const;
  void SetClickable(bool clickable);
  void Enable() { SetClickable(true); }
  void Disable() { SetClickable(false); }
  void DisableUsingPressedState();  // as a chosen tab
  // It looks disabled but answers, so that the click can explain why. Enable() ends that.
  void EnableUsingDisabledState();
  Event<bool> enableChanged;

  // ---- Its look ----
  void SetState(ButtonState state);
  std::string Text() const;
  void SetText(std::string text);  // as it stands
  void SetKey(std::string key);    // translated, now and when the language changes

  void Declare(Settings& settings) override;

 protected:
  void OnCreated() override;

 private:
  template <class T>
  using ByState = std::array<T, 4>;

  void OnHover(bool over) override;
  void OnPress(bool down) override;
  void OnClick() override;
  void ShowLook(ButtonState state);

  Handlers<> onClick_;
  bool clickable_ = true;
  bool forceLookDisabled_ = false;
  bool hasLook_ = false;  // a screen may give it one before it is created

  Handle<Label> label_;
  ByState<std::optional<Color>> textColors_;
  Handle<SceneObject> whenPressed_, whenDisabled_;
  Handle<Animator> animator_;  // gets "Over" and "Pressed"
};

}  // namespace vorn
