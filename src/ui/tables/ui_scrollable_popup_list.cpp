/*
 * Holds one chosen string out of several, and opens them as a drop-down with a row for each. Show
 * makes the plate, then its rows, its size and its place, in that order, as each step measures
 * what the last has made. Clicks on a row and the arrow keys both go through Select, which lights
 * the row and passes the item to SetValue, and that tells the listeners. The plate and its grid
 * are known only while the list is open: Close forgets both at once, even if the plate still has
 * to fade.
 */
#include "ui/tables/ui_scrollable_popup_list.h"

#include <algorithm>
#include <utility>

#include "engine/templates/settings.h"
#include "engine/tweens/tweeners.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/ui_utils.h"
#include "foundation/math/rounding.h"
#include "ui/buttons/button_symbol.h"
#include "ui/buttons/button_symbol_message.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

constexpr float kUnfoldSeconds = 0.15f, kHighlightSeconds = 0.1f;

}  // namespace

// One item of the open list.
class PopupListRow : public ButtonSymbol {
 public:
  void Declare(Settings& settings) override {
    ButtonSymbol::Declare(settings);
    settings.Require("caption", caption);
    settings.Require("highlight", highlight);
  }

  Handle<Label> caption;
  Handle<SceneObject> highlight;
};
REGISTER_COMPONENT(PopupListRow);

void UIScrollablePopupList::Declare(Settings& settings) {
  Control::Declare(settings);
  settings.Add("items", items_);
  settings.Add("value", value_);
  settings.Add("isLocalized", isLocalized_);
  settings.Add("valueLabel", valueLabel_);
  settings.Require("dropDown", dropDownTemplate_);
  settings.Add("opens", position_);
  settings.Add("openOn", openOn_);
  settings.Add("listHeight", listHeight_);
  settings.Add("isAnimated", isAnimated_);
  settings.Add("onChange", onChange_);
  settings.Action("Show", this, &UIScrollablePopupList::Show);
}

// ---- The choice ----

void UIScrollablePopupList::OnFirstFrame() {
  // A value from the settings goes through SetValue too, so that the label shows it and the
  // listeners hear of it.
  SetValue(value_ || items_.empty() ? value_ : items_.front());
}

void UIScrollablePopupList::SetItems(std::vector<std::string> items) {
  // The rows of an open list know their items by index, so they must not stay in use with other
  // items.
  Close();
  items_ = std::move(items);
}

// The value comes as a copy, since a listener may replace the items or the value while it runs. A
// listener that sets a value itself changes the value and the label, but starts no second round of
// telling. An empty choice is told to nobody.
void UIScrollablePopupList::SetValue(std::optional<std::string> value) {
  value_ = value;
  if (valueLabel_) ShowText(*valueLabel_, value.value_or(""));
  if (!value || std::exchange(telling_, true)) return;
  try {
    changed.Raise(*value);
    onChange_(*value);
  } catch (...) {
    // Left at true, this would silence every later choice.
    telling_ = false;
    throw;
  }
  telling_ = false;
}

// The first of equal items counts; -1 means no value, or one that isn't in the list.
int32_t UIScrollablePopupList::SelectedIndex() const {
  const auto found = value_ ? std::ranges::find(items_, *value_) : items_.end();
  return found == items_.end() ? -1 : static_cast<int32_t>(found - items_.begin());
}

void UIScrollablePopupList::ShowText(Label& label, const std::string& item) const {
  isLocalized_ && !item.empty() ? label.SetKey(item) : label.SetText(item);
}

void UIScrollablePopupList::Select(int32_t index) {
  // This also stops the arrow keys at both ends of the list.
  if (index < 0 || index >= std::ssize(items_)) return;
  // The row is lit first, as a listener of SetValue may close the list or replace its items.
  Highlight(index, false);
  SetValue(items_[index]);
}

void UIScrollablePopupList::Highlight(int32_t index, bool instant) {
  if (!rows_) return;
  const std::vector<PopupListRow*> rows = rows_->Cells<PopupListRow>();
  const float seconds = instant || !isAnimated_ ? 0 : kHighlightSeconds;
  // On opening, both calls get the same row, so the one towards 1 has to come last.
  TweenAlpha::Begin(*rows[std::exchange(highlighted_, index)]->highlight, seconds, 0);
  TweenAlpha::Begin(*rows[index]->highlight, seconds, 1);
}

// ---- Opening and closing ----

