/*
 * Joins a counting number and a fixed total into one translated text, written anew whenever the
 * counted number changes.
 */
#include "ui/counters/number_of_number_counter.h"

#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"

namespace vorn {

NumberOfNumberCounter::NumberOfNumberCounter(Label* label, int32_t number, int32_t total)
    : label_(label), total_(total) {
  // Draws at once, which works because the label and the total are declared, and so set, before
  // number_.
  number_.Set(number);
}

Tween NumberOfNumberCounter::CountTo(int32_t number, float seconds) {
  return number_.CountTo(number, seconds, Ease::kInCirc);
}

void NumberOfNumberCounter::Draw() {
  // Without a label the count still runs, so the Tween handed to the caller is a real one.
  if (!label_) return;
  label_->SetText(Lang::Tran("number-of-number", {{"Numerator", AddCommasToNumber(number_.Shown())},
                                                  {"Denominator", AddCommasToNumber(total_)}}));
}

}  // namespace vorn
