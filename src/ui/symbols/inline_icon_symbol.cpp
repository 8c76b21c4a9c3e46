/*
 * Fills a line of text, icon and text, each part on its own or all at once. Both forms of Set go
 * through the three setters, and an empty sprite name hides the icon.
 */
#include "ui/symbols/inline_icon_symbol.h"

#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void InlineIconSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("leftLabel", leftLabel_);
  settings.Add("icon", icon_);
  settings.Add("rightLabel", rightLabel_);
}

void InlineIconSymbol::Set(std::string leftText, std::string spriteName, std::string rightText) {
  SetLeftText(std::move(leftText));
  SetIcon(std::move(spriteName));
  SetRightText(std::move(rightText));
}

// Empties the left text too, so that none stays from an earlier use.
void InlineIconSymbol::Set(std::string spriteName, std::string rightText) {
  Set({}, std::move(spriteName), std::move(rightText));
}

void InlineIconSymbol::SetLeftText(std::string text) {
  PopulateUtil::Activate(leftLabel_, std::move(text));
}

void InlineIconSymbol::SetIcon(std::string spriteName) {
  if (!icon_) return;
  // Asked before the name is moved away in the next line.
  icon_->Object().SetActive(!spriteName.empty());
  icon_->SetSprite(std::move(spriteName));
}

void InlineIconSymbol::SetRightText(std::string text) {
  PopulateUtil::Activate(rightLabel_, std::move(text));
}

Sprite* InlineIconSymbol::Icon() const {
  return icon_;
}

REGISTER_COMPONENT(InlineIconSymbol);

}  // namespace vorn
