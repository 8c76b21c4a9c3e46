/*
 * Searches a tree of widgets for visible mistakes and returns one line of text for each, led by
 * the path of its object. FlawFinder settles the layout first, since its checks read finished
 * rectangles. It then goes through sprites, labels, controls and touch areas, keeping the sprites
 * and texts it has passed for the tests of overlap. Rectangles are brought into one space and cut
 * by the clipping panels before they are compared.
 */
#include "engine/widgets/flaws.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/widgets/bounds.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/panels/draw_order.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/control.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/ui_root.h"

namespace vorn {
namespace {

constexpr float kFaintest = 0.05f;
constexpr float kSlack = 1;  // [units]

bool IsSeen(const Widget& widget) {
  // The two alphas multiply: 0.2 and 0.2 make 0.04, which counts as unseen.
  return widget.IsActiveAndEnabled() && widget.FinalAlpha() * widget.GetColor().a >= kFaintest;
}

// What lies below the usual depth follows a scene, wherever that takes it.
bool FollowsScene(const Component& component) {
  const Panel* panel = component.Object().GetInParents<Panel>();
  return panel && panel->Depth() < 0;
}

// Allows one unit for rounding in each direction.
bool JutsOut(const Rect& rect, const Rect& frame) {
  const Rect kept = Intersection(rect, frame);
  return kept.width < rect.width - kSlack || kept.height < rect.height - kSlack;
}

// All rectangles are in the space of the screen's root.
class FlawFinder {
 public:
  // Without a root there is no screen to compare with: the checks of controls and frames do
  // nothing, and rectangles are in the space of the tree.
  explicit FlawFinder(const SceneObject& tree) : tree_(tree), root_(UiRoot::Of(tree)) {}

  std::vector<std::string> Find() {
    Layout::SettleSubtree(tree_);
    for (const Sprite* sprite : tree_.GetAllInChildren<Sprite>()) {
      if (!IsSeen(*sprite)) continue;
      if (sprite->LacksSprite())
        Report(*sprite, fmt::format("no sprite \"{}\"", sprite->SpriteName()));
      // Must be complete before the labels are checked, as IsPlateBetween looks through these.
      if (sprite->Data()) sprites_.push_back(sprite);
    }
    for (const Label* label : tree_.GetAllInChildren<Label>()) {
      if (IsSeen(*label) && !label->Text().empty()) CheckText(*label);
    }
    for (const Control* control : tree_.GetAllInChildren<Control>()) {
      if (control->IsEnabled() && !FollowsScene(*control)) CheckControl(*control);
    }
    for (const TouchArea* area : tree_.GetAllInChildren<TouchArea>()) {
      if (area->IsEnabled() && !FollowsScene(*area)) CheckFrame(*area);
    }
    return std::move(flaws_);
  }

 private:
  struct ShownText {
    const Label* label;
    Rect rect;
  };

  void Report(const Component& where, std::string_view what) {
    flaws_.push_back(fmt::format("{}: {}", where.Object().Path(), what));
  }
  void ReportText(const Label& label, std::string_view what) {
    Report(label, fmt::format("\"{}\" {}", StripMarkup(label.Text()), what));
  }

  Rect OnScreen(const Component& owner, const Rect& rect) const {
    return Transformed(rect, SpaceBetween(owner.Object(), root_ ? &root_->Object() : &tree_));
  }

  // What the panels leave of it.
  Rect Unclipped(const Component& owner, Rect rect) const {
    // Goes through the nearest panel and those around it, since each one that clips takes its
    // share.
    for (auto* panel = owner.Object().GetInParents<Panel>(); panel; panel = panel->ParentPanel()) {
      if (panel->Clips()) rect = Intersection(rect, OnScreen(*panel, panel->ClipRect()));
    }
    return rect;
  }

  bool IsOffScreen(const Rect& rect) const {
    // An empty rectangle is one that panels hide entirely, which is no fault of its place.
    return root_ && !rect.IsEmpty() && JutsOut(rect, root_->LocalRect());
  }

