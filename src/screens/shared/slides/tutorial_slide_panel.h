// One panel of a tutorial slide: a picture, a title and a text.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class UIScalingSprite;

// Each passage between two asterisks as `replacement` says, where it stands for "$1".
std::string ReplaceEmphasis(std::string_view text, std::string_view replacement);

class TutorialSlidePanel : public Component {
 public:
  void Setup(const config::TutorialSlideItem& item);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> title_, desc_;
  Handle<UIScalingSprite> picture_;
  std::string emphasisReplacement_ = "[E9A30E]$1[-]";
};

}  // namespace vorn
