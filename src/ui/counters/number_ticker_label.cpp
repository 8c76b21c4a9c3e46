/*
 * Counts a label to its new value, flashes the difference in a second label and picks a colour
 * from the share of a desired value reached so far. Each step of the count goes through Draw, so
 * the colour moves along with the number.
 */
#include "ui/counters/number_ticker_label.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/number_text.h"
#include "ui/labels/own_label.h"

namespace vorn {

void NumberTickerLabel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("targetLabel", label_);
  settings.Add("accompanyingLabel", accompanyingLabel_);
  settings.Add("colourRange", colourRange_);
  settings.Add("valueRange", valueRange_);
  settings.Add("tickingUpSeconds", tickingUpSeconds_);
  settings.Add("fadeInSeconds", changeFade_.inSeconds);
  settings.Add("staySeconds", changeFade_.holdSeconds);
  settings.Add("fadeOutSeconds", changeFade_.outSeconds);
}

void NumberTickerLabel::OnRead(Reading& /*reading*/) {
  BindOwnLabel(label_, *this);
  if (accompanyingLabel_) accompanyingLabel_->SetAlpha(0);
}

void NumberTickerLabel::SetValue(int32_t value, Animated animated) {
  if (animated == Animated::kNo) return number_.Set(value);

  // Measured from the number on show, not the last goal: a count to 150 stopped at 130 by a new
  // value of 160 shows +30. In 64 bits, since two 32-bit values can lie further apart than 32 bits
  // hold.
  const int64_t change = int64_t{value} - number_.Shown();
  // Brings in a desired value set since the last drawing, even if the number itself stays the
  // same.
  Draw();
  number_.CountTo(value, tickingUpSeconds_, Ease::kLinear);
  if (!accompanyingLabel_ || change == 0) return;
  accompanyingLabel_->SetText((change > 0 ? "+" : "") + AddCommasToLong(change));
  changeFade_.Play(*accompanyingLabel_, &Label::Alpha, &Label::SetAlpha, 1.0f, 0.0f);
}

void NumberTickerLabel::Draw() {
  label_->SetText(AddCommasToNumber(number_.Shown()));
  // Keeps the division below from a zero, and ColourFor from an empty list, where size() - 1 would
  // wrap round.
  if (desiredValue_ < 1 || colourRange_.empty()) return;
  label_->SetColor(ColourFor(static_cast<float>(number_.Shown()) / desiredValue_));
}

// With shares 0.5 and 1 and three colours, 0.4 gets the first, 0.5 the second and 1.2 the third.
// Shares beyond the last colour are not looked at.
Color NumberTickerLabel::ColourFor(float shareOfDesired) const {
  const size_t last = std::min(colourRange_.size() - 1, valueRange_.size());
  size_t index = 0;
  while (index < last && shareOfDesired >= valueRange_[index]) ++index;
  return colourRange_[index];
}

REGISTER_COMPONENT(NumberTickerLabel);

}  // namespace vorn
