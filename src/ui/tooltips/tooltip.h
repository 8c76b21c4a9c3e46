// A few words beside a control, perhaps with a button. A TooltipAnchor opens and places it.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"
#include "model/requirements/base_predicate.h"

namespace vorn {

class ButtonSymbol;
class Label;

// Where it opens, and which of its edges is level with the control's. The last four are named for
// where the control is: a tooltip at BelowLeft stands above it. Auto opens towards the screen's
// middle.
enum class TooltipPosition {
  Auto,
  RightAndUp,
  LeftAndUp,
  RightAndDown,
  LeftAndDown,
  BelowLeft,
  BelowRight,
  AboveLeft,
  AboveRight
};
constexpr std::string_view NamesOf(TooltipPosition) {
  return "auto rightAndUp leftAndUp rightAndDown leftAndDown "
         "belowLeft belowRight aboveLeft aboveRight";
}

class Tooltip : public Component {
 public:
  void Setup(const config::TooltipConfig& record, bool allowCta);  // the button runs its actions
  void Setup(std::string title, PredicatePtr requirement, bool allowCta);  // or the remedy
  void SetUpTextDirectly(std::string title, std::string desc, std::string secondaryDesc = {});
  // After one of those.
  void SetTitle(std::string title);
  void ShowCta(std::string text, std::function<void()> action);

  void SetPosition(TooltipPosition position);  // shows the arrow that goes with it

  bool ignoreContextForCta = false;  // without it there is no button in a battle

  void Declare(Settings& settings) override;

 private:
  Handle<Label> title_, desc_, secondaryDesc_;
  Handle<ButtonSymbol> cta_;
  std::array<Handle<SceneObject>, 9> arrows_;  // by position
};

// Holds all tooltips, and closes them when the pointer is next released, or by Escape.
class TooltipOverlay : public Component {
 public:
  static TooltipOverlay* Show();  // the open one, or a new one; null if there is no template
  static bool IsOpen();

 private:
  void OnFrame() override;

  int32_t framesBeforeClosing_ = 2;  // so that the tap which opened it doesn't count
};

}  // namespace vorn
