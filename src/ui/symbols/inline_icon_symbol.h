// A text, an icon and a text on one line; see ui/parts/inline_icon. Its row places them, and what
// is empty takes no room.
#pragma once

#include <string>

#include "engine/scene/component.h"

namespace vorn {

class Label;
class Sprite;

class InlineIconSymbol : public Component {
 public:
  void Set(std::string leftText, std::string spriteName, std::string rightText);
  void Set(std::string spriteName, std::string rightText);

  void SetLeftText(std::string text);
  void SetIcon(std::string spriteName);
  void SetRightText(std::string text);

  Sprite* Icon() const;  // to load a picture into; null if it has none

  void Declare(Settings& settings) override;

 private:
  Handle<Label> leftLabel_, rightLabel_;
  Handle<Sprite> icon_;
};

}  // namespace vorn
