// A panel that the player moves behind the rectangle of the widget that it is in:
//
//   <widget grow="1"><scroll><column place="topEdge">...</column></scroll></widget>
//
// Its offset is its object's position. It goes by real time, and touches anywhere in that rectangle
// feed it.
#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "engine/widgets/panels/panel.h"
#include "engine/widgets/pivot.h"

namespace vorn {

class ScrollView : public Panel {
 public:
  enum class Direction { kVertical, kHorizontal, kFree };
  friend constexpr std::string_view NamesOf(Direction) { return "vertical horizontal free"; }

  ScrollView() { clipping = Clipping::kSoft; }

  // ---- Each may change at any time ----
  Direction direction = Direction::kVertical;
  Pivot contentPivot = Pivot::kTopLeft;  // where content that fits comes to rest
  bool keepWithin = true;                // off while the content's ends aren't the list's
  bool dragWhileItFits = false;
  bool momentum = true;
  bool elastic = true;         // it can be pulled beyond its ends, and springs back
  bool centerOnChild = false;  // it comes to rest with a child in the middle
  float wheelStep = 64;        // [units] for each notch
  float fade = 32;             // [units] of a soft clip, where the content goes on

  // ---- Where it is [units] ----
  Vector2 Offset() const { return ToVector2(Object().LocalPosition()); }
  void SetOffset(Vector2 offset);  // and it stands still
  void Shift(Vector2 way);         // and whatever moves it goes on; after a change of its frame
  Rect ContentBounds() const;      // in its own space, like ClipRect()
  // For content of which only a part exists. Unless they are set, they are those of its widgets.
  void SetContentBounds(std::optional<Rect> bounds) { contentBounds_ = bounds; }
  Vector2 Within(Vector2 offset) const;  // the nearest that leaves no room beyond the content
  bool Fits() const;
  bool IsDragging() const { return dragging_; }
  Event<> dragStarted;

  // From 0 at the left and top to 1 at the right and bottom.
  Vector2 Progress() const;
  void SetProgress(Vector2 progress);

  // ---- Moving by itself. It covers 63 % of the way in 1/strength seconds ----
  // A press or another move ends the spring, and `arrived` is never called.
  void SpringTo(Vector2 offset, float strength = kStrength, std::function<void()> arrived = {});
  bool IsSpringing() const { return spring_.has_value(); }
  void ReturnWithin(bool atOnce);
  void CenterOn(const SceneObject& child);
  // No further than it takes to show the whole child, or as much of it as there is room for. False
  // if it needn't move.
  bool Reveal(const SceneObject& child);
  Event<SceneObject&> centered;  // when it sets out for the child that it has chosen itself

  // ---- Feeding it ----
  void Press(bool down);
  void Drag(Vector2 movement);  // [units]
  void Scroll(float notches);
  Vector2 Allowed(Vector2 movement) const;  // the part of it along its direction

  void Declare(Settings& settings) override;

 private:
  static constexpr float kStrength = 12;
  struct Spring {
    Vector2 target;
    float strength;
    std::function<void()> arrived;
  };
  // The offsets that keep the content within.
  struct Range {
    Vector2 Clamp(Vector2 offset) const;
    Vector2 min, max;
  };

  void OnCreated() override;
  void OnDisabled() override;
  void OnAnimate() override;
  void OnLateFrame() override;
  void Pull(float seconds);
  void Glide(float seconds);
  void ComeToRest();
  void Move(Vector2 movement);
  Range OffsetRange() const;
  Vector2 WayWithin(Vector2 offset) const;
  Vector2 OffsetCentering(const SceneObject& child) const;

  std::optional<Rect> contentBounds_;
  int presses_ = 0;
  bool dragging_ = false;
  Vector2 draggedThisFrame_;
  Vector2 velocity_;  // [units/s]
  std::optional<Spring> spring_;
};

}  // namespace vorn
