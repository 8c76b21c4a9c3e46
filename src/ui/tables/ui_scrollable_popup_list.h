// A drop-down list of texts, which scrolls when it is long:
//
//   <use id="sorting" template="ui/parts/drop_down" items="by-name, by-level" isLocalized="true"
//        onChange="SortingChanged"/>
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/templates/action_call.h"
#include "engine/templates/object_template.h"
#include "engine/widgets/touch/control.h"

namespace vorn {

class Label;
class QVUIGrid;

class UIScrollablePopupList : public Control {
 public:
  enum class Position { Auto, Above, Below };
  friend constexpr std::string_view NamesOf(Position) { return "auto above below"; }
  enum class OpenOn { ClickOrTap, DoubleClick, Manual };
  friend constexpr std::string_view NamesOf(OpenOn) { return "clickOrTap doubleClick manual"; }

  const std::vector<std::string>& Items() const { return items_; }
  void SetItems(std::vector<std::string> items);  // it closes; the value stays

  // ---- The choice. Without one, its first frame takes the first item ----
  const std::optional<std::string>& Value() const { return value_; }
  void SetValue(std::optional<std::string> value);
  int32_t SelectedIndex() const;  // among the items, or -1: to look up what goes with the text
  // At every setting of a text, also of the same one, except from one of these handlers.
  Event<const std::string&> changed;

  bool IsOpen() const { return dropDown_ != nullptr; }
  void Show();  // one that is open, or has no items, closes instead
  void Close();

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnDisabled() override { Close(); }
  void OnClick() override;
  void OnDoubleClick() override;
  void OnSelect(bool selected) override;
  void OnKey(const KeyStroke& stroke) override;

  void ShowText(Label& label, const std::string& item) const;
  void AddRow(int32_t index);
  void SizeDropDown(Widget& plate, float leastWidth) const;
  void PlaceDropDown(Widget& plate, const Rect& beside) const;
  void Highlight(int32_t index, bool instant);
  void Select(int32_t index);

  std::vector<std::string> items_;
  bool isLocalized_ = false;  // the items are keys
  Handle<Label> valueLabel_;
  Handle<const ObjectTemplate> dropDownTemplate_;  // a box with a panel and a QVUIGrid that scrolls
  Position position_ = Position::Auto;
  OpenOn openOn_ = OpenOn::ClickOrTap;
  int32_t listHeight_ = 200;  // [units] at most; 0 for as high as its items
  bool isAnimated_ = true;
  ActionCall onChange_;

  std::optional<std::string> value_;
  bool telling_ = false;
  Handle<SceneObject> dropDown_;
  Handle<QVUIGrid> rows_;
  int32_t highlighted_ = 0;
};

}  // namespace vorn
