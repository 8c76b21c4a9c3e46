// A value against a cap, as in ui/parts/bar; a second value, such as the next level's, may lie
// behind it. A fill is a sprite that is cut off, so its `fillDirection` makes a bar or a dial.
#pragma once

#include <optional>
#include <string>

#include "engine/scene/component.h"
#include "engine/tweens/tween.h"
#include "foundation/math/color.h"

namespace vorn {

class Label;
class Sprite;

class BarSymbol : public Component {
 public:
  float Value() const { return value_; }  // as drawn, also while it moves
  float SecondaryValue() const { return secondaryValue_; }
  float Cap() const { return cap_; }

  // A cap of 0 or less leaves the one that it has.
  void SetValue(float value, float cap = 0);
  void SetSecondaryValue(float value, float cap = 0);
  void SetCap(float cap);
  // The next value that is set ends it.
  Tween AnimateValue(float value, float seconds);

  void SetTitle(std::string title);
  // From now on the value's label shows this instead of the number.
  void SetValueString(std::string text);

  Color FillColor() const;
  void SetFillColor(Color color);

  void Declare(Settings& settings) override;
  void OnSettingsChanged() override { Draw(); }

 private:
  void OnCreated() override { Draw(); }
  void Draw();
  void DrawFill(Sprite* fill, float value) const;

  Handle<Sprite> fill_, secondaryFill_;
  Handle<Label> title_, valueLabel_, secondaryValueLabel_;
  float value_ = 0, secondaryValue_ = 0, cap_ = 0;

  std::optional<std::string> valueString_;
  Tween moving_;
};

}  // namespace vorn
