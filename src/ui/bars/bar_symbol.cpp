/*
 * Keeps two values and a common cap, and turns them into fills and label texts. Changing a value,
 * the cap or the value's text ends in Draw(), which works everything out again from the fields. An
 * animation moves `value_` itself and redraws at each update, so Value() gives what is on the
 * screen.
 */
#include "ui/bars/bar_symbol.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/number_text.h"

namespace vorn {

void BarSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("fill", fill_);
  settings.Add("secondaryFill", secondaryFill_);
  settings.Add("title", title_);
  settings.Add("valueLabel", valueLabel_);
  settings.Add("secondaryValueLabel", secondaryValueLabel_);
  settings.Add("value", value_);
  settings.Add("secondaryValue", secondaryValue_);
  settings.Add("cap", cap_);
}

void BarSymbol::SetValue(float value, float cap) {
  // A tween left running would overwrite the new value at its next update.
  moving_.Kill();
  value_ = value;
  // SetCap() draws, so value and cap change in a single redraw.
  SetCap(cap > 0 ? cap : cap_);
}

void BarSymbol::SetSecondaryValue(float value, float cap) {
  secondaryValue_ = value;
  SetCap(cap > 0 ? cap : cap_);
}

void BarSymbol::SetCap(float cap) {
  cap_ = cap;
  Draw();
}

Tween BarSymbol::AnimateValue(float value, float seconds) {
  moving_.Kill();
  // Starts from the present `value_`, so an animation that replaces another goes on from where
  // that one stood.
  moving_ = TweenTo(*this, &BarSymbol::value_, value, seconds).OnUpdate([this] { Draw(); });
  return moving_;
}

void BarSymbol::SetTitle(std::string title) {
  if (title_) title_->SetText(std::move(title));
}

void BarSymbol::SetValueString(std::string text) {
  valueString_ = std::move(text);
  Draw();
}

Color BarSymbol::FillColor() const {
  return fill_->GetColor();
}

void BarSymbol::SetFillColor(Color color) {
  fill_->SetColor(color);
}

void BarSymbol::Draw() {
  DrawFill(fill_, value_);
  DrawFill(secondaryFill_, secondaryValue_);
  // Once a text has been set it wins over the number for good, even if it is empty.
  if (valueLabel_) valueLabel_->SetText(valueString_ ? *valueString_ : AddCommasToNumber(value_));
  if (secondaryValueLabel_) secondaryValueLabel_->SetText(AddCommasToNumber(secondaryValue_));
}

void BarSymbol::DrawFill(Sprite* fill, float value) const {
  if (!fill) return;
  // Without a cap the value itself is the share: 0.4 fills 40 percent. With a cap of 200, a value
  // of 50 fills a quarter, and 300 is held at full.
  const float share = cap_ > 0 ? value / cap_ : value;
  fill->SetFillAmount(share > 0 ? std::min(share, 1.0f) : 0);
  // An empty fill is hidden altogether, and comes back as soon as its share is above 0.
  fill->Object().SetActive(share > 0);
}

REGISTER_COMPONENT(BarSymbol);

}  // namespace vorn