  void CheckText(const Label& label) {
    const TextLayout& text = label.Fitted();
    if (label.LacksTranslation()) ReportText(label, "has no translation");
    if (text.FontSize() < TextLayout::kSmallestReadable)
      ReportText(label, fmt::format("has the size {}", text.FontSize()));
    // Glyph 0 stands for a character that the font lacks. Letters without a face are passed over.
    if (std::ranges::any_of(text.Letters(), [](const TextLayout::Letter& letter) {
          return letter.glyph.face && letter.glyph.shape.index == 0;
        })) {
      ReportText(label, "has a character that its font lacks");
    }
    // Without the room that lines keep above and below their letters.
    const float leading = (text.LineHeight() - text.FontSize() * 0.8f) / 2;
    const Rect letters = Inset(label.TextRect(), {0, leading, 0, leading});
    const Rect shown = Unclipped(label, OnScreen(label, letters));
    const bool isPlaced = !FollowsScene(label);
    const bool lacksRoom = text.IsCut() && label.ObeysTags();  // players' names have any length
    if (lacksRoom || JutsOut(letters, label.LocalRect()) || (isPlaced && IsOffScreen(shown))) {
      ReportText(label, "is cut off");
    }
    // A text that follows the scene is neither compared with others nor remembered, as its place
    // changes with the scene.
    if (!isPlaced) return;
    // Compares only with earlier labels, so a pair is reported once, under the later one.
    for (const ShownText& other : texts_) {
      const Rect both = Intersection(shown, other.rect);
      if (both.width > kSlack && both.height > kSlack &&
          !IsPlateBetween(label, *other.label, both)) {
        ReportText(label, fmt::format("overlaps \"{}\"", StripMarkup(other.label->Text())));
      }
    }
    texts_.push_back({&label, shown});
  }

  // What a clipping panel hides of it can be scrolled to, and so can what something hides that lies
  // over the panel's edge.
  void CheckControl(const Control& control) {
    const SceneObject& object = control.Object();
    const TouchArea* area = object.Get<TouchArea>();
    if (!root_ || !area || !area->IsEnabled() || FinalAlphaOf(object) < kFaintest) return;
    const Rect whole = OnScreen(control, object.Get<Widget>()->LocalRect());
    const Rect shown = Unclipped(control, whole);
    if (shown.IsEmpty()) return;
    if (IsOffScreen(shown)) return Report(control, "the control is off the screen");
    // Only a control that shows whole, within the slack, is tested for covers.
    if (JutsOut(whole, shown)) return;
    if (!JutsOut(root_->LocalRect(), shown)) return;  // a veil is meant to lie behind things
    // Covers are looked for at this one point, so a control that is hidden only at its edges isn't
    // reported.
    const Vector2 middle = root_->ToScreen(shown.Center(), root_->Object());
    for (const TouchArea* other : root_->Object().GetAllInChildren<TouchArea>()) {
      const SceneObject& cover = other->Object();
      // What lies inside the control belongs to it and doesn't cover it. The search for a veil
      // comes last, as it goes through the touch areas again.
      if (other->IsEnabled() && !cover.IsWithin(object) && other->IsHitAt(middle) &&
          IsDrawnOver(cover, object) && !IsVeiled(control)) {
        return Report(control, "the control is covered by " + cover.Path());
      }
    }
  }

  // A veil may be larger than the screen, and hides nothing by that.
  void CheckFrame(const TouchArea& frame) {
    // Controls have their own check above.
    if (!root_ || frame.Object().Get<Control>() || FinalAlphaOf(frame.Object()) < kFaintest) return;
    const Rect shown = Unclipped(frame, OnScreen(frame, frame.Area()));
    if (IsOffScreen(shown) && JutsOut(root_->LocalRect(), shown)) {
      Report(frame, "reaches beyond the screen");
    }
  }

  // Behind something that takes all touches of the screen, as it is meant to be behind a dialog.
  bool IsVeiled(const Control& control) const {
    // A veil must be drawn over the control and reach across the whole root, within the slack. One
    // that leaves a strip of the screen free counts as an ordinary cover.
    return std::ranges::any_of(tree_.GetAllInChildren<TouchArea>(), [&](const TouchArea* veil) {
      return veil->IsEnabled() && IsDrawnOver(veil->Object(), control.Object()) &&
             !JutsOut(root_->LocalRect(), OnScreen(*veil, veil->Area()));
    });
  }

  // As when a dialog or a tooltip lies over other texts.
  bool IsPlateBetween(const Label& one, const Label& other, const Rect& where) const {
    // The plate must be at least half opaque, lie over exactly one of the two texts in the drawing
    // order and span their whole overlap. One that lies over both or under both separates nothing.
    // It is cut by its panels first, so that only its visible part counts.
    return std::ranges::any_of(sprites_, [&](const Sprite* sprite) {
      const SceneObject& plate = sprite->Object();
      return sprite->FinalAlpha() * sprite->GetColor().a >= 0.5f &&
             IsDrawnOver(plate, one.Object()) != IsDrawnOver(plate, other.Object()) &&
             !JutsOut(where, Unclipped(*sprite, OnScreen(*sprite, sprite->LocalRect())));
    });
  }

  const SceneObject& tree_;
  const UiRoot* root_;
  std::vector<const Sprite*> sprites_;
  std::vector<ShownText> texts_;
  std::vector<std::string> flaws_;
};

}  // namespace

std::vector<std::string> FindFlaws(const SceneObject& tree) {
  // A finder serves for one search, as Find moves its list of flaws out.
  return FlawFinder(tree).Find();
}

}  // namespace vorn