// Below the root, so that no panel round the list clips it.
void UIScrollablePopupList::Show() {
  const UiRoot* root = UiRoot::Of(Object());
  // Showing an open list closes it, so a second click on the control does too.
  if (IsOpen() || !IsActiveAndEnabled() || items_.empty() || !root) return Close();
  TouchRouter& router = Service<TouchRouter>();
  Rect beside = Transformed(OwnWidget().LocalRect(), SpaceBetween(Object(), &root->Object()));
  // Opened by a call while something else is selected, the list comes up at the pointer, which
  // counts as a rectangle without size.
  if (openOn_ == OpenOn::Manual && router.Selected() != &Object()) {
    const Vector2 touch = root->FromScreen(Service<Input>().PointerPosition(), root->Object());
    beside = {touch.x, touch.y, 0, 0};
  }
  router.Select(&Object());  // for the keys, and to hear of a touch elsewhere

  dropDown_ = &UIUtils::AddChild(root->Object(), *dropDownTemplate_);
  AsCell<Panel>(*dropDown_).SetDepth(OwnWidget().GetPanel()->Depth() + 1);
  rows_ = dropDown_->GetInChildren<QVUIGrid>();
  for (int32_t i = 0; i < std::ssize(items_); ++i) AddRow(i);
  Widget& plate = AsCell<Widget>(*dropDown_);
  SizeDropDown(plate, beside.width);
  PlaceDropDown(plate, beside);

  // A value that is no longer among the items is dropped, and the label goes empty. The first row
  // is then lit, but not chosen.
  if (SelectedIndex() < 0) SetValue(std::nullopt);
  // Set before Highlight, which looks up the row of the old index: that may come from a longer
  // list.
  highlighted_ = std::max(SelectedIndex(), 0);
  Highlight(highlighted_, true);
  rows_->ScrollToIndex(highlighted_, 0);

  if (!isAnimated_) return;
  plate.SetAlpha(0);
  dropDown_->SetLocalScale({1, 0.5f, 1});
  TweenAlpha::Begin(*dropDown_, kUnfoldSeconds, 1, Ease::kOutQuad);
  TweenScale::Begin(*dropDown_, kUnfoldSeconds, {1, 1, 1}, Ease::kOutQuad);
}

// It takes a click to choose: a press may be the beginning of a scroll.
void UIScrollablePopupList::AddRow(int32_t index) {
  auto& row = rows_->Add<PopupListRow>();
  ShowText(*row.caption, items_[index]);
  row.AddOnClick(*this, [this, index] {
    Select(index);
    Close();
  });
  auto& touches = row.Object().Add<ButtonSymbolMessage>();
  // Only the coming of a touch counts, not its leaving, so one row stays lit and the arrow keys go
  // on from there.
  const auto highlight = [this, index](bool on) {
    if (on) Highlight(index, false);
  };
  touches.hovered.Add(*this, highlight);
  touches.pressed.Add(*this, highlight);
}

// What is in a scroll view takes no room, so at first the plate is only as large as its trimmings.
void UIScrollablePopupList::SizeDropDown(Widget& plate, float leastWidth) const {
  Widget& column = AsCell<Widget>(*rows_->Cells().front()->Parent());
  const LayoutWishes stretched = column.Wishes();
  column.SetWishes({.place = Place::kTopLeft});
  const Vector2 size = column.Size() + plate.Size() - rows_->View()->ClipRect().Size();
  column.SetWishes(stretched);
  const float screenHeight = UiRoot::Of(Object())->ActiveHeight();
  // Without a height of its own, the list may grow as tall as the screen.
  const float most = listHeight_ > 0 ? std::min<float>(listHeight_, screenHeight) : screenHeight;
  plate.SetSize(RoundToInt(std::max(size.x, leastWidth)), RoundToInt(std::min(size.y, most)));
}

void UIScrollablePopupList::PlaceDropDown(Widget& plate, const Rect& beside) const {
  // Auto opens upwards if the middle of the control is below the root's origin: at y -200 above,
  // at 0 or 200 below.
  const bool above =
      position_ == Position::Auto ? beside.Center().y < 0 : position_ == Position::Above;
  // The pivot is on the edge next to the control, so the plate unfolds away from it.
  plate.SetPivot(above ? Pivot::kBottomLeft : Pivot::kTopLeft);
  plate.Object().SetLocalPosition({beside.x, above ? beside.Max().y : beside.y, 0});
  UIUtils::ClampWithinScreen(plate.Object(), 0);
}

void UIScrollablePopupList::Close() {
  // Cleared before anything else, so that a second Close does nothing and a new list can open
  // while this one fades.
  SceneObject* dropDown = std::exchange(dropDown_, nullptr);
  rows_ = nullptr;
  if (!dropDown) return;
  // A fading row could otherwise still be clicked.
  for (TouchArea* area : dropDown->GetAllInChildren<TouchArea>()) area->SetEnabled(false);
  if (!isAnimated_) return dropDown->Destroy();
  TweenAlpha::Begin(*dropDown, kUnfoldSeconds, 0, Ease::kOutQuad).whenFinished = [dropDown] {
    dropDown->Destroy();
  };
}

// ---- Touches and keys ----

void UIScrollablePopupList::OnClick() {
  if (openOn_ == OpenOn::ClickOrTap) Show();
}

void UIScrollablePopupList::OnDoubleClick() {
  if (openOn_ == OpenOn::DoubleClick) Show();
}

void UIScrollablePopupList::OnSelect(bool selected) {
  if (selected || !IsOpen()) return;
  TouchRouter& router = Service<TouchRouter>();
  // A touch on the drop-down takes the selection from the control, which takes it back to go on
  // hearing the keys. A touch elsewhere closes the list.
  const bool isInside = router.Selected() && router.Selected()->IsWithin(*dropDown_);
  isInside ? router.Select(&Object()) : Close();
}

void UIScrollablePopupList::OnKey(const KeyStroke& stroke) {
  if (!IsOpen()) return;
  if (stroke.key == "Escape") {
    Service<Input>().ClaimKey(stroke.key);  // or the dialog would close with it
    Close();
  } else if (stroke.key == "Down" || stroke.key == "Up") {
    // Each step is a choice that the listeners hear of, and the list stays open. One of them may
    // close it, hence the test of rows_ afterwards.
    Select(highlighted_ + (stroke.key == "Down" ? 1 : -1));
    if (rows_) rows_->ScrollToIndex(highlighted_);
  }
}

REGISTER_COMPONENT(UIScrollablePopupList);

}  // namespace vorn
