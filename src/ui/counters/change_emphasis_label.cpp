/*
 * Writes a number into a label and, for an animated change, counts to it while the label's colour
 * and font size flash. The number redraws itself through Draw, and both flashes end at the look
 * that was saved on creation.
 */
#include "ui/counters/change_emphasis_label.h"

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/number_text.h"
#include "ui/labels/own_label.h"

namespace vorn {

void ChangeEmphasisLabel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("targetLabel", label_);
  settings.Add("highlightColor", highlightColor_);
  settings.Add("emphasisFontSize", emphasisFontSize_);
  settings.Add("inSeconds", emphasis_.inSeconds);
  settings.Add("holdSeconds", emphasis_.holdSeconds);
  settings.Add("outSeconds", emphasis_.outSeconds);
}

void ChangeEmphasisLabel::OnRead(Reading& /*reading*/) {
  BindOwnLabel(label_, *this);
}

void ChangeEmphasisLabel::OnCreated() {
  // Saved once, so that a change in the middle of a flash goes back to the true look and not to a
  // half-lit one.
  defaultColor_ = label_->GetColor();
  defaultFontSize_ = label_->FontSize();
}

void ChangeEmphasisLabel::SetValue(int32_t value, Animated animated) {
  // One that has never been shown doesn't yet know the look to go back to.
  if (animated == Animated::kNo || defaultFontSize_ == 0) return number_.Set(value);

  // The count draws only when the number changes, so going from 5 to 5 would otherwise leave the
  // label unwritten.
  Draw();
  // The count takes as long as the flash's rise, so the number arrives as the label reaches its
  // peak.
  number_.CountTo(value, emphasis_.inSeconds);
  emphasis_.Play(*label_, &Label::GetColor, &Label::SetColor, highlightColor_, defaultColor_);
  emphasis_.Play(*label_, &Label::FontSize, &Label::SetFontSize, emphasisFontSize_,
                 defaultFontSize_);
}

void ChangeEmphasisLabel::Draw() {
  label_->SetText(AddCommasToNumber(number_.Shown()));
}

REGISTER_COMPONENT(ChangeEmphasisLabel);

}  // namespace vorn
