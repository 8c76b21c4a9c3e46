// Widgets that place the widgets directly below them: <row> from left to right, <column> from top
// to bottom, <stack> one over the other. Each is as large as they need, closes up over the hidden
// ones, and is a sprite too, for its own background.
#pragma once

#include <optional>
#include <string_view>

#include "engine/widgets/sprites/sprite.h"
#include "foundation/collections/small_vector.h"

namespace vorn {

class Box : public Sprite {
 public:
  // Where the children stand along it when none grows. Spread puts the spare room between them.
  enum class Justify { kStart, kCenter, kEnd, kSpread };
  friend constexpr std::string_view NamesOf(Justify) { return "start center end spread"; }

  Box() : Box(Flow::kOver, Align::kStretch) {}

  float Gap() const { return gap_; }

  void Declare(Settings& settings) override;

 protected:
  enum class Flow { kOver, kRow, kColumn };
  Box(Flow flow, Align align) : flow_(flow), align_(align) {}

  float NaturalWidth() const override;
  float NaturalHeight(float width) const override;
  bool IsElastic() const override { return true; }

  void OnCreated() override;
  void OnChildrenChanged() override { Resize(); }
  virtual void Arrange();

  struct Item {
    Widget* widget;
    bool shown;
    float length;  // along the flow, with its margins
    float grow;
    float least;  // what it can be squeezed to
  };
  using Items = SmallVector<Item, 16>;

  Items Children() const;  // those without a place of their own

  // With its margins.
  static float WidthOf(const Widget& child);
  float HeightInCell(const Widget& child, float cellWidth) const;
  void PutInCell(Widget& child, const Rect& cell) const;

  float gap_ = 0;
  Insets padding_;
  Justify justify_ = Justify::kStart;

 private:
  friend class Layout;

  void ArrangeIfDue(Inactive inactive);
  Items Measured(float innerWidth) const;
  float Gaps(const Items& items) const;
  float NaturalLength(const Items& items) const;
  float Share(Items& items, float length) const;
  Align AlignOf(const Widget& child) const;
  Align AcrossFor(const Widget& child, float innerWidth) const;
  float HeightWithMargins(const Widget& child, float room, Align across) const;

  Flow flow_;
  Align align_;  // across the flow. A picture keeps its shape, in the middle, where others stretch
};

struct Row : Box {
  Row() : Box(Flow::kRow, Align::kCenter) {}
};

struct Column : Box {
  Column() : Box(Flow::kColumn, Align::kStretch) {}
};

}  // namespace vorn
