// A rectangle of the interface, in whole units with y up. Bare, <widget/> draws nothing and serves
// to fade, bound or catch; subclasses fill it. Every answer about its size is right at once.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/scene_object.h"
#include "engine/widgets/layout/layout_wishes.h"
#include "engine/widgets/panels/widget_geometry.h"
#include "engine/widgets/pivot.h"
#include "foundation/collections/event.h"
#include "foundation/math/color.h"

namespace vorn {

class Panel;

class Widget : public Component {
 public:
  // As a width or a height: what its content needs, or what the layout gives it.
  static constexpr int32_t kAuto = -1;

  // ---- Its rectangle ----
  Rect LocalRect() const;      // in its object's space, whose origin is at the pivot
  Rect RectAsLaidOut() const;  // the same, quicker, for who knows that nothing has changed since
  Vector2 Size() const { return LocalRect().Size(); }
  int32_t Width() const { return static_cast<int32_t>(Size().x); }
  int32_t Height() const { return static_cast<int32_t>(Size().y); }
  void SetWidth(int32_t width) { SetSize(width, height_); }
  void SetHeight(int32_t height) { SetSize(width_, height); }
  void SetSize(int32_t width, int32_t height);
  // Inside the three setters; for any other cause before the frame is drawn.
  Event<> sizeChanged;

  Pivot GetPivot() const { return pivot_; }
  void SetPivot(Pivot pivot);  // its object moves, so that the rectangle stays where it is

  const LayoutWishes& Wishes() const { return wishes_; }
  void SetWishes(const LayoutWishes& wishes);

  // ---- Its look ----
  Color GetColor() const { return color_; }  // for itself alone, its alpha too
  void SetColor(Color color);
  float Alpha() const { return alpha_; }  // for itself and all below it
  void SetAlpha(float alpha) { alpha_ = alpha; }
  float FinalAlpha() const;  // with that of the widgets and panels above it

  // Within a panel the greater is drawn later, and of equals the one that comes later in the tree.
  // Unless it is set, it is that of the widget above it.
  int32_t Depth() const;
  void SetDepth(int32_t depth) { depth_ = depth; }

  Panel* GetPanel() const;  // the nearest, on its object or above; without one it isn't drawn
  const WidgetGeometry& Geometry() const { return geometry_; }  // as it was last drawn

  void Declare(Settings& settings) override;
  void OnSettingsChanged() override { Resize(); }

 protected:
  // ---- For subclasses ----
  virtual float NaturalWidth() const { return 0; }
  virtual float NaturalHeight(float /*width*/) const { return 0; }
  virtual bool IsElastic() const { return true; }  // a row or a column may stretch and squeeze it
  virtual void Fill(WidgetGeometry& /*geometry*/, const Rect& /*rect*/) {}
  // Asked each frame: whether what it has filled is out of date for a reason that it wasn't told.
  virtual bool IsStale() const { return false; }

  void Redraw() { filled_ = false; }  // Fill is called before it is next drawn
  void Resize();                      // the same, and its natural size may be another

  // The size that it asks for: the set one, or else the natural one within its limits.
  float WantedWidth() const;
  float WantedHeight(float width) const;
  virtual int32_t FixedWidth() const { return width_; }  // the set one, if it holds; else kAuto
  virtual int32_t FixedHeight() const { return height_; }

  // Who overrides one of these calls it too.
  void OnEnabled() override { Resize(); }
  void OnDisabled() override { Resize(); }

 private:
  friend class Box;
  friend class Layout;
  friend class PanelBatches;
  friend class WidgetSystem;

  void ForgetMeasures();
  void GoToSlot();
  void TellSize();
  void FillIfDue(float pixelsPerUnit);

  int32_t width_ = kAuto, height_ = kAuto;
  Pivot pivot_ = Pivot::kCenter;
  LayoutWishes wishes_;
  Color color_ = kWhite;
  float alpha_ = 1;
  std::optional<int32_t> depth_;

  Vector2 size_;
  Vector2 toldSize_;
  Vector2 slot_;       // where the layout wants its object
  Vector2 laidOutAt_;  // an object that is anywhere else was placed by code, and is left there
  // What holds until it or a widget below it changes.
  struct Measures {
    std::optional<float> width;
    std::optional<Vector2> heightForWidth;  // y for x
    std::optional<Rect> childrenArrangedIn;
  };
  mutable Measures natural_;

  WidgetGeometry geometry_;
  Rect filledRect_;
  bool filled_ = false;
  uint64_t fill_ = 0;  // no other filling of any widget has this number
};

}  // namespace vorn
